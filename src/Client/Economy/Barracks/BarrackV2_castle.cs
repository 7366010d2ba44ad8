using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Client.Miniatures.Castles;

namespace Vexillora.Client.Economy;

/// <summary>The great castle that the player could build next.</summary>
public sealed class BarrackV2_castle : BarrackPage
{
    const int Towers = 3;

    Element updatePage = null!, updateBtn = null!, finishPage = null!, later = null!;
    GemPrices prices = null!;
    SpriteCastle spriteCastle = null!;
    Castle castle { get; set; } = null!;

    CastleRequirementDataV2 actCastleData = new();

    protected override void FirstFrame()
    {
        LoadingRibbon.Hide();
        BARRACKV2_PAGE_TOGGLE_GROUP.Draw(2);
        var soldier = Main.myData["soldier"].Int;
        actCastleData = BarrackV2_helper.SearchCastleDataFromId(Math.Min(soldier + 1, BarrackV2_helper.castleMaxLvl));
        // Who is too young for a great one sees his own.
        var shown = actCastleData.id > 0 ? actCastleData.id : soldier;
        spriteCastle.Draw(shown);
        castle = StandCastle(shown);
        DrawPage(actCastleData);
    }

    void OnMyDataChanged() => DrawPage(actCastleData);

    void DrawPage(CastleRequirementDataV2 d)
    {
        var (isGreat, isOwned) = (d.id > 0, BarrackV2_helper.CalcUnlocedCastle(d.id));
        updateBtn.Say("Label", Lang.Get("barrack_castle_buy"));
        updatePage.Need<ShieldLvL>("SHIELD_LVL").DrawLvL(isGreat ? d.lvl : Main.myData["soldier"].Int);
        BARRACKV2_PAGE_TOGGLE_GROUP.DrawShield(BarrackV2_helper.NextLevel().lvl);
        var isMet = DrawScore(updatePage, d.season_best);
        var rank = AccountManagement_helper.GetMyAccountRank();
        Mark(updatePage, "auth", rank != "fox");
        isMet &= prices.Draw(d.emerald, d.sapphire, d.ruby);
        DrawMyGems(updatePage);

        var buy = updateBtn.GetOrAdd<Button>();
        buy.OnClick(rank switch { "fox" => GotoProfileUpgrade, "loggedout" => () => { }, _ => UnlockCastle });
        buy.Usable = isMet;
        updateBtn.SetActive(isGreat && !isOwned);
        later.SetActive(!isGreat);
        finishPage.SetActive(isOwned);
        finishPage.Say("Label", Lang.Get("barrack_castle_owned"));
    }

    void UnlockCastle()
    {
        CoopUtil.DisableButtons();
        BarrackV2_helper.UnlockCastle(actCastleData.id);
    }

    static void GotoProfileUpgrade() => Main.ChangeScene("AccountManagement");

    void OnUnlockCastle(string result)
    {
        if (result == "OK") BarrackV2_helper.SelectCastle(actCastleData.id);
        else Main.AlertDraw("", result, true, false, "");
    }

    void OnSelectCastle(string result)
    {
        CoopUtil.ReEnableButtons();
        if (result == "OK")
        {
            DrawPage(actCastleData);
            Rise();
        }
        Main.AlertDraw("", result == "OK" ? Lang.Get("barrack_castle_owned") : result, true, false, "");
    }

    /// <summary>It grows out of the morning mist, then tower by tower.</summary>
    void Rise()
    {
        var (foot, full) = (castle.Position, castle.Scale);
        castle.Show(0);
        SoundManager.Play(SoundManager.instance.castleAppearSounds);
        var growing = new Sequence().Add(new Tween(1.2, () => t => (castle.Scale, castle.Position) = (full with { Y = full.Y * Math.Max(t, .01f) }, foot with { Y = foot.Y * t })).With(Ease.OutCubic));
        for (var tower = 1; tower <= Towers; tower++)
        {
            var standing = tower;
            growing.Wait(.35).Call(() =>
            {
                castle.Show(standing);
                SoundManager.Play(SoundManager.instance.boosterBuildSounds);
            });
        }
        World.Tweens.Start(castle, growing);
    }
}
