namespace Vexillora.Shared;

/// <summary>Flags of a clan.</summary>
[Flags]
public enum ClanFlags
{
    /// <summary>Whether the clan has used its only change of name.</summary>
    NameChanged = 1,

    /// <summary>Whether the clan's name was checked and found acceptable. The server never sets it.</summary>
    NameChecked = 2,

    /// <summary>Whether other clans can't offer to merge with this one, because its leader has switched this off.</summary>
    NoOffers = 4,

    /// <summary>Whether the clan can't be merged, whatever its leader wants. The server never sets it.</summary>
    NeverMerges = 8,
}
