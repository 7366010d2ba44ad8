namespace Vexillora.Client.Champ;

/// <summary>
/// Part of TopListHelper with shortcuts to the player's rank and the gems (prizes) for it in each ranking: for the season, and for today in each kind
/// of match. "Act" in a name stands for the rank that the player reaches now, "Next" for the next higher one that brings gems.
/// </summary>
public static partial class TopListHelper
{
    /// <summary>Best rank in the season ranking that brings gems and for which the player has enough points; 0 for none.</summary>
    public static int myActPos => boards["season"].ActPos;

    /// <summary>Whether the player gets gems for his place in the worldwide season ranking ("global") or in that of his language ("local").</summary>
    public static string myActPosType => boards["season"].ActPosType;

    /// <summary>Points needed for the best rank that brings the player gems in the season ranking.</summary>
    public static int myActPosPoints => boards["season"].ActPosPoints;

    /// <summary>
    /// Four numbers: the best rank that brings the player gems in the season ranking, and how many rubies, sapphires and emeralds it brings.
    /// </summary>
    public static int[] myActGems => boards["season"].ActGems;

    /// <summary>Next higher rank that brings gems in the season ranking.</summary>
    public static int myNextPos => boards["season"].NextPos;

    /// <summary>
    /// Whether the next higher place that brings gems is in the worldwide season ranking ("global") or in that of the player's language ("local").
    /// </summary>
    public static string myNextPosType => boards["season"].NextPosType;

    /// <summary>Points needed for the next higher rank that brings gems in the season ranking.</summary>
    public static int myNextPosPoints => boards["season"].NextPosPoints;

    /// <summary>
    /// Four numbers: the next higher rank that brings gems in the season ranking, and how many rubies, sapphires and emeralds it brings.
    /// </summary>
    public static int[] myNextGems => boards["season"].NextGems;

    /// <summary>
    /// Best rank in today's ranking of cooperative matches that brings gems and for which the player has enough points; 0 for none.
    /// </summary>
    public static int myCoopActPos => boards["coop"].ActPos;

    /// <summary>
    /// Whether the player gets gems for his place in the worldwide ranking of today's cooperative matches ("global") or in that of his language
    /// ("local").
    /// </summary>
    public static string myCoopActPosType => boards["coop"].ActPosType;

    /// <summary>Points needed for the best rank that brings the player gems in today's ranking of cooperative matches.</summary>
    public static int myCoopActPosPoints => boards["coop"].ActPosPoints;

    /// <summary>
    /// Four numbers: the best rank that brings the player gems in today's ranking of cooperative matches, and how many rubies, sapphires and emeralds
    /// it brings.
    /// </summary>
    public static int[] myCoopActGems => boards["coop"].ActGems;

    /// <summary>Next higher rank that brings gems in today's ranking of cooperative matches.</summary>
    public static int myCoopNextPos => boards["coop"].NextPos;

    /// <summary>
    /// Whether the next higher place that brings gems is in the worldwide ranking of today's cooperative matches ("global") or in that of the
    /// player's language ("local").
    /// </summary>
    public static string myCoopNextPosType => boards["coop"].NextPosType;

    /// <summary>Points needed for the next higher rank that brings gems in today's ranking of cooperative matches.</summary>
    public static int myCoopNextPosPoints => boards["coop"].NextPosPoints;

    /// <summary>
    /// Four numbers: the next higher rank that brings gems in today's ranking of cooperative matches, and how many rubies, sapphires and emeralds it
    /// brings.
    /// </summary>
    public static int[] myCoopNextGems => boards["coop"].NextGems;

    /// <summary>Best rank in today's ranking of long matches that brings gems and for which the player has enough points; 0 for none.</summary>
    public static int myLongActPos => boards["long"].ActPos;

    /// <summary>
    /// Whether the player gets gems for his place in the worldwide ranking of today's long matches ("global") or in that of his language ("local").
    /// </summary>
    public static string myLongActPosType => boards["long"].ActPosType;

    /// <summary>Points needed for the best rank that brings the player gems in today's ranking of long matches.</summary>
    public static int myLongActPosPoints => boards["long"].ActPosPoints;

