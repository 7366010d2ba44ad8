namespace Vexillora.Client.Net;

/// <summary>
/// What the link of an invitation says: the code of the room and, behind "#", the fingerprint of the key by which its server
/// is known wherever it is reached.
/// </summary>
public sealed record Invitation(string Link, string Code, string Fingerprint)
{
    const string Key = "friendlygame";
    const int ShortestCode = 5;

    public static string Write(string address, string code) => $"{address}?{Key}={code}#{EncryptionManager.Fingerprint(EncryptionManager.pubKey)}";

    /// <summary>Null for every other link.</summary>
    public static Invitation? Read(string link) =>
        link.Trim().Split('?') is [_, var query, ..] && query.Split('=') is [Key, var value, ..] && value.Split('#') is [{ Length: >= ShortestCode } code, .. var rest]
            ? new(link.Trim(), code, rest.FirstOrDefault(""))
            : null;

    /// <summary>Its room is on another server than the one that the client plays on.</summary>
    public bool IsElsewhere => Fingerprint != "" && WebAddress.IsWebAddress(Link, out _) && Fingerprint != EncryptionManager.Fingerprint(EncryptionManager.pubKey);

    /// <summary>Where the room's server tells its configuration.</summary>
    public string ConfigAddress => $"{new Uri(new Uri(Link), "/vexillora.json")}#{Fingerprint}";
}
