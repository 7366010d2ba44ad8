using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Economy;

/// <summary>
/// The wardrobe in small, for any screen: a soldier, two arrows that go round, and one button. Its layout names the steps
/// "LEFT" and "RIGHT"; the screen hands it the soldier.
/// </summary>
public sealed class VipSoldierPager : Component
{
    public VxSoldier? character;

    Button btnSelect = null!;
    List<SoldierRequirementDataV2> soldiers = [];
    int soldierIdsIndex;

    protected override void Created() => Binding.Fill(this, Node);

    protected override void FirstFrame() => Draw();

    void OnMyDataChanged() => Draw();

    public void Draw()
    {
        soldiers = BarrackV2_helper.GetWardrobe();
        soldierIdsIndex = Math.Max(0, soldiers.FindIndex(row => row.id == Main.myData["vipskin"].Text));
        OnStepSoldierIndex("SET_VIP");
    }

    public void OnStepSoldierIndex(string _id)
    {
        soldierIdsIndex = (soldierIdsIndex + _id switch { "LEFT" => -1, "RIGHT" => 1, _ => 0 } + soldiers.Count) % soldiers.Count;
        if (_id == "BACK") soldierIdsIndex = 0;
        if (character is not null) Wardrobe.Dress(character, soldiers, soldierIdsIndex);
        DrawPage();
    }

    void DrawPage()
    {
        var (isSkin, worn) = (soldierIdsIndex > 0, Main.myData["vipskin"].Text);
        var isDragon = AccountManagement_helper.GetMyAccountRank() == "dragon";
        btnSelect.Node.SetActive(isSkin ? !isDragon || worn != soldiers[soldierIdsIndex].id : worn != "");
        btnSelect.OnClick(!isSkin ? BarrackV2_helper.SetDefaultSoldier : isDragon ? SelectVipSoldier : () => Stock.OpenProfile(1));
    }

    void SelectVipSoldier() => BarrackV2_helper.SetVipSoldier(soldiers[soldierIdsIndex].id);

    void OnSelectVipskin(string result)
    {
        if (result == "OK") character?.CrossFadeAnimation("Salute");
    }
}
