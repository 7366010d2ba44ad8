using System.Globalization;
using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;

namespace Vexillora.Server.Net;

/// <summary>The address at which other computers in the house find this one.</summary>
static class HouseAddress
{
    /// <summary>Understands an address of this computer, or its name. Throws an IOException that tells the player what would do.</summary>
    public static IPAddress Find(string text)
    {
        if (Named(text).FirstOrDefault(IsOurs) is { } found) return found;
        var ours = string.Join(", ", Ours());
        throw new IOException($"Other computers can't find this one at \"{text}\". " + (ours == "" ? "It is in no network just now." : $"Here --address takes {ours}."));
    }

    /// <summary>
    /// Some systems know their own name as an address that nobody else can use. Foreign letters in it are written as other games ask for them.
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

    /// <summary>Only an address of this computer can be listened at. "Any" is none, and at the usual one the game listens already.</summary>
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
