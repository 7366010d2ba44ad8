namespace Vexillora.Client.Champ;

/// <summary>
/// Shortcuts to the fields of each <see cref="Board"/>: for the season, and for today in each kind of match. "Act" stands for the rank that the
/// player reaches now, "Next" for the next higher one that brings gems.
/// </summary>
public static partial class TopListHelper
{
    /// <summary>Rank with gems that the player reaches in the season ranking; 0 for none.</summary>
    public static int myActPos => boards["season"].ActPos;

    /// <summary>"global" if <see cref="myActPos"/> is a worldwide rank, "local" if it counts only players of one language.</summary>
    public static string myActPosType => boards["season"].ActPosType;

    /// <summary>Points that <see cref="myActPos"/> requires.</summary>
    public static int myActPosPoints => boards["season"].ActPosPoints;

    /// <summary>Gems for <see cref="myActPos"/>, as in <see cref="Board.ActGems"/>.</summary>
    public static int[] myActGems => boards["season"].ActGems;

    /// <summary>Next higher rank that brings gems in the season ranking.</summary>
    public static int myNextPos => boards["season"].NextPos;

    /// <summary>"global" if <see cref="myNextPos"/> is a worldwide rank, "local" if it counts only players of one language.</summary>
    public static string myNextPosType => boards["season"].NextPosType;

    /// <summary>Points that <see cref="myNextPos"/> requires.</summary>
    public static int myNextPosPoints => boards["season"].NextPosPoints;

    /// <summary>Gems for <see cref="myNextPos"/>, as in <see cref="Board.NextGems"/>.</summary>
    public static int[] myNextGems => boards["season"].NextGems;

    /// <summary>Rank with gems that the player reaches in today's ranking of cooperative matches; 0 for none.</summary>
    public static int myCoopActPos => boards["coop"].ActPos;

    /// <summary>"global" if <see cref="myCoopActPos"/> is a worldwide rank, "local" if it counts only players of one language.</summary>
    public static string myCoopActPosType => boards["coop"].ActPosType;

    /// <summary>Points that <see cref="myCoopActPos"/> requires.</summary>
    public static int myCoopActPosPoints => boards["coop"].ActPosPoints;

    /// <summary>Gems for <see cref="myCoopActPos"/>, as in <see cref="Board.ActGems"/>.</summary>
    public static int[] myCoopActGems => boards["coop"].ActGems;

    /// <summary>Next higher rank that brings gems in today's ranking of cooperative matches.</summary>
    public static int myCoopNextPos => boards["coop"].NextPos;

    /// <summary>"global" if <see cref="myCoopNextPos"/> is a worldwide rank, "local" if it counts only players of one language.</summary>
    public static string myCoopNextPosType => boards["coop"].NextPosType;

    /// <summary>Points that <see cref="myCoopNextPos"/> requires.</summary>
    public static int myCoopNextPosPoints => boards["coop"].NextPosPoints;

    /// <summary>Gems for <see cref="myCoopNextPos"/>, as in <see cref="Board.NextGems"/>.</summary>
    public static int[] myCoopNextGems => boards["coop"].NextGems;

    /// <summary>Rank with gems that the player reaches in today's ranking of long matches; 0 for none.</summary>
    public static int myLongActPos => boards["long"].ActPos;

    /// <summary>"global" if <see cref="myLongActPos"/> is a worldwide rank, "local" if it counts only players of one language.</summary>
    public static string myLongActPosType => boards["long"].ActPosType;

    /// <summary>Points that <see cref="myLongActPos"/> requires.</summary>
    public static int myLongActPosPoints => boards["long"].ActPosPoints;

    /// <summary>Gems for <see cref="myLongActPos"/>, as in <see cref="Board.ActGems"/>.</summary>
    public static int[] myLongActGems => boards["long"].ActGems;

    /// <summary>Next higher rank that brings gems in today's ranking of long matches.</summary>
    public static int myLongNextPos => boards["long"].NextPos;

    /// <summary>"global" if <see cref="myLongNextPos"/> is a worldwide rank, "local" if it counts only players of one language.</summary>
    public static string myLongNextPosType => boards["long"].NextPosType;

    /// <summary>Points that <see cref="myLongNextPos"/> requires.</summary>
    public static int myLongNextPosPoints => boards["long"].NextPosPoints;

    /// <summary>Gems for <see cref="myLongNextPos"/>, as in <see cref="Board.NextGems"/>.</summary>
    public static int[] myLongNextGems => boards["long"].NextGems;

    /// <summary>Rank with gems that the player reaches in today's ranking of short matches; 0 for none.</summary>
    public static int myShortActPos => boards["short"].ActPos;

    /// <summary>"global" if <see cref="myShortActPos"/> is a worldwide rank, "local" if it counts only players of one language.</summary>
    public static string myShortActPosType => boards["short"].ActPosType;

    /// <summary>Points that <see cref="myShortActPos"/> requires.</summary>
    public static int myShortActPosPoints => boards["short"].ActPosPoints;

    /// <summary>Gems for <see cref="myShortActPos"/>, as in <see cref="Board.ActGems"/>.</summary>
    public static int[] myShortActGems => boards["short"].ActGems;

    /// <summary>Next higher rank that brings gems in today's ranking of short matches.</summary>
    public static int myShortNextPos => boards["short"].NextPos;

    /// <summary>"global" if <see cref="myShortNextPos"/> is a worldwide rank, "local" if it counts only players of one language.</summary>
    public static string myShortNextPosType => boards["short"].NextPosType;

    /// <summary>Points that <see cref="myShortNextPos"/> requires.</summary>
    public static int myShortNextPosPoints => boards["short"].NextPosPoints;

    /// <summary>Gems for <see cref="myShortNextPos"/>, as in <see cref="Board.NextGems"/>.</summary>
    public static int[] myShortNextGems => boards["short"].NextGems;

    /// <summary>Rank with gems that the player reaches in today's ranking of duels; 0 for none.</summary>
    public static int myDuelActPos => boards["duel"].ActPos;

    /// <summary>"global" if <see cref="myDuelActPos"/> is a worldwide rank, "local" if it counts only players of one language.</summary>
    public static string myDuelActPosType => boards["duel"].ActPosType;

    /// <summary>Points that <see cref="myDuelActPos"/> requires.</summary>
    public static int myDuelActPosPoints => boards["duel"].ActPosPoints;

    /// <summary>Gems for <see cref="myDuelActPos"/>, as in <see cref="Board.ActGems"/>.</summary>
    public static int[] myDuelActGems => boards["duel"].ActGems;

    /// <summary>Next higher rank that brings gems in today's ranking of duels.</summary>
    public static int myDuelNextPos => boards["duel"].NextPos;

    /// <summary>"global" if <see cref="myDuelNextPos"/> is a worldwide rank, "local" if it counts only players of one language.</summary>
    public static string myDuelNextPosType => boards["duel"].NextPosType;

    /// <summary>Points that <see cref="myDuelNextPos"/> requires.</summary>
    public static int myDuelNextPosPoints => boards["duel"].NextPosPoints;

    /// <summary>Gems for <see cref="myDuelNextPos"/>, as in <see cref="Board.NextGems"/>.</summary>
    public static int[] myDuelNextGems => boards["duel"].NextGems;
}
