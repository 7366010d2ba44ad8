namespace Vexillora.Client.Champ;

/// <summary>
/// Part of TopListHelper: shortcuts to the player's rank and its gems (prizes) in each ranking. "Act" in a name stands for the player's current rank,
/// "Next" for the next higher one that brings more gems.
/// </summary>
public static partial class TopListHelper
{
    /// <summary>
    /// Last rank in the season ranking that brings the same reward as the player's rank, such as 10 if he is on rank 4 to 10; 0 if his rank brings
    /// none.
    /// </summary>
    public static int myActPos => boards["season"].ActPos;

    /// <summary>
    /// Part of the season ranking in which the player's rank brings gems: "global" (all players) or "local" (players of his language).
    /// </summary>
    public static string myActPosType => boards["season"].ActPosType;

    /// <summary>Lowest number of points for the gems that the player's rank in the season ranking earns.</summary>
    public static int myActPosPoints => boards["season"].ActPosPoints;

    /// <summary>
    /// Four numbers: the last rank in the season ranking that brings the same reward as the player's rank, then how many rubies, sapphires and
    /// emeralds it brings.
    /// </summary>
    public static int[] myActGems => boards["season"].ActGems;

    /// <summary>Rank that the player must reach to get more gems in the season ranking, such as 10 if he is now on rank 11 to 50.</summary>
    public static int myNextPos => boards["season"].NextPos;

    /// <summary>
    /// Part of the season ranking in which the player can reach the next higher reward: "global" (all players) or "local" (players of his language).
    /// </summary>
    public static string myNextPosType => boards["season"].NextPosType;

    /// <summary>Points that the player needs to get more gems in the season ranking.</summary>
    public static int myNextPosPoints => boards["season"].NextPosPoints;

    /// <summary>
    /// Four numbers: the rank that the player must reach to get more gems in the season ranking, then how many rubies, sapphires and emeralds it
    /// earns.
    /// </summary>
    public static int[] myNextGems => boards["season"].NextGems;

    /// <summary>
    /// Last rank in today's ranking of cooperative matches that brings the same reward as the player's rank, such as 10 if he is on rank 4 to 10; 0
    /// if his rank brings none.
    /// </summary>
    public static int myCoopActPos => boards["coop"].ActPos;

    /// <summary>
    /// Part of today's ranking of cooperative matches in which the player's rank brings gems: "global" (all players) or "local" (players of his
    /// language).
    /// </summary>
    public static string myCoopActPosType => boards["coop"].ActPosType;

    /// <summary>Lowest number of points for the gems that the player's rank in today's ranking of cooperative matches earns.</summary>
    public static int myCoopActPosPoints => boards["coop"].ActPosPoints;

    /// <summary>
    /// Four numbers: the last rank in today's ranking of cooperative matches that brings the same reward as the player's rank, then how many rubies,
    /// sapphires and emeralds it brings.
    /// </summary>
    public static int[] myCoopActGems => boards["coop"].ActGems;

    /// <summary>
    /// Rank that the player must reach to get more gems in today's ranking of cooperative matches, such as 10 if he is now on rank 11 to 50.
    /// </summary>
    public static int myCoopNextPos => boards["coop"].NextPos;

    /// <summary>
    /// Part of today's ranking of cooperative matches in which the player can reach the next higher reward: "global" (all players) or "local"
    /// (players of his language).
    /// </summary>
    public static string myCoopNextPosType => boards["coop"].NextPosType;

    /// <summary>Points that the player needs to get more gems in today's ranking of cooperative matches.</summary>
    public static int myCoopNextPosPoints => boards["coop"].NextPosPoints;

    /// <summary>
    /// Four numbers: the rank that the player must reach to get more gems in today's ranking of cooperative matches, then how many rubies, sapphires
    /// and emeralds it earns.
    /// </summary>
    public static int[] myCoopNextGems => boards["coop"].NextGems;

    /// <summary>
    /// Last rank in today's ranking of long matches that brings the same reward as the player's rank, such as 10 if he is on rank 4 to 10; 0 if his
    /// rank brings none.
    /// </summary>
    public static int myLongActPos => boards["long"].ActPos;

    /// <summary>
    /// Part of today's ranking of long matches in which the player's rank brings gems: "global" (all players) or "local" (players of his language).
    /// </summary>
    public static string myLongActPosType => boards["long"].ActPosType;

    /// <summary>Lowest number of points for the gems that the player's rank in today's ranking of long matches earns.</summary>
    public static int myLongActPosPoints => boards["long"].ActPosPoints;

