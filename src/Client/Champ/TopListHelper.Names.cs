namespace Vexillora.Client.Champ;

/// <summary>
/// Part of TopListHelper with shortcuts to the player's rank and the gems (prizes) for it in each ranking: for the season, and for today in each kind
/// of match. "Act" in a name stands for the rank that the player reaches now, "Next" for the next higher one that brings gems.
/// </summary>
public static partial class TopListHelper
{
    /// <summary>Best rank in the season ranking that brings gems and for which the player has enough points; 0 for none.</summary>
    public static int myActPos => boards["season"].ActPos;

    /// <summary>"global" if the rank <see cref="myActPos"/> is worldwide, "local" if it counts only players of one language.</summary>
    public static string myActPosType => boards["season"].ActPosType;

    /// <summary>Points that a player needs for the rank <see cref="myActPos"/> in the season ranking.</summary>
    public static int myActPosPoints => boards["season"].ActPosPoints;

    /// <summary>
    /// The rank <see cref="myActPos"/> in the season ranking, followed by the numbers of rubies, sapphires and emeralds that it brings.
    /// </summary>
    public static int[] myActGems => boards["season"].ActGems;

    /// <summary>Next rank above <see cref="myActPos"/> that brings gems in the season ranking.</summary>
    public static int myNextPos => boards["season"].NextPos;

    /// <summary>"global" if the rank <see cref="myNextPos"/> is worldwide, "local" if it counts only players of one language.</summary>
    public static string myNextPosType => boards["season"].NextPosType;

    /// <summary>Points that a player needs for the rank <see cref="myNextPos"/> in the season ranking.</summary>
    public static int myNextPosPoints => boards["season"].NextPosPoints;

    /// <summary>
    /// The rank <see cref="myNextPos"/> in the season ranking, followed by the numbers of rubies, sapphires and emeralds that it brings.
    /// </summary>
    public static int[] myNextGems => boards["season"].NextGems;

    /// <summary>
    /// Best rank in today's ranking of cooperative matches that brings gems and for which the player has enough points; 0 for none.
    /// </summary>
    public static int myCoopActPos => boards["coop"].ActPos;

    /// <summary>"global" if the rank <see cref="myCoopActPos"/> is worldwide, "local" if it counts only players of one language.</summary>
    public static string myCoopActPosType => boards["coop"].ActPosType;

    /// <summary>Points that a player needs for the rank <see cref="myCoopActPos"/> in today's ranking of cooperative matches.</summary>
    public static int myCoopActPosPoints => boards["coop"].ActPosPoints;

    /// <summary>
    /// The rank <see cref="myCoopActPos"/> in today's ranking of cooperative matches, followed by the numbers of rubies, sapphires and emeralds that
    /// it brings.
    /// </summary>
    public static int[] myCoopActGems => boards["coop"].ActGems;

    /// <summary>Next rank above <see cref="myCoopActPos"/> that brings gems in today's ranking of cooperative matches.</summary>
    public static int myCoopNextPos => boards["coop"].NextPos;

    /// <summary>"global" if the rank <see cref="myCoopNextPos"/> is worldwide, "local" if it counts only players of one language.</summary>
    public static string myCoopNextPosType => boards["coop"].NextPosType;

    /// <summary>Points that a player needs for the rank <see cref="myCoopNextPos"/> in today's ranking of cooperative matches.</summary>
    public static int myCoopNextPosPoints => boards["coop"].NextPosPoints;

    /// <summary>
    /// The rank <see cref="myCoopNextPos"/> in today's ranking of cooperative matches, followed by the numbers of rubies, sapphires and emeralds that
    /// it brings.
    /// </summary>
    public static int[] myCoopNextGems => boards["coop"].NextGems;

    /// <summary>Best rank in today's ranking of long matches that brings gems and for which the player has enough points; 0 for none.</summary>
    public static int myLongActPos => boards["long"].ActPos;

    /// <summary>"global" if the rank <see cref="myLongActPos"/> is worldwide, "local" if it counts only players of one language.</summary>
    public static string myLongActPosType => boards["long"].ActPosType;

    /// <summary>Points that a player needs for the rank <see cref="myLongActPos"/> in today's ranking of long matches.</summary>
    public static int myLongActPosPoints => boards["long"].ActPosPoints;

