namespace Vexillora.Shared;

/// <summary>Ids of the soldier's outfits for members of the Dragon Order (paying players), in the order in which players see them.</summary>
public static class Outfits
{
    public static readonly string[] Usual =
    [
        "DUNG0300", "DUNG0400", "VIKI0000", "VIKI0100", "HEIS0000", "HEIS0100", "HEIS0200", "HEIS0300", "SAMU0000", "SAMU0100", "SAMU0200", "WEST0000",
        "WEST0100", "WEST0200", "DUNG0000", "DUNG0100", "VEXL0000", "VEXL0100", "DUNG0200", "SCIF0000", "SCIF0100", "VIKI0200", "VIKI0300",
    ];

    /// <summary>The usual outfits, and football shirts, which are offered only while the football event lasts.</summary>
    public static readonly string[] All = [.. Usual, "SOCC0000", "SOCC0100", "SOCC0200", "SOCC0300", "SOCC0400", "SOCC0500", "SOCC0600"];
}
