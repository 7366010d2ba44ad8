using System.Net;

namespace Vexillora.Client.Net;

/// <summary>Proxy that forwards to the player's own proxy, except for addresses on this computer and in the local network.</summary>
sealed class LocalBypassProxy(IWebProxy proxy) : IWebProxy
{
    static readonly IPNetwork[] localNetworks =
        [.. "127.0.0.0/8 10.0.0.0/8 172.16.0.0/12 192.168.0.0/16 169.254.0.0/16 100.64.0.0/10 ::1/128 fc00::/7 fe80::/10".Split(' ').Select(range => IPNetwork.Parse(range))];

    /// <summary>Endings of host names in local networks.</summary>
    static readonly string[] localSuffixes = [".local", ".lan", ".home.arpa", ".fritz.box"];

    public ICredentials? Credentials { get => proxy.Credentials; set => proxy.Credentials = value; }

    /// <summary>
    /// Makes connections to this computer and the local network bypass the system's proxy. Must be called before the first connection.
    /// </summary>
    public static void Install()
    {
        if (HttpClient.DefaultProxy is not LocalBypassProxy) HttpClient.DefaultProxy = new LocalBypassProxy(HttpClient.DefaultProxy);
    }

    // The system's own list of addresses that need no proxy is often missing, or .NET can't read it.
    public Uri? GetProxy(Uri destination) => IsLocal(destination) ? null : proxy.GetProxy(destination);

    public bool IsBypassed(Uri host) => IsLocal(host) || proxy.IsBypassed(host);

    static bool IsLocal(Uri address)
    {
        var host = address.IdnHost;
        if (IPAddress.TryParse(host, out var ip)) return localNetworks.Any(range => range.Contains(ip));
        return !host.Contains('.') || localSuffixes.Any(ending => host.EndsWith(ending, StringComparison.OrdinalIgnoreCase));
    }
}
