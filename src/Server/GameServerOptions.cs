namespace Vexillora.Server;

/// <summary>Options of a game server.</summary>
public sealed record GameServerOptions
{
    /// <summary>Folder for accounts, keys and everything else that is stored. Created if necessary.</summary>
    public required string DataFolder { get; init; }

    /// <summary>Port on which the server listens; 0 for the port of the previous start, or any unused one if that is taken.</summary>
    public int Port { get; init; }

    /// <summary>Address or name of this computer under which others in the local network can join; empty if none can.</summary>
    public string Address { get; init; } = "";

    /// <summary>Clock of the server. Tests pass a simulated one.</summary>
    public TimeProvider Time { get; init; } = TimeProvider.System;

    /// <summary>Whether computer players act. If false, they only appear in lists.</summary>
    public bool ComputerPlayersAct { get; init; } = true;

    /// <summary>Seed for random choices that tests must repeat, such as the delays of computer players; null for different ones each time.</summary>
    public int? Seed { get; init; }

    /// <summary>Receives each log message. Log messages never contain secrets.</summary>
    public Action<string> Log { get; init; } = _ => { };
}
