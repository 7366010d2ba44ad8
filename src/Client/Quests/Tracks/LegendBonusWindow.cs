using Vexillora.Client.Places;

namespace Vexillora.Client.Quests;

/// <summary>
/// Window with bonus cards for players in the highest season tier, "legend". Each milestone in points brings a card, and a second one for members
/// of the Dragon Order (paying players).
/// </summary>
public sealed class LegendBonusWindow : Component
{
    const string Shaking = "ShakeCard";

    HorizontalCardScroller HorizontalCardScroller = null!;
    PlaceWindow stage = null!;
    Element joinBtn = null!, imDragon = null!;
    Text titleSeasonPoints = null!;

    /// <summary>
    /// Value of <see cref="Progress"/> when the window was last drawn. It changes when the player has taken a card, and at the end of the season.
    /// </summary>
    (int Normal, int Vip, int Points) drawn;

    static JsonValue Scores => Main.myData["scores"];

    /// <summary>
    /// Season points that were required for the last bonus card the player has taken, and his own points. "Normal" is for the cards that all players
    /// get, "Vip" for those of the Dragon Order (paying players).
    /// </summary>
    static (int Normal, int Vip, int Points) Progress =>
        (Scores["legend_bonus_rewarded"].Int, Scores["legend_bonus_vip_rewarded"].Int, Scores["season_points"].Int);

    static bool IsDragon => AccountManagement_helper.GetMyAccountRank() == "dragon";

    protected override void FirstFrame()
    {
        stage.Show("MountainPath", "track");
        Draw();
    }

    public void Draw()
    {
        joinBtn.SetActive(!IsDragon);
        imDragon.SetActive(IsDragon);
        var membership = imDragon.Need<TimeCoundown>("TimeCountdown");
        membership.targetTime = CoopUtil.GetVipTimeExpire();
        membership.bgGreen.Opacity = 1;
        foreach (var background in (Element[])[membership.bgBrown, membership.bgGreen, membership.bgRed]) background.SetActive(background == membership.bgRed);
        Main.BroadcastToAll("ON_VXSOLDIER_ROTATE_DISABLE");
        DrawScroller();
    }

    /// <summary>Redraws the bonus cards after the server has sent a new list of them, for example for a new season.</summary>
    void OnLegendBonusListData(JsonValue list) => DrawScroller();

    public void DrawScroller()
    {
        World.Tweens.Stop(Shaking);
        HorizontalCardScroller.ClearAll();
        drawn = Progress;
        titleSeasonPoints.Value = CoopUtil.FormatNumbers(drawn.Points);
        var steps = Main.legendBonusList["data"].ToArray();
        // The next milestone to take from each row of cards; 0 if none is left.
        var nextNormal = steps.Select(step => step["limit"].Int).FirstOrDefault(limit => limit > drawn.Normal);
        var nextVip = steps.Select(step => step["limit"].Int).FirstOrDefault(limit => limit > drawn.Vip);
        var next = -1;
        var reached = 0;
        var hasVip = false;
        foreach (var (i, step) in steps.Index())
        {
            var limit = step["limit"].Int;
            var item = GameClient.Layouts.Get(nameof(LegendBonusWindow)).Make("cardItem");
            HorizontalCardScroller.AddOne(item);
            item.SetText("Label", CoopUtil.FormatNumbers(limit));
            var isReached = drawn.Points >= limit;
            item.Show("highlight", isReached);
            var takesNormal = isReached && limit == nextNormal && !hasVip;
            var takesVip = isReached && !takesNormal && limit == nextVip && IsDragon;
            if (takesVip) hasVip = true;
            if (isReached) reached = i;
            if (next < 0 && (takesNormal || takesVip)) next = i;
            DrawCard(item, "", step["reward"].Text, limit <= drawn.Normal, takesNormal);
            DrawCard(item, "Bonus", step["vip"].Text, limit <= drawn.Vip, takesVip);
        }
        HorizontalCardScroller.ScrollTo(next < 0 ? reached : next, false);
    }

    /// <summary>Shows one of the two bonus cards for a milestone in season points.</summary>
    /// <param name="kind">"" for the card for all players, "Bonus" for the card for members of the Dragon Order (paying players).</param>
    /// <param name="reward">Content of the card, such as "gold:10000".</param>
    /// <param name="isTaken">Whether the player already has the card. It is then face down.</param>
    void DrawCard(Element item, string kind, string reward, bool isTaken, bool canBeTaken)
    {
        var card = item.Need<Card>(kind + "Card");
        var (type, value) = RewardText.Parse(reward).FirstOrDefault();
        card.Node.SetActive(type is not null);
        card.SetType(type ?? "").SetValue(value ?? "");
        if (isTaken) card.DrawBackSide(); else card.DrawFrontSide();
        item.Show(kind + "CardPipe", isTaken);
        var highlight = item.Need<Element>(kind + "CardHighlight");
        highlight.SetActive(canBeTaken);
        item.Show(kind + "Glow", canBeTaken);
        if (canBeTaken) highlight.GetOrAdd<Button>().OnClick(() => OnCardClick(highlight));
    }

    /// <summary>
    /// Requests the clicked bonus card from the server, and shakes it until the server has handed it over. The player can only take the cards in
    /// their order.
    /// </summary>
    void OnCardClick(Element item)
    {
        item.Get<Button>()!.OnClick(() => { });
        World.Tweens.Stop(Shaking);
        var card = (Element)item.Parent!;
        World.Tweens.Start(item, new Tween(.2, () => t => card.ShiftX = 2.5f * MathF.Sin(t * 4 * MathF.PI))).With(Ease.Linear).Loop().Id(Shaking);
        ConnectionManager.SendLegendBonus();
    }

    void OnRewardData() => World.Tweens.Stop(Shaking);

    /// <summary>Makes the requested bonus card clickable again after the server has refused to hand it over.</summary>
    void OnLegendBonusRefused() => DrawScroller();

    void OnMyDataChanged()
    {
        if (Progress != drawn) DrawScroller();
    }

    /// <summary>Opens the page of the profile on which players can join the Dragon Order (paying players).</summary>
    void OnDragonFooterClick()
    {
        ProfileV2_my.startPage = 1;
        Main.ChangeScene("ProfileV2_my");
    }

    void OnCloseClick()
    {
        Main.BroadcastToAll("ON_VXSOLDIER_ROTATE_ENABLE");
        HomeSceneV2.instance?.Draw();
        Node.Destroy();
    }
}