    /// <summary>
    /// The rank <see cref="myLongActPos"/> in today's ranking of long matches, followed by the numbers of rubies, sapphires and emeralds that it
    /// brings.
    /// </summary>
    public static int[] myLongActGems => boards["long"].ActGems;

    /// <summary>Next rank above <see cref="myLongActPos"/> that brings gems in today's ranking of long matches.</summary>
    public static int myLongNextPos => boards["long"].NextPos;

    /// <summary>"global" if the rank <see cref="myLongNextPos"/> is worldwide, "local" if it counts only players of one language.</summary>
    public static string myLongNextPosType => boards["long"].NextPosType;

    /// <summary>Points that a player needs for the rank <see cref="myLongNextPos"/> in today's ranking of long matches.</summary>
    public static int myLongNextPosPoints => boards["long"].NextPosPoints;

    /// <summary>
    /// The rank <see cref="myLongNextPos"/> in today's ranking of long matches, followed by the numbers of rubies, sapphires and emeralds that it
    /// brings.
    /// </summary>
    public static int[] myLongNextGems => boards["long"].NextGems;

    /// <summary>Best rank in today's ranking of short matches that brings gems and for which the player has enough points; 0 for none.</summary>
    public static int myShortActPos => boards["short"].ActPos;

    /// <summary>"global" if the rank <see cref="myShortActPos"/> is worldwide, "local" if it counts only players of one language.</summary>
    public static string myShortActPosType => boards["short"].ActPosType;

    /// <summary>Points that a player needs for the rank <see cref="myShortActPos"/> in today's ranking of short matches.</summary>
    public static int myShortActPosPoints => boards["short"].ActPosPoints;

    /// <summary>
    /// The rank <see cref="myShortActPos"/> in today's ranking of short matches, followed by the numbers of rubies, sapphires and emeralds that it
    /// brings.
    /// </summary>
    public static int[] myShortActGems => boards["short"].ActGems;

    /// <summary>Next rank above <see cref="myShortActPos"/> that brings gems in today's ranking of short matches.</summary>
    public static int myShortNextPos => boards["short"].NextPos;

    /// <summary>"global" if the rank <see cref="myShortNextPos"/> is worldwide, "local" if it counts only players of one language.</summary>
    public static string myShortNextPosType => boards["short"].NextPosType;

    /// <summary>Points that a player needs for the rank <see cref="myShortNextPos"/> in today's ranking of short matches.</summary>
    public static int myShortNextPosPoints => boards["short"].NextPosPoints;

    /// <summary>
    /// The rank <see cref="myShortNextPos"/> in today's ranking of short matches, followed by the numbers of rubies, sapphires and emeralds that it
    /// brings.
    /// </summary>
    public static int[] myShortNextGems => boards["short"].NextGems;

    /// <summary>Best rank in today's ranking of duels that brings gems and for which the player has enough points; 0 for none.</summary>
    public static int myDuelActPos => boards["duel"].ActPos;

    /// <summary>"global" if the rank <see cref="myDuelActPos"/> is worldwide, "local" if it counts only players of one language.</summary>
    public static string myDuelActPosType => boards["duel"].ActPosType;

    /// <summary>Points that a player needs for the rank <see cref="myDuelActPos"/> in today's ranking of duels.</summary>
    public static int myDuelActPosPoints => boards["duel"].ActPosPoints;

    /// <summary>
    /// The rank <see cref="myDuelActPos"/> in today's ranking of duels, followed by the numbers of rubies, sapphires and emeralds that it brings.
    /// </summary>
    public static int[] myDuelActGems => boards["duel"].ActGems;

    /// <summary>Next rank above <see cref="myDuelActPos"/> that brings gems in today's ranking of duels.</summary>
    public static int myDuelNextPos => boards["duel"].NextPos;

    /// <summary>"global" if the rank <see cref="myDuelNextPos"/> is worldwide, "local" if it counts only players of one language.</summary>
    public static string myDuelNextPosType => boards["duel"].NextPosType;

    /// <summary>Points that a player needs for the rank <see cref="myDuelNextPos"/> in today's ranking of duels.</summary>
    public static int myDuelNextPosPoints => boards["duel"].NextPosPoints;

    /// <summary>
    /// The rank <see cref="myDuelNextPos"/> in today's ranking of duels, followed by the numbers of rubies, sapphires and emeralds that it brings.
    /// </summary>
    public static int[] myDuelNextGems => boards["duel"].NextGems;
}