    /// <summary>
    /// Four numbers: the last rank in today's ranking of long matches that brings the same reward as the player's rank, then how many rubies,
    /// sapphires and emeralds it brings.
    /// </summary>
    public static int[] myLongActGems => boards["long"].ActGems;

    /// <summary>
    /// Rank that the player must reach to get more gems in today's ranking of long matches, such as 10 if he is now on rank 11 to 50.
    /// </summary>
    public static int myLongNextPos => boards["long"].NextPos;

    /// <summary>
    /// Part of today's ranking of long matches in which the player can reach the next higher reward: "global" (all players) or "local" (players of
    /// his language).
    /// </summary>
    public static string myLongNextPosType => boards["long"].NextPosType;

    /// <summary>Points that the player needs to get more gems in today's ranking of long matches.</summary>
    public static int myLongNextPosPoints => boards["long"].NextPosPoints;

    /// <summary>
    /// Four numbers: the rank that the player must reach to get more gems in today's ranking of long matches, then how many rubies, sapphires and
    /// emeralds it earns.
    /// </summary>
    public static int[] myLongNextGems => boards["long"].NextGems;

    /// <summary>
    /// Last rank in today's ranking of short matches that brings the same reward as the player's rank, such as 10 if he is on rank 4 to 10; 0 if his
    /// rank brings none.
    /// </summary>
    public static int myShortActPos => boards["short"].ActPos;

    /// <summary>
    /// Part of today's ranking of short matches in which the player's rank brings gems: "global" (all players) or "local" (players of his language).
    /// </summary>
    public static string myShortActPosType => boards["short"].ActPosType;

    /// <summary>Lowest number of points for the gems that the player's rank in today's ranking of short matches earns.</summary>
    public static int myShortActPosPoints => boards["short"].ActPosPoints;

    /// <summary>
    /// Four numbers: the last rank in today's ranking of short matches that brings the same reward as the player's rank, then how many rubies,
    /// sapphires and emeralds it brings.
    /// </summary>
    public static int[] myShortActGems => boards["short"].ActGems;

    /// <summary>
    /// Rank that the player must reach to get more gems in today's ranking of short matches, such as 10 if he is now on rank 11 to 50.
    /// </summary>
    public static int myShortNextPos => boards["short"].NextPos;

    /// <summary>
    /// Part of today's ranking of short matches in which the player can reach the next higher reward: "global" (all players) or "local" (players of
    /// his language).
    /// </summary>
    public static string myShortNextPosType => boards["short"].NextPosType;

    /// <summary>Points that the player needs to get more gems in today's ranking of short matches.</summary>
    public static int myShortNextPosPoints => boards["short"].NextPosPoints;

    /// <summary>
    /// Four numbers: the rank that the player must reach to get more gems in today's ranking of short matches, then how many rubies, sapphires and
    /// emeralds it earns.
    /// </summary>
    public static int[] myShortNextGems => boards["short"].NextGems;

    /// <summary>
    /// Last rank in today's ranking of duels that brings the same reward as the player's rank, such as 10 if he is on rank 4 to 10; 0 if his rank
    /// brings none.
    /// </summary>
    public static int myDuelActPos => boards["duel"].ActPos;

    /// <summary>
    /// Part of today's ranking of duels in which the player's rank brings gems: "global" (all players) or "local" (players of his language).
    /// </summary>
    public static string myDuelActPosType => boards["duel"].ActPosType;

    /// <summary>Lowest number of points for the gems that the player's rank in today's ranking of duels earns.</summary>
    public static int myDuelActPosPoints => boards["duel"].ActPosPoints;

    /// <summary>
    /// Four numbers: the last rank in today's ranking of duels that brings the same reward as the player's rank, then how many rubies, sapphires and
    /// emeralds it brings.
    /// </summary>
    public static int[] myDuelActGems => boards["duel"].ActGems;

    /// <summary>Rank that the player must reach to get more gems in today's ranking of duels, such as 10 if he is now on rank 11 to 50.</summary>
    public static int myDuelNextPos => boards["duel"].NextPos;

    /// <summary>
    /// Part of today's ranking of duels in which the player can reach the next higher reward: "global" (all players) or "local" (players of his
    /// language).
    /// </summary>
    public static string myDuelNextPosType => boards["duel"].NextPosType;

    /// <summary>Points that the player needs to get more gems in today's ranking of duels.</summary>
    public static int myDuelNextPosPoints => boards["duel"].NextPosPoints;

    /// <summary>
    /// Four numbers: the rank that the player must reach to get more gems in today's ranking of duels, then how many rubies, sapphires and emeralds
    /// it earns.
    /// </summary>
    public static int[] myDuelNextGems => boards["duel"].NextGems;
}
