namespace Vexillora.Client.Account;

/// <summary>Opponents from all over the world, or only of the own language: the account keeps the choice.</summary>
public sealed class Settings_InterMatching : Component
{
    Element OPT2_MAP_PIC = null!;
    Flags OPT1_Flags = null!, OPT2_Flags = null!;

    protected override void Created()
    {
        OPT1_Flags.Draw(Lang.langId);
        OPT2_Flags.Draw(Lang.langId);
        // The international languages fight for the whole world.
        OPT2_MAP_PIC.Add(new Art(Lang.langId) { Kind = "land", Data = Lang.langId is "xe" or "xs" ? "wd" : Lang.langId, Width = Length.Rest, Height = Length.Rest });
    }

    void OnClick(string id)
    {
        ConnectionManager.SetFlag("intermatching_disabled", id == "disabled");
        Node.Destroy();
    }
}
