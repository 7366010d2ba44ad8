namespace Vexillora.Client.Clans;

/// <summary>Page of the advisor pop-up that recommends a clan to the player, and lets him join it.</summary>
[AdvisorPage("join_clan")]
public sealed class JoinClanContent : Component
{
    Text okbtnText = null!, mainText = null!, clanNameText = null!, points = null!, members = null!;
    ClanShield clanShield = null!;

    static JsonValue Clan => Main.clanRecommendData;

    protected override void FirstFrame() => Draw();

    public void Draw()
    {
        okbtnText.Value = Lang.Get("champ_join_btn");
        mainText.Value = Clan["intro"].Text;
        clanNameText.Value = Clan["name"].Text;
        points.Value = Clan["points"].Text;
        members.Value = $"{Clan["members"].Count()} / 40";
        clanShield.DrawOfClan(Clan["shield"].Text, Clan["gold_best"].Int);
    }

    void OnOkBtnClick()
    {
        ConnectionManager.SendClanJoin(Clan["id"].Int);
        TutorialV2.Hide(false);
    }

    void OnNoBtnClick() => TutorialV2.Hide(false);
}
