using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Economy;

/// <summary>
/// Buttons for choosing the soldier's outfit, which any screen can include. The screen sets <c>character</c> to the soldier who tries the
/// outfits on.
/// </summary>
public sealed class VipSoldierPager : Component
{
    public VxSoldier? character;

    Element btnSelect = null!;
    List<SoldierRequirementDataV2> soldiers = [];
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

    public void OnStepSoldierIndex(string _id)
    {
        soldierIdsIndex = _id == "BACK" ? 0 : (soldierIdsIndex + (_id == "LEFT" ? -1 : 1) + soldiers.Count) % soldiers.Count;
        if (character is { } soldier)
        {
            soldier.state = 1;
            OutfitPreview.Show(soldier, soldiers, soldierIdsIndex);
        }
        DrawPage();
    }

    void DrawPage()
    {
        var (isSkin, worn) = (soldierIdsIndex > 0, Main.myData["vipskin"].Text);
        var isDragon = AccountManagement_helper.GetMyAccountRank() == "dragon";
        btnSelect.SetActive(isSkin ? !isDragon || worn != soldiers[soldierIdsIndex].id : worn != "");
        btnSelect.SetText("Text", Lang.Get("barrack_select"));
        btnSelect.GetOrAdd<Button>().OnClick(!isSkin ? BarrackV2_helper.SetDefaultSoldier : isDragon ? SelectVipSoldier : () => OwnedCards.OpenProfile(1));
    }

    void SelectVipSoldier() => BarrackV2_helper.SetVipSoldier(soldiers[soldierIdsIndex].id);

    void OnSelectVipskin(string result)
    {
        if (result == "OK") character?.CrossFadeAnimation("Salute");
    }
}
