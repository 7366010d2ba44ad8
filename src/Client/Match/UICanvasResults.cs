namespace Vexillora.Client.Match;

/// <summary>The panel after a match.</summary>
public static class UICanvasResults
{
    /// <summary>The player who was picked there.</summary>
    public static int friendInviteUserId, deleteFoeUserId;
}
