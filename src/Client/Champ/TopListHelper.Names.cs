namespace Vexillora.Client.Champ;

/// <summary>
/// Part of TopListHelper: shortcuts to the player's current reward (gems) in each ranking, with "Act" in their names, and to the next higher reward,
/// with "Next".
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

    /// <summary>Minimum points for the player's current reward in the season ranking.</summary>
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

    /// <summary>
    /// The player's reward tier in today's ranking of cooperative matches, as the last rank in the tier: 10 for ranks 4 to 10, or 0 if he gets no
    /// reward.
    /// </summary>
    public static int myCoopActPos => boards["coop"].ActPos;

    /// <summary>
    /// Kind of the player's current reward in today's ranking of cooperative matches: "global" for his rank among all players, "local" for his rank
    /// among players of his language.
    /// </summary>
    public static string myCoopActPosType => boards["coop"].ActPosType;

    /// <summary>Minimum points for the player's current reward in today's ranking of cooperative matches.</summary>
    public static int myCoopActPosPoints => boards["coop"].ActPosPoints;

    /// <summary>
    /// The player's current reward in today's ranking of cooperative matches, as four numbers: last rank that gets this reward, rubies, sapphires,
    /// emeralds.
    /// </summary>
    public static int[] myCoopActGems => boards["coop"].ActGems;

    /// <summary>
    /// Rank that the player must reach for the next higher reward in today's ranking of cooperative matches: 10 if he is on rank 11 to 50.
    /// </summary>
    public static int myCoopNextPos => boards["coop"].NextPos;

    /// <summary>
    /// Kind of the next higher reward in today's ranking of cooperative matches: "global" for a rank among all players, "local" for a rank among
    /// players of the player's language.
    /// </summary>
    public static string myCoopNextPosType => boards["coop"].NextPosType;

    /// <summary>Total points that the player needs for the next higher reward in today's ranking of cooperative matches.</summary>
    public static int myCoopNextPosPoints => boards["coop"].NextPosPoints;

    /// <summary>
    /// The next higher reward in today's ranking of cooperative matches, as four numbers: last rank that gets this reward, rubies, sapphires,
    /// emeralds.
    /// </summary>
    public static int[] myCoopNextGems => boards["coop"].NextGems;

    /// <summary>
    /// The player's reward tier in today's ranking of long matches, as the last rank in the tier: 10 for ranks 4 to 10, or 0 if he gets no reward.
    /// </summary>
    public static int myLongActPos => boards["long"].ActPos;

    /// <summary>
    /// Kind of the player's current reward in today's ranking of long matches: "global" for his rank among all players, "local" for his rank among
    /// players of his language.
    /// </summary>
    public static string myLongActPosType => boards["long"].ActPosType;

    /// <summary>Minimum points for the player's current reward in today's ranking of long matches.</summary>
    public static int myLongActPosPoints => boards["long"].ActPosPoints;

    /// <summary>
    /// The player's current reward in today's ranking of long matches, as four numbers: last rank that gets this reward, rubies, sapphires, emeralds.
    /// </summary>
    public static int[] myLongActGems => boards["long"].ActGems;

    /// <summary>
    /// Rank that the player must reach for the next higher reward in today's ranking of long matches: 10 if he is on rank 11 to 50.
    /// </summary>
    public static int myLongNextPos => boards["long"].NextPos;

    /// <summary>
    /// Kind of the next higher reward in today's ranking of long matches: "global" for a rank among all players, "local" for a rank among players of
    /// the player's language.
    /// </summary>
    public static string myLongNextPosType => boards["long"].NextPosType;

    /// <summary>Total points that the player needs for the next higher reward in today's ranking of long matches.</summary>
    public static int myLongNextPosPoints => boards["long"].NextPosPoints;

    /// <summary>
    /// The next higher reward in today's ranking of long matches, as four numbers: last rank that gets this reward, rubies, sapphires, emeralds.
    /// </summary>
    public static int[] myLongNextGems => boards["long"].NextGems;

    /// <summary>
    /// The player's reward tier in today's ranking of short matches, as the last rank in the tier: 10 for ranks 4 to 10, or 0 if he gets no reward.
    /// </summary>
    public static int myShortActPos => boards["short"].ActPos;

    /// <summary>
    /// Kind of the player's current reward in today's ranking of short matches: "global" for his rank among all players, "local" for his rank among
    /// players of his language.
    /// </summary>
    public static string myShortActPosType => boards["short"].ActPosType;

    /// <summary>Minimum points for the player's current reward in today's ranking of short matches.</summary>
    public static int myShortActPosPoints => boards["short"].ActPosPoints;

    /// <summary>
    /// The player's current reward in today's ranking of short matches, as four numbers: last rank that gets this reward, rubies, sapphires,
    /// emeralds.
    /// </summary>
    public static int[] myShortActGems => boards["short"].ActGems;

    /// <summary>
    /// Rank that the player must reach for the next higher reward in today's ranking of short matches: 10 if he is on rank 11 to 50.
    /// </summary>
    public static int myShortNextPos => boards["short"].NextPos;

    /// <summary>
    /// Kind of the next higher reward in today's ranking of short matches: "global" for a rank among all players, "local" for a rank among players of
    /// the player's language.
    /// </summary>
    public static string myShortNextPosType => boards["short"].NextPosType;

    /// <summary>Total points that the player needs for the next higher reward in today's ranking of short matches.</summary>
    public static int myShortNextPosPoints => boards["short"].NextPosPoints;

    /// <summary>
    /// The next higher reward in today's ranking of short matches, as four numbers: last rank that gets this reward, rubies, sapphires, emeralds.
    /// </summary>
    public static int[] myShortNextGems => boards["short"].NextGems;

    /// <summary>
    /// The player's reward tier in today's ranking of duels, as the last rank in the tier: 10 for ranks 4 to 10, or 0 if he gets no reward.
    /// </summary>
    public static int myDuelActPos => boards["duel"].ActPos;

    /// <summary>
    /// Kind of the player's current reward in today's ranking of duels: "global" for his rank among all players, "local" for his rank among players
    /// of his language.
    /// </summary>
    public static string myDuelActPosType => boards["duel"].ActPosType;

    /// <summary>Minimum points for the player's current reward in today's ranking of duels.</summary>
    public static int myDuelActPosPoints => boards["duel"].ActPosPoints;

    /// <summary>
    /// The player's current reward in today's ranking of duels, as four numbers: last rank that gets this reward, rubies, sapphires, emeralds.
    /// </summary>
    public static int[] myDuelActGems => boards["duel"].ActGems;

    /// <summary>Rank that the player must reach for the next higher reward in today's ranking of duels: 10 if he is on rank 11 to 50.</summary>
    public static int myDuelNextPos => boards["duel"].NextPos;

    /// <summary>
    /// Kind of the next higher reward in today's ranking of duels: "global" for a rank among all players, "local" for a rank among players of the
    /// player's language.
    /// </summary>
    public static string myDuelNextPosType => boards["duel"].NextPosType;

    /// <summary>Total points that the player needs for the next higher reward in today's ranking of duels.</summary>
    public static int myDuelNextPosPoints => boards["duel"].NextPosPoints;

    /// <summary>
    /// The next higher reward in today's ranking of duels, as four numbers: last rank that gets this reward, rubies, sapphires, emeralds.
    /// </summary>
    public static int[] myDuelNextGems => boards["duel"].NextGems;
}
