using System.Globalization;
using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;

namespace Vexillora.Server.Net;

/// <summary>Finds the address at which other computers in the local network reach this one.</summary>
static class LanAddress
{
    /// <summary>
    /// Finds the IP address of this computer that a player has given as address or host name. Throws an IOException that tells him which ones
    /// are possible.
    /// </summary>
    public static IPAddress Find(string text)
    {
        if (Resolve(text).FirstOrDefault(CanListenAt) is { } found) return found;
        var possible = string.Join(", ", OwnAddresses());
        var hint = possible == "" ? "It isn't connected to a network right now." : $"On this computer, use --address with one of these: {possible}.";
        throw new IOException($"Other computers can't find this one at \"{text}\". {hint}");
    }

    /// <summary>
    /// Resolves a host name, leaving out the loopback address that some systems return for their own name. Names with other letters than ASCII
    /// are converted to Punycode.
    /// </summary>
    static IEnumerable<IPAddress> Resolve(string text)
    {
        if (IPAddress.TryParse(text, out var address)) return [address];
        try
        {
            return Dns.GetHostAddresses(new IdnMapping().GetAscii(text)).Where(found => !IPAddress.IsLoopback(found));
        }
        catch (Exception error) when (error is SocketException or ArgumentException)
        {
            return [];
        }
    }

    /// <summary>
    /// Whether the server can open a port at this address of this computer. Addresses that stand for all of the computer's addresses (0.0.0.0 and ::)
    /// aren't allowed, and at the loopback address the server listens already.
    /// </summary>
    static bool CanListenAt(IPAddress address)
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

    static IEnumerable<IPAddress> OwnAddresses() =>
        from card in NetworkInterface.GetAllNetworkInterfaces()
        where card.OperationalStatus != OperationalStatus.Down && card.NetworkInterfaceType != NetworkInterfaceType.Loopback
        from entry in card.GetIPProperties().UnicastAddresses
        where !entry.Address.IsIPv6LinkLocal
        select entry.Address;
}
