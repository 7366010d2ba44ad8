namespace Vexillora.Server;

/// <summary>What a game server needs to start.</summary>
public sealed record GameServerOptions
{
    /// <summary>Holds accounts, keys and everything else that outlives the server; made when missing.</summary>
    public required string DataFolder { get; init; }

    /// <summary>The port on this machine; 0 takes that of the last time, or any free one.</summary>
    public int Port { get; init; }

    /// <summary>The address or name of this computer at which others in the house may join; without it only this one can.</summary>
    public string Address { get; init; } = "";

    /// <summary>The only clock that the server knows.</summary>
    public TimeProvider Time { get; init; } = TimeProvider.System;

    /// <summary>Whether residents play along. Without it they only stand in the lists.</summary>
    public bool Company { get; init; } = true;

    /// <summary>Makes the delays and choices of residents the same each time.</summary>
    public int? Luck { get; init; }

    /// <summary>Receives one line for each thing worth knowing. Never a secret.</summary>
    public Action<string> Log { get; init; } = _ => { };
}
