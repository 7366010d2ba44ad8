using System.Net;
using Microsoft.AspNetCore.Connections;

namespace Vexillora.Server.Net;

/// <summary>
/// Limits the number of connections from each remote computer. Otherwise, one computer could use up all connections that the system allows,
/// which would end this program.
/// </summary>
sealed class ConnectionLimiter
{
    public const int MaxPerAddress = 1000;

    readonly Dictionary<IPAddress, int> connectionsByAddress = [];

    /// <summary>Returns a connection handler that drops connections beyond the limit, and passes all others to "next".</summary>
    public ConnectionDelegate Limit(ConnectionDelegate next) => async connection =>
    {
        var from = ((IPEndPoint)connection.RemoteEndPoint!).Address;
        if (IsOwnComputer((connection.LocalEndPoint as IPEndPoint)?.Address, from))
        {
            await next(connection);
            return;
        }
        lock (connectionsByAddress)
        {
            if (connectionsByAddress.GetValueOrDefault(from) >= MaxPerAddress) return;
            connectionsByAddress[from] = connectionsByAddress.GetValueOrDefault(from) + 1;
        }
        try
        {
            await next(connection);
        }
        finally
        {
            lock (connectionsByAddress)
            {
                connectionsByAddress[from]--;
                if (connectionsByAddress[from] == 0) connectionsByAddress.Remove(from);
            }
        }
    };

    public static bool IsOwnComputer(IPAddress? here, IPAddress? there) => IPAddress.Loopback.Equals(here) && IPAddress.Loopback.Equals(there);
}
