namespace Vexillora.Client.Account;

/// <summary>Window in which the player chooses whether his opponents come from all over the world, or only from players of his language.</summary>
public sealed class Settings_InterMatching : Component
{
    /// <summary>Map that illustrates the option "only opponents who speak my language".</summary>
    Element OPT2_MAP_PIC = null!;
    /// <summary>
    /// Icons with the flag of the player's language, beside the options "opponents from all over the world" (1) and "only of the player's language"
    /// (2).
    /// </summary>
    Flags OPT1_Flags = null!, OPT2_Flags = null!;

    protected override void Created()
    {
        OPT1_Flags.Draw(Lang.langId);
        OPT2_Flags.Draw(Lang.langId);
        // English and Latin American Spanish belong to no single country, so they show a world map.
        var map = Lang.langId is "xe" or "xs" ? "wd" : Lang.langId;
        OPT2_MAP_PIC.Add(new Art(Lang.langId) { Kind = "land", Data = map, Width = Length.Rest, Height = Length.Rest });
    }

    /// <summary>Stores the choice: "enabled" for opponents from all over the world, "disabled" for opponents of the player's language only.</summary>
    void OnClick(string id)
    {
        ConnectionManager.SetFlag("intermatching_disabled", id == "disabled");
        Node.Destroy();
    }
}
