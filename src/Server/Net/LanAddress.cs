using System.Globalization;
using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;

namespace Vexillora.Server.Net;

/// <summary>Finds the address at which other computers in the local network reach this one.</summary>
static class LanAddress
{
    /// <summary>
    /// Converts a host name or IP address of this computer to an address at which the server can listen. If that fails, throws an IOException that
    /// lists the possible addresses.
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
    /// Whether the server can listen at this address for other computers. It must be a single address of this computer, not 0.0.0.0, for example.
    /// </summary>
    static bool CanListenAt(IPAddress address)
    {
        // At the loopback address, the server listens anyway.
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
