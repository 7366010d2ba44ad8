using SkiaSharp;
using Vexillora.Client.Miniatures.Soldiers;
using Vexillora.Client.Places;

namespace Vexillora.Client.Economy;

/// <summary>Barracks page on which the player buys the next level for his soldier.</summary>
public sealed class BarrackV2_soldier_update : BarrackPage
{
    /// <summary>Seconds for which the soldier's new level is shown before the page with the outfits opens.</summary>
    const double SecondsToShowLevel = 3;

    Element updatePage = null!, maxLvl = null!, updateBtn = null!;
    GemPrices prices = null!;
    VxSoldier character { get; set; } = null!;

    SoldierRequirementDataV2 updateSoldierData = new();

    Button Buy => updateBtn.GetOrAdd<Button>();

    protected override void FirstFrame()
    {
        character = AddSoldier();
        AddCastle(Main.myData["soldier"].Int);
        Draw();
    }

    void Draw()
    {
        LoadingRibbon.Hide();
        BARRACKV2_PAGE_TOGGLE_GROUP.Draw(1);
        updateSoldierData = BarrackV2_helper.NextLevel();
        DrawPage(updateSoldierData);
        character.DrawMine(); // shown until the next level's armour has loaded
        character.state = 1;
        DrawAtLevel(character, updateSoldierData.lvl);
    }

    void DrawPage(SoldierRequirementDataV2 level)
    {
        updateBtn.SetText("Label", Lang.Get("barrack_buy"));
        updatePage.Need<ShieldLvL>("SHIELD_LVL").DrawLvL(level.lvl);
        updatePage.SetText("Title", Lang.Get("season_lvl_title_" + level.lvl));
        var isMet = DrawScore(updatePage, level.season_best);
        isMet &= ShowRequirement(updatePage, "auth", ConnectionManager.loginAuth == "EMAIL");
        isMet &= prices.Draw(level.emerald, level.sapphire, level.ruby);
        DrawMyGems(updatePage);
        Buy.OnClick(UpdateSoldier);

        var isHighest = Main.myData["soldier"].Int >= BarrackV2_helper.soldierMaxLvl;
        updatePage.SetActive(!isHighest);
        maxLvl.SetActive(isHighest);
        maxLvl.SetText("Label", Lang.Get("barrack_maxlvl_label_1"));
        maxLvl.SetText("Label2", Lang.Get("barrack_maxlvl_label_2"));
        DrawMyGems(maxLvl);
        Buy.Enabled = isMet && !isHighest;
    }

    /// <summary>Buys the next level of the soldier.</summary>
    void UpdateSoldier()
    {
        Buy.Enabled = false;
        BarrackV2_helper.UpdateSoldier(updateSoldierData.lvl);
    }

    /// <summary>Animates the payment and the new level after a successful purchase. The result is "OK" or an error code.</summary>
    void OnBuySoldier(string result)
    {
        if (result != "OK") return;
        if (updateSoldierData.emerald > 0) AnimateGems(0, "emerald");
        if (updateSoldierData.sapphire > 0) AnimateGems(1, "sapphire");
        if (updateSoldierData.ruby > 0) AnimateGems(2, "ruby");
        character.DrawLevelUp(-1);
    }

    /// <summary>
    /// Animates the gems that the player pays, which jump from the button into one of three bowls in front of the soldier. "bowl" is the bowl's
    /// index, "gem" the kind of gem.
    /// </summary>
    void AnimateGems(int bowl, string gem)
    {
        const int gems = 6;
        const float size = 34;
        var (from, to) = (Centre(updateBtn.Bounds), place.ToPagePoint(Armoury.GemPosition(bowl)));
        for (var i = 0; i < gems; i++)
        {
            var icon = ((Element)Node).Add(new Icon
            {
                IconName = gem,
                Size = size,
                Anchor = "left top",
                X = from.X - size / 2,
                Y = from.Y - size / 2,
                IsHitTestVisible = false,
            });
            var (x, y) = (to.X - from.X + (i - gems / 2) * 7, to.Y - from.Y - i % 2 * 6);
            var isLast = i == gems - 1;
            World.Tweens.Start(icon, new Tween(.6, () => t => (icon.ShiftX, icon.ShiftY) = (x * t, y * t - 190 * MathF.Sin(t * MathF.PI))))
                .With(Ease.InQuad).After(.06 * i).Then(() =>
                {
                    if (isLast) Particles.Play(icon, "sparks");
                });
        }

        static SKPoint Centre(SKRect box) => new(box.MidX, box.MidY);
    }

    /// <summary>Opens the page with the outfits after three seconds, so that the player has time to look at his soldier's new level.</summary>
    void OnMyDataChanged()
    {
        if (!IsCallPending(nameof(ShowSoldier))) CallLater(nameof(ShowSoldier), SecondsToShowLevel);
    }

    void ShowSoldier() => Main.ChangeScene("BarrackV2_soldier");
}