    /// <summary>
    /// Four numbers: the best rank that brings the player gems in today's ranking of long matches, and how many rubies, sapphires and emeralds it
    /// brings.
    /// </summary>
    public static int[] myLongActGems => boards["long"].ActGems;

    /// <summary>Next higher rank that brings gems in today's ranking of long matches.</summary>
    public static int myLongNextPos => boards["long"].NextPos;

    /// <summary>
    /// Whether the next higher place that brings gems is in the worldwide ranking of today's long matches ("global") or in that of the player's
    /// language ("local").
    /// </summary>
    public static string myLongNextPosType => boards["long"].NextPosType;

    /// <summary>Points needed for the next higher rank that brings gems in today's ranking of long matches.</summary>
    public static int myLongNextPosPoints => boards["long"].NextPosPoints;

    /// <summary>
    /// Four numbers: the next higher rank that brings gems in today's ranking of long matches, and how many rubies, sapphires and emeralds it brings.
    /// </summary>
    public static int[] myLongNextGems => boards["long"].NextGems;

    /// <summary>Best rank in today's ranking of short matches that brings gems and for which the player has enough points; 0 for none.</summary>
    public static int myShortActPos => boards["short"].ActPos;

    /// <summary>
    /// Whether the player gets gems for his place in the worldwide ranking of today's short matches ("global") or in that of his language ("local").
    /// </summary>
    public static string myShortActPosType => boards["short"].ActPosType;

    /// <summary>Points needed for the best rank that brings the player gems in today's ranking of short matches.</summary>
    public static int myShortActPosPoints => boards["short"].ActPosPoints;

    /// <summary>
    /// Four numbers: the best rank that brings the player gems in today's ranking of short matches, and how many rubies, sapphires and emeralds it
    /// brings.
    /// </summary>
    public static int[] myShortActGems => boards["short"].ActGems;

    /// <summary>Next higher rank that brings gems in today's ranking of short matches.</summary>
    public static int myShortNextPos => boards["short"].NextPos;

    /// <summary>
    /// Whether the next higher place that brings gems is in the worldwide ranking of today's short matches ("global") or in that of the player's
    /// language ("local").
    /// </summary>
    public static string myShortNextPosType => boards["short"].NextPosType;

    /// <summary>Points needed for the next higher rank that brings gems in today's ranking of short matches.</summary>
    public static int myShortNextPosPoints => boards["short"].NextPosPoints;

    /// <summary>
    /// Four numbers: the next higher rank that brings gems in today's ranking of short matches, and how many rubies, sapphires and emeralds it
    /// brings.
    /// </summary>
    public static int[] myShortNextGems => boards["short"].NextGems;

    /// <summary>Best rank in today's ranking of duels that brings gems and for which the player has enough points; 0 for none.</summary>
    public static int myDuelActPos => boards["duel"].ActPos;

    /// <summary>
    /// Whether the player gets gems for his place in the worldwide ranking of today's duels ("global") or in that of his language ("local").
    /// </summary>
    public static string myDuelActPosType => boards["duel"].ActPosType;

    /// <summary>Points needed for the best rank that brings the player gems in today's ranking of duels.</summary>
    public static int myDuelActPosPoints => boards["duel"].ActPosPoints;

    /// <summary>
    /// Four numbers: the best rank that brings the player gems in today's ranking of duels, and how many rubies, sapphires and emeralds it brings.
    /// </summary>
    public static int[] myDuelActGems => boards["duel"].ActGems;

    /// <summary>Next higher rank that brings gems in today's ranking of duels.</summary>
    public static int myDuelNextPos => boards["duel"].NextPos;

    /// <summary>
    /// Whether the next higher place that brings gems is in the worldwide ranking of today's duels ("global") or in that of the player's language
    /// ("local").
    /// </summary>
    public static string myDuelNextPosType => boards["duel"].NextPosType;

    /// <summary>Points needed for the next higher rank that brings gems in today's ranking of duels.</summary>
    public static int myDuelNextPosPoints => boards["duel"].NextPosPoints;

    /// <summary>
    /// Four numbers: the next higher rank that brings gems in today's ranking of duels, and how many rubies, sapphires and emeralds it brings.
    /// </summary>
    public static int[] myDuelNextGems => boards["duel"].NextGems;
}
