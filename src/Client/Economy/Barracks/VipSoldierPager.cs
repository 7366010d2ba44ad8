using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Economy;

/// <summary>
/// Buttons with which the player chooses his soldier's outfit, for use on several screens. Each screen sets <see cref="character"/>, the soldier who
/// shows the outfits.
/// </summary>
public sealed class VipSoldierPager : Component
{
    public VxSoldier? character;

    Element btnSelect = null!;
    List<SoldierRequirementDataV2> soldiers = [];

    /// <summary>Index of the visible outfit.</summary>
    int soldierIdsIndex;

    protected override void Created() => Binding.Fill(this, Node);

    protected override void FirstFrame() => Draw();

    void OnMyDataChanged() => Draw();

    public void Draw()
    {
        soldiers = BarrackV2_helper.GetOutfits();
        soldierIdsIndex = Math.Max(0, soldiers.FindIndex(row => row.id == Main.myData["vipskin"].Text));
        DrawPage();
    }

    /// <summary>Shows the previous ("LEFT") or next ("RIGHT") outfit, or the soldier's own armour ("BACK").</summary>
    public void OnStepSoldierIndex(string _id)
    {
        var step = _id == "LEFT" ? -1 : 1;
        soldierIdsIndex = _id == "BACK" ? 0 : (soldierIdsIndex + step + soldiers.Count) % soldiers.Count;
        if (character is { } soldier)
        {
            soldier.state = 1;
            OutfitPreview.Show(soldier, soldiers, soldierIdsIndex);
        }
        DrawPage();
    }

    void DrawPage()
    {
        var isSkin = soldierIdsIndex > 0;
        var worn = Main.myData["vipskin"].Text;
        var isDragon = AccountManagement_helper.GetMyAccountRank() == "dragon";
        var isWorn = worn == (isSkin ? soldiers[soldierIdsIndex].id : "");
        var isLocked = isSkin && !isDragon;
        btnSelect.SetActive(isLocked || !isWorn);
        btnSelect.SetText("Text", Lang.Get("barrack_select"));
        var select = btnSelect.GetOrAdd<Button>();
        if (isLocked) select.OnClick(() => OwnedCards.OpenProfile(1));
        else select.OnClick(isSkin ? SelectVipSoldier : BarrackV2_helper.SetDefaultSoldier);
    }

    void SelectVipSoldier() => BarrackV2_helper.SetVipSoldier(soldiers[soldierIdsIndex].id);

    void OnSelectVipskin(string result)
    {
        if (result == "OK") character?.CrossFadeAnimation("Salute");
    }
}
