using System.Globalization;
using Vexillora.Client.Miniatures.Soldiers;
using Vexillora.Client.Places;

namespace Vexillora.Client.Economy;

/// <summary>Window with cards for several soldier levels, in which the player's own level is highlighted. He can buy the next level here.</summary>
public sealed class MyProgressWindow : Component
{
    /// <summary>Seconds in which the highlight of a soldier level's card fades in or out.</summary>
    const double FadeSeconds = .3;

    /// <summary>Seconds between the steps of the animation for a new soldier level.</summary>
    const double PauseSeconds = 2;

    Element closeBtn = null!;
    HorizontalCardScroller HorizontalCardScroller = null!;
    PlaceWindow stage = null!;

    Button Close => closeBtn.GetOrAdd<Button>();
    static int Level => Main.myData["soldier"].Int;

    /// <summary>Returns the window if it is open, otherwise opens it on the current screen.</summary>
    public static MyProgressWindow Open()
    {
        var scene = World.Current.ActiveScene.Root;
        return scene.Find<MyProgressWindow>(nameof(MyProgressWindow)) ?? scene.Add(GameClient.Layouts.Make(nameof(MyProgressWindow))).Get<MyProgressWindow>()!;
    }

    protected override void FirstFrame()
    {
        stage.Show(nameof(Armoury), "tapestry");
        Draw();
    }

    void Draw()
    {
        Main.BroadcastToAll("ON_VXSOLDIER_ROTATE_DISABLE");
        DrawScroller();
    }

    /// <summary>First and last level of the player's soldier that the window shows.</summary>
    static (int First, int Last) Range => Level switch
    {
        0 => (1, BarrackV2_helper.soldierMaxLvl),
        < SoldierLevels.FirstOfLeague => (1, SoldierLevels.FirstOfLeague),
        < SoldierLevels.FirstOfLegends => (SoldierLevels.FirstOfLeague, SoldierLevels.FirstOfLegends),
        _ => (SoldierLevels.FirstOfLegends, BarrackV2_helper.soldierMaxLvl),
    };

    void DrawScroller()
    {
        var (first, last) = Range;
        var rows = BarrackV2_helper.GetSoldierUpdateRequirements(true);
        HorizontalCardScroller.ClearAll();
        for (var level = first; level <= last; level++) HorizontalCardScroller.AddOne(MakeCard(rows[level - 1]));
        if (Level < SoldierLevels.FirstOfLegends) HorizontalCardScroller.AddOne(CreateFromTemplate("cardItemEndLine"));
        HorizontalCardScroller.ScrollTo(HorizontalCardScroller.cards.Count - 1, true);
        HorizontalCardScroller.ScrollTo(Level - first, false);
    }

    static Element CreateFromTemplate(string template) => GameClient.Layouts.Get(nameof(MyProgressWindow)).Make(template);

    Element MakeCard(SoldierRequirementDataV2 row)
    {
        var card = CreateFromTemplate("cardItem");
        var ownLevel = Level;
        var level = row.lvl;
        card.Name = "level " + level.ToString(CultureInfo.InvariantCulture);
        card.SetText("Label", Lang.Get("season_lvl_title_" + level));
        card.Need<SpriteSoldiers>("SpriteSoldiers").Draw(level, CoopUtil.GetSexNameFromId(Main.myData["sex"].Int));
        card.Show("QuestsV2ProgressTreasureChest", row.rewardChest != "");
        card.Need<QuestsV2ProgressTreasureChest>("QuestsV2ProgressTreasureChest").DrawChest(row.rewardChest);
        card.Show("SpriteCastleUI", row.rewardCastle != "");
        if (row.rewardCastle != "") card.Need<SpriteCastleUI>("SpriteCastleUI").Draw(row.rewardCastleIndex);
        foreach (var tier in card.Need<Element>("bg").Elements) tier.SetActive(tier.Name == row.range);
        card.Show("highlight", level == ownLevel);
        card.Show("thread", level <= ownLevel);

        var isNext = level == Math.Min(ownLevel + 1, BarrackV2_helper.soldierMaxLvl);
        card.Show("progress", isNext);
        card.Show("SoldierBadge", !isNext);
        card.Show("Update", isNext && BarrackV2_helper.GetUpdateSoldierAlert(true, true));
        card.Show("TimeCountdown", isNext && ownLevel is >= SoldierLevels.FirstOfLeague and < SoldierLevels.FirstOfLegends);
        if (isNext) DrawProgress(card, row);
        card.Need<ShieldLvL>("SHIELD_LVL").DrawLvL(level);
        card.SetText("SoldierBadge/Points", CoopUtil.FormatNumbers(row.season_best));

        card.Need<GemPrices>("gems").Draw(row.emerald, row.sapphire, row.ruby);
        card.Show("GemsPlace", level > ownLevel && level >= SoldierLevels.FirstOfLegends);
        card.Need<GemPrices>("mine").DrawMine();
        card.Show("MyGems", level == ownLevel + 1 && level >= SoldierLevels.FirstOfLegends);
        return card;
    }

