using System.Globalization;
using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;

namespace Vexillora.Server.Net;

/// <summary>Finds the address at which other computers in the local network reach this one.</summary>
static class LanAddress
{
    /// <summary>Finds an address of this computer, given as address or name. Throws an IOException that tells the player which ones are possible.</summary>
    public static IPAddress Find(string text)
    {
        if (Named(text).FirstOrDefault(IsOurs) is { } found) return found;
        var ours = string.Join(", ", Ours());
        var hint = ours == "" ? "It isn't connected to a network right now." : $"On this computer, use --address with one of these: {ours}.";
        throw new IOException($"Other computers can't find this one at \"{text}\". {hint}");
    }

    /// <summary>
    /// Resolves a name, without the loopback address that some systems give for their own name. Letters that aren't ASCII are converted as
    /// other computers look them up (Punycode).
    /// </summary>
    static IEnumerable<IPAddress> Named(string text)
    {
        if (IPAddress.TryParse(text, out var address)) return [address];
        try
        {
            return Dns.GetHostAddresses(new IdnMapping().GetAscii(text)).Where(one => !IPAddress.IsLoopback(one));
        }
        catch (Exception error) when (error is SocketException or ArgumentException)
        {
            return [];
        }
    }

    /// <summary>
    /// Whether the server can listen at this address, which must be one of this computer. "Any" isn't allowed, and at the loopback address
    /// the server listens already.
    /// </summary>
    static bool IsOurs(IPAddress address)
    {
        if (address.Equals(IPAddress.Any) || address.Equals(IPAddress.IPv6Any) || address.Equals(IPAddress.Loopback)) return false;
        try
        {
            using var attempt = new TcpListener(address, 0);
            attempt.Start();
            return true;
        }
        catch (SocketException)
        {
            return false;
        }
    }

    static IEnumerable<IPAddress> Ours() =>
        from card in NetworkInterface.GetAllNetworkInterfaces()
        where card.OperationalStatus != OperationalStatus.Down && card.NetworkInterfaceType != NetworkInterfaceType.Loopback
        from entry in card.GetIPProperties().UnicastAddresses
        where !entry.Address.IsIPv6LinkLocal
        select entry.Address;
}
