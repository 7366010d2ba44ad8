using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Economy;

/// <summary>
/// Barracks page on which the player chooses his soldier's outfit: the soldier's own armour, or an outfit of the Dragon Order (paying players).
/// </summary>
public sealed class BarrackV2_soldier : BarrackPage
{
    Element defaultSoldierPage = null!, defaultSoldierPage_select = null!, defaultSoldierPage_selected = null!;
    Element vipSoldierPage = null!, vipSoldierPage_select = null!, vipSoldierPage_selected = null!;
    VxSoldier character { get; set; } = null!;

    /// <summary>All outfits to choose from. The first one is the soldier's own armour.</summary>
    List<SoldierRequirementDataV2> soldiers = [];

    /// <summary>Index of the visible outfit.</summary>
    int soldierIdsIndex;

    protected override void FirstFrame()
    {
        character = AddSoldier();
        AddCastle(Main.myData["soldier"].Int);
        Draw();
    }

    void OnMyDataChanged() => Draw();

    void Draw()
    {
        LoadingRibbon.Hide();
        BARRACKV2_PAGE_TOGGLE_GROUP.Draw(0);
        soldiers = BarrackV2_helper.GetOutfits();
        var worn = soldiers.FindIndex(row => row.id == Main.myData["vipskin"].Text);
        if (worn > 0) soldierIdsIndex = worn;
        OnStepSoldierIndex(worn > 0 ? "SET_VIP" : "BACK");
    }

    /// <summary>Shows the previous ("LEFT") or next ("RIGHT") outfit, or the soldier's own armour ("BACK").</summary>
    public void OnStepSoldierIndex(string _id)
    {
        var before = soldierIdsIndex;
        soldierIdsIndex = _id switch
        {
            "LEFT" => Math.Max(0, soldierIdsIndex - 1),
            "RIGHT" => Math.Min(soldiers.Count - 1, soldierIdsIndex + 1),
            "BACK" => 0,
            _ => soldierIdsIndex,
        };
        character.state = 1;
        OutfitPreview.Show(character, soldiers, soldierIdsIndex);
        if (soldierIdsIndex != before && _id is "LEFT" or "RIGHT") SpinSoldier(_id == "LEFT" ? -1 : 1);
        Node.SetText("SoldierIdsIndexField", $"{soldierIdsIndex}/{soldiers.Count - 1}");
        DrawPage(soldiers[soldierIdsIndex]);
    }

    /// <summary>
    /// Turns the soldier from his back to his front when his outfit changes. "side" is -1 for the previous outfit and 1 for the next one.
    /// </summary>
    void SpinSoldier(int side)
    {
        const string motion = "step out";
        var stand = (Node3D)character.Node;
        World.Tweens.Stop(motion);
        World.Tweens.Number(stand, -180 * side, 0, .55, turn => stand.Yaw = turn).With(Ease.OutCubic).Id(motion);
    }

    void DrawPage(SoldierRequirementDataV2 outfit)
    {
        var me = Main.myData;
        var isSkin = outfit.type == "SKIN";
        vipSoldierPage.SetActive(isSkin);
        defaultSoldierPage.SetActive(!isSkin);
        foreach (var page in (Element[])[vipSoldierPage_select, defaultSoldierPage_select]) page.SetText("Label", Lang.Get("barrack_select"));
        foreach (var page in (Element[])[vipSoldierPage_selected, defaultSoldierPage_selected]) page.SetText("Label", Lang.Get("barrack_selected"));
        if (isSkin) DrawSkin(outfit);
        else
        {
            var level = me["soldier"].Int;
            defaultSoldierPage.Need<ShieldLvL>("SHIELD_LVL").DrawLvL(level);
            defaultSoldierPage.SetText("Label", Lang.Get("season_lvl_title_" + Math.Clamp(level, 0, 25)));
            defaultSoldierPage_select.SetActive(me["vipskin"].Text != "");
            defaultSoldierPage_selected.SetActive(me["vipskin"].Text == "");
        }
    }

    void DrawSkin(SoldierRequirementDataV2 outfit)
    {
        vipSoldierPage.Show("points", outfit.season_best > 0);
        var isReached = DrawScore(vipSoldierPage, outfit.season_best);
        var rank = AccountManagement_helper.GetMyAccountRank();
        var isDragon = rank == "dragon";
        ShowRequirement(vipSoldierPage, "auth", isDragon);
        vipSoldierPage.Show("auth alert", !isDragon && rank != "loggedout");
        vipSoldierPage.Show("invitation", !isDragon);
        var select = vipSoldierPage_select.GetOrAdd<Button>();
        if (rank == "loggedout") select.OnClick(() => { });
        else select.OnClick(isDragon ? SelectVipSoldier : GotoProfileUpgrade);
        select.Enabled = isReached;
        var isWorn = Main.myData["vipskin"].Text == outfit.id;
        vipSoldierPage_selected.SetActive(isWorn);
        vipSoldierPage_select.SetActive(!isWorn);
    }

    void SelectVipSoldier() => BarrackV2_helper.SetVipSoldier(soldiers[soldierIdsIndex].id);
    /// <summary>Lets the soldier wear his own armour instead of an outfit.</summary>
    void SetDefaultSoldier() => BarrackV2_helper.SetDefaultSoldier();
    /// <summary>Opens the page of the player's profile where he can join the Dragon Order (paying players).</summary>
    static void GotoProfileUpgrade() => OwnedCards.OpenProfile(1);

    void OnSelectVipskin(string result)
    {
        if (result == "OK") character.CrossFadeAnimation("Salute");
    }
}
