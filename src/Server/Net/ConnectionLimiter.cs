using System.Net;
using Microsoft.AspNetCore.Connections;

namespace Vexillora.Server.Net;

/// <summary>
/// Limits the number of connections from each remote computer. Otherwise, one computer could use up all connections that the system allows,
/// which would end this program.
/// </summary>
sealed class ConnectionLimiter
{
    public const int MostFromOne = 1000;

    readonly Dictionary<IPAddress, int> inside = [];

    public ConnectionDelegate Limit(ConnectionDelegate next) => async connection =>
    {
        var from = ((IPEndPoint)connection.RemoteEndPoint!).Address;
        if (IsOwnComputer((connection.LocalEndPoint as IPEndPoint)?.Address, from))
        {
            await next(connection);
            return;
        }
        lock (inside)
        {
            if (inside.GetValueOrDefault(from) >= MostFromOne) return;
            inside[from] = inside.GetValueOrDefault(from) + 1;
        }
        try
        {
            await next(connection);
        }
        finally
        {
            lock (inside)
            {
                inside[from]--;
                if (inside[from] == 0) inside.Remove(from);
            }
        }
    };

    public static bool IsOwnComputer(IPAddress? here, IPAddress? there) => IPAddress.Loopback.Equals(here) && IPAddress.Loopback.Equals(there);
}
