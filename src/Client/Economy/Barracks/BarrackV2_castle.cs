using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Client.Miniatures.Castles;

namespace Vexillora.Client.Economy;

/// <summary>Barracks page on which the player buys the next of the three largest castles.</summary>
public sealed class BarrackV2_castle : BarrackPage
{
    const int Towers = 3;

    /// <summary>Panel with the price and requirements of a castle, and the button that buys it.</summary>
    Element updatePage = null!, updateBtn = null!;

    /// <summary>Text for a player who already owns the castle that the page offers.</summary>
    Element finishPage = null!;

    /// <summary>Hint that the player can't buy a castle yet, because his soldier's level is too low.</summary>
    Element later = null!;

    GemPrices prices = null!;
    SpriteCastle spriteCastle = null!;
    Castle castle { get; set; } = null!;

    CastleRequirementDataV2 actCastleData = new();
    CastleBanner? banner;

    protected override void FirstFrame()
    {
        LoadingRibbon.Hide();
        BARRACKV2_PAGE_TOGGLE_GROUP.Draw(2);
        var soldier = Main.myData["soldier"].Int;
        actCastleData = BarrackV2_helper.SearchCastleDataFromId(Math.Min(soldier + 1, BarrackV2_helper.castleMaxLvl));
        // Only castles 23 to 25 are for sale. If the next castle isn't one of them, the page shows the player's current one, whose number is his
        // soldier's level.
        var shown = actCastleData.id > 0 ? actCastleData.id : soldier;
        spriteCastle.Draw(shown);
        castle = AddCastle(shown);
        DrawPage(actCastleData);
        if (actCastleData.id == 0) return;
        banner = CastleBanner.AddTo(place);
        banner.Unrolled = BarrackV2_helper.CalcUnlocedCastle(actCastleData.id) ? 1 : 0;
    }

    void OnMyDataChanged() => DrawPage(actCastleData);

    void DrawPage(CastleRequirementDataV2 requirement)
    {
        var isGreat = requirement.id > 0;
        var isOwned = BarrackV2_helper.CalcUnlocedCastle(requirement.id);
        updateBtn.SetText("Label", Lang.Get("barrack_castle_buy"));
        updatePage.Need<ShieldLvL>("SHIELD_LVL").DrawLvL(isGreat ? requirement.lvl : Main.myData["soldier"].Int);
        BARRACKV2_PAGE_TOGGLE_GROUP.DrawShield(BarrackV2_helper.NextLevel().lvl);
        var isMet = DrawScore(updatePage, requirement.season_best);
        var rank = AccountManagement_helper.GetMyAccountRank();
        ShowRequirement(updatePage, "auth", rank != "fox");
        isMet &= prices.Draw(requirement.emerald, requirement.sapphire, requirement.ruby);
        DrawMyGems(updatePage);

        var buy = updateBtn.GetOrAdd<Button>();
        if (rank == "loggedout") buy.OnClick(() => { });
        else buy.OnClick(rank == "fox" ? GotoProfileUpgrade : UnlockCastle);
        buy.Enabled = isMet;
        updateBtn.SetActive(isGreat && !isOwned);
        updatePage.Show("needs", isGreat);
        later.SetActive(!isGreat);
        finishPage.SetActive(isOwned);
        finishPage.SetText("Label", Lang.Get("barrack_castle_owned"));
    }

    void UnlockCastle()
    {
        CoopUtil.DisableButtons();
        BarrackV2_helper.UnlockCastle(actCastleData.id);
    }

    /// <summary>Opens the account screen, where guests register.</summary>
    static void GotoProfileUpgrade() => Main.ChangeScene("AccountManagement");

    /// <summary>Selects the new castle after a successful purchase. The result is "OK" or an error code.</summary>
    void OnUnlockCastle(string result)
    {
        if (result == "OK") BarrackV2_helper.SelectCastle(actCastleData.id);
        else Main.AlertDraw("", ReplyActions.ErrorText(result), true, false, "");
    }

    /// <summary>Shows the new castle after the server has selected it. The result is "OK" or an error code.</summary>
    void OnSelectCastle(string result)
    {
        CoopUtil.ReEnableButtons();
        if (result != "OK")
        {
            Main.AlertDraw("", ReplyActions.ErrorText(result), true, false, "");
            return;
        }
        DrawPage(actCastleData);
        AnimateNewCastle();
    }

    /// <summary>Animates a new castle, which grows out of the ground, tower by tower, before its banner unrolls.</summary>
    void AnimateNewCastle()
    {
        SoundManager.Play(SoundManager.instance.castleAppearSounds);
        ParticleEffect.Play(castle, Assets3D.Effects["create"], default);
        var growing = new Sequence().Add(Grow(castle, 1.4).With(Ease.OutCubic));
        for (var number = Towers; number > 0; number--)
        {
            var tower = castle.Need<Node3D>("TOWER" + number);
            growing.Call(() => SoundManager.Play(SoundManager.instance.boosterBuildSounds)).Add(Grow(tower, .5).With(Ease.OutBack));
        }
        growing.Call(() => banner?.Unroll()).Wait(1.3).Call(() => Main.AlertDraw("", Lang.Get("barrack_castle_owned"), true, false, ""));
        World.Tweens.Start(castle, growing);
    }

    static Tween Grow(Node3D part, double seconds)
    {
        const float flat = .001f;
        var full = part.Scale;
        part.Scale = full with { Y = flat };
        return new Tween(seconds, () => t => part.Scale = full with { Y = full.Y * Math.Max(t, flat) });
    }
}
