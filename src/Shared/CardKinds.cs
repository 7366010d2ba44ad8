namespace Vexillora.Shared;

/// <summary>Kinds of cards that players collect.</summary>
public static class CardKinds
{
    /// <summary>
    /// Cards that help with a question: "half" removes two wrong answers, "answ" shows other players' answers, "aver" their average guess, and "rang" a
    /// range that contains the right number.
    /// </summary>
    public static readonly string[] QuestionBoosters = ["half", "answ", "aver", "rang"];

    /// <summary>Cards for the map of a match: "build" adds a tower to the player's land, and "wings" allows an attack on any land.</summary>
    public static readonly string[] MapBoosters = ["build", "wings"];

    /// <summary>All cards for use in matches.</summary>
    public static readonly string[] Boosters = [.. QuestionBoosters, .. MapBoosters];

    /// <summary>Cards that let a better match count in place of a weak one, or restore a broken login streak, from the cheapest to the dearest.</summary>
    public static readonly string[] Saves = ["save1", "save2", "save3", "save4", "save5"];
}