    void DrawProgress(Element card, SoldierRequirementDataV2 row)
    {
        var best = Main.myData["scores"]["season_best"].Int;
        var from = CoopUtil.PointsOfLevel(row.lvl - 1);
        var bar = card.Need<Bar>("BAR");
        if (row.season_best > from) bar.Value = Math.Clamp((best - from) / (float)(row.season_best - from), 0, 1);
        else bar.Value = best > 0 ? 1 : 0;
        card.SetText("ACT_TEXT", CoopUtil.FormatNumbers(best));
        card.SetText("progress/Points", CoopUtil.FormatNumbers(row.season_best));
        card.Need<ShieldLvL>("SHIELD_LVL_MIN").DrawLvL(row.lvl);
        var time = card.Need<TimeCoundown>("TimeCountdown");
        time.targetTime = CoopUtil.GetTimeFromEpoch(Main.myData["league_deadline"].Long);
        time.bgRed.SetActive(true);
        time.bgGreen.SetActive(false);
        time.bgBrown.SetActive(false);
        card.Need<Element>("Update/Button").GetOrAdd<Button>().OnClick(() => UpdateSoldier(card, row.lvl));
    }

    /// <summary>Highlights the card of the next soldier level for two seconds, then buys the level and closes the window.</summary>
    void UpdateSoldier(Element card, int level)
    {
        foreach (var other in HighlightedCards().Where(other => other != card).ToArray())
            UniversalFader.FadeOut(other.Need<Element>("highlight"), (float)FadeSeconds);
        HighlightCard(card);
        foreach (var part in (string[])["Update", "GemsPlace", "MyGems"]) card.Show(part, false);
        Close.Enabled = false;
        World.Tweens.Start(Node, new Sequence().Wait(PauseSeconds).Call(() =>
        {
            BarrackV2_helper.UpdateSoldier(level);
            OnCloseClick();
        }));
    }

    IEnumerable<Element> HighlightedCards() => HorizontalCardScroller.cards.Where(card => card.Find<Element>("highlight") is { ActiveSelf: true });

    void HighlightCard(Element card)
    {
        UniversalFader.FadeIn(card.Need<Element>("highlight"), (float)FadeSeconds);
        card.Show("TimeCountdown", false);
        AnimateThread(card.Need<Element>("thread"));
        HorizontalCardScroller.ScrollTo(HorizontalCardScroller.startCardIndex + 1, false);
        SoundManager.Play(SoundManager.instance.szintlepes_pajzs_megjelenik_fx);
    }

    /// <summary>
    /// Animates how the golden line, which connects the cards of all levels up to the player's, grows onto the next card from left to right.
    /// </summary>
    void AnimateThread(Element thread)
    {
        thread.SetActive(true);
        World.Tweens.Number(thread, 0, 1, .9, fraction =>
        {
            thread.ScaleX = fraction;
            thread.ShiftX = (fraction - 1) * thread.Width.Units / 2; // keeps the left end in its position
        }).With(Ease.InOutQuad);
    }

    /// <summary>
    /// Highlights the card of a soldier level that the player has earned with season points, then announces the level on the home screen.
    /// </summary>
    public void UpgradeNormalSoldier()
    {
        if (IsCallPending(nameof(MoveHighlight)) || IsCallPending(nameof(AnnounceLevel))) return;
        Main.TraceLog("UpgradeNormalSoldier");
        Close.Enabled = false;
        CallLater(nameof(MoveHighlight), PauseSeconds);
        CallLater(nameof(AnnounceLevel), 2 * PauseSeconds); // always, because the player gets his reward after the announcement
    }

    /// <summary>Moves the highlight to the card of the next soldier level.</summary>
    void MoveHighlight()
    {
        if (HighlightedCards().FirstOrDefault() is not { } current) return;
        UniversalFader.FadeOut(current.Need<Element>("highlight"), (float)FadeSeconds);
        var next = HorizontalCardScroller.cards.ElementAtOrDefault(HorizontalCardScroller.cards.IndexOf(current) + 1);
        HighlightCard(next?.Find("highlight") is null ? current : next);
    }

    /// <summary>Closes the window, and announces the soldier's new level on the home screen.</summary>
    void AnnounceLevel()
    {
        SoldierUpgrade.normalUpgrade = true;
        HomeSceneV2.instance?.OnBuySoldier("OK");
        OnCloseClick();
    }

    public void OnCloseClick()
    {
        Main.BroadcastToAll("ON_VXSOLDIER_ROTATE_ENABLE");
        Node.Destroy();
        HomeSceneV2.instance?.Draw();
    }
}
