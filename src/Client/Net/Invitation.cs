using System.Web;

namespace Vexillora.Client.Net;

/// <summary>
/// An invitation link to a room, where friends meet for a match. It contains the room's code and the fingerprint of the server's public key.
/// </summary>
public sealed record Invitation(string Link, string Code, string Fingerprint)
{
    /// <summary>Name of the link's parameter that contains the room's code.</summary>
    const string Key = "friendlygame";

    const int MinCodeLength = 5;

    public static string CreateLink(string address, string code) => $"{address}?{Key}={code}#{EncryptionManager.Fingerprint(EncryptionManager.pubKey)}";

    /// <summary>Reads an invitation link, to which messengers may have added parameters. Returns null for any other link.</summary>
    public static Invitation? Parse(string link)
    {
        link = link.Trim();
        var parts = link.Split('#');
        if (parts[0].Split('?') is not [_, var query, ..]) return null;
        if (HttpUtility.ParseQueryString(query)[Key] is not { Length: >= MinCodeLength } code) return null;
        var fingerprint = parts.ElementAtOrDefault(1) ?? "";
        return new(link, code, fingerprint);
    }

    /// <summary>Whether the room is on another server than the current one.</summary>
    public bool IsOnOtherServer =>
        Fingerprint != "" && WebAddress.IsWebAddress(Link, out _) && Fingerprint != EncryptionManager.Fingerprint(EncryptionManager.pubKey);

    /// <summary>Web address of the configuration file of the room's server, followed by "#" and the fingerprint of the server's key.</summary>
    public string ConfigAddress => $"{new Uri(new Uri(Link), "/vexillora.json")}#{Fingerprint}";
}
