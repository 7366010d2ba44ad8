namespace Vexillora.Client.Champ;

/// <summary>
/// Part of TopListHelper with the player's rewards (gems) in each ranking. Names with "Act" stand for his current reward, names with "Next" for the
/// next higher one.
/// </summary>
public static partial class TopListHelper
{
    /// <summary>
    /// The player's reward tier in the season ranking, as the last rank in the tier: 10 for ranks 4 to 10, or 0 if he gets no reward.
    /// </summary>
    public static int myActPos => boards["season"].ActPos;

    /// <summary>
    /// Kind of the player's current reward in the season ranking: "global" for his rank among all players, "local" for his rank among players of his
    /// language.
    /// </summary>
    public static string myActPosType => boards["season"].ActPosType;

    /// <summary>Minimum points for the player's current reward in the season ranking, or his own points if he gets no reward.</summary>
    public static int myActPosPoints => boards["season"].ActPosPoints;

    /// <summary>
    /// The player's current reward in the season ranking, as four numbers: last rank that gets this reward, rubies, sapphires, emeralds.
    /// </summary>
    public static int[] myActGems => boards["season"].ActGems;

    /// <summary>Rank that the player must reach for the next higher reward in the season ranking: 10 if he is on rank 11 to 50.</summary>
    public static int myNextPos => boards["season"].NextPos;

    /// <summary>
    /// Kind of the next higher reward in the season ranking: "global" for a rank among all players, "local" for a rank among players of the player's
    /// language.
    /// </summary>
    public static string myNextPosType => boards["season"].NextPosType;

    /// <summary>Total points that the player needs for the next higher reward in the season ranking.</summary>
    public static int myNextPosPoints => boards["season"].NextPosPoints;

    /// <summary>
    /// The next higher reward in the season ranking, as four numbers: last rank that gets this reward, rubies, sapphires, emeralds.
    /// </summary>
    public static int[] myNextGems => boards["season"].NextGems;

    // The same for today's ranking of cooperative matches.
    public static int myCoopActPos => boards["coop"].ActPos;
    public static string myCoopActPosType => boards["coop"].ActPosType;
    public static int myCoopActPosPoints => boards["coop"].ActPosPoints;
    public static int[] myCoopActGems => boards["coop"].ActGems;
    public static int myCoopNextPos => boards["coop"].NextPos;
    public static string myCoopNextPosType => boards["coop"].NextPosType;
    public static int myCoopNextPosPoints => boards["coop"].NextPosPoints;
    public static int[] myCoopNextGems => boards["coop"].NextGems;

    // The same for today's ranking of long matches.
    public static int myLongActPos => boards["long"].ActPos;
    public static string myLongActPosType => boards["long"].ActPosType;
    public static int myLongActPosPoints => boards["long"].ActPosPoints;
    public static int[] myLongActGems => boards["long"].ActGems;
    public static int myLongNextPos => boards["long"].NextPos;
    public static string myLongNextPosType => boards["long"].NextPosType;
    public static int myLongNextPosPoints => boards["long"].NextPosPoints;
    public static int[] myLongNextGems => boards["long"].NextGems;

    // The same for today's ranking of short matches.
    public static int myShortActPos => boards["short"].ActPos;
    public static string myShortActPosType => boards["short"].ActPosType;
    public static int myShortActPosPoints => boards["short"].ActPosPoints;
    public static int[] myShortActGems => boards["short"].ActGems;
    public static int myShortNextPos => boards["short"].NextPos;
    public static string myShortNextPosType => boards["short"].NextPosType;
    public static int myShortNextPosPoints => boards["short"].NextPosPoints;
    public static int[] myShortNextGems => boards["short"].NextGems;

    // The same for today's ranking of duels.
    public static int myDuelActPos => boards["duel"].ActPos;
    public static string myDuelActPosType => boards["duel"].ActPosType;
    public static int myDuelActPosPoints => boards["duel"].ActPosPoints;
    public static int[] myDuelActGems => boards["duel"].ActGems;
    public static int myDuelNextPos => boards["duel"].NextPos;
    public static string myDuelNextPosType => boards["duel"].NextPosType;
    public static int myDuelNextPosPoints => boards["duel"].NextPosPoints;
    public static int[] myDuelNextGems => boards["duel"].NextGems;
}
