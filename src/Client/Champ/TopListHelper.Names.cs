namespace Vexillora.Client.Champ;

/// <summary>
/// Shortcuts to the fields of each <see cref="Board"/>: for the season, and for today in each kind of match. "Act" stands for the rank that the
/// player reaches now, "Next" for the next higher one that brings gems.
/// </summary>
public static partial class TopListHelper
{
    public static int myActPos => boards["season"].ActPos;
    public static string myActPosType => boards["season"].ActPosType;
    public static int myActPosPoints => boards["season"].ActPosPoints;
    public static int[] myActGems => boards["season"].ActGems;
    public static int myNextPos => boards["season"].NextPos;
    public static string myNextPosType => boards["season"].NextPosType;
    public static int myNextPosPoints => boards["season"].NextPosPoints;
    public static int[] myNextGems => boards["season"].NextGems;

    public static int myCoopActPos => boards["coop"].ActPos;
    public static string myCoopActPosType => boards["coop"].ActPosType;
    public static int myCoopActPosPoints => boards["coop"].ActPosPoints;
    public static int[] myCoopActGems => boards["coop"].ActGems;
    public static int myCoopNextPos => boards["coop"].NextPos;
    public static string myCoopNextPosType => boards["coop"].NextPosType;
    public static int myCoopNextPosPoints => boards["coop"].NextPosPoints;
    public static int[] myCoopNextGems => boards["coop"].NextGems;

    public static int myLongActPos => boards["long"].ActPos;
    public static string myLongActPosType => boards["long"].ActPosType;
    public static int myLongActPosPoints => boards["long"].ActPosPoints;
    public static int[] myLongActGems => boards["long"].ActGems;
    public static int myLongNextPos => boards["long"].NextPos;
    public static string myLongNextPosType => boards["long"].NextPosType;
    public static int myLongNextPosPoints => boards["long"].NextPosPoints;
    public static int[] myLongNextGems => boards["long"].NextGems;

    public static int myShortActPos => boards["short"].ActPos;
    public static string myShortActPosType => boards["short"].ActPosType;
    public static int myShortActPosPoints => boards["short"].ActPosPoints;
    public static int[] myShortActGems => boards["short"].ActGems;
    public static int myShortNextPos => boards["short"].NextPos;
    public static string myShortNextPosType => boards["short"].NextPosType;
    public static int myShortNextPosPoints => boards["short"].NextPosPoints;
    public static int[] myShortNextGems => boards["short"].NextGems;

    public static int myDuelActPos => boards["duel"].ActPos;
    public static string myDuelActPosType => boards["duel"].ActPosType;
    public static int myDuelActPosPoints => boards["duel"].ActPosPoints;
    public static int[] myDuelActGems => boards["duel"].ActGems;
    public static int myDuelNextPos => boards["duel"].NextPos;
    public static string myDuelNextPosType => boards["duel"].NextPosType;
    public static int myDuelNextPosPoints => boards["duel"].NextPosPoints;
    public static int[] myDuelNextGems => boards["duel"].NextGems;
}
