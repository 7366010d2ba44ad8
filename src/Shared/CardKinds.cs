namespace Vexillora.Shared;

/// <summary>Kinds of cards that players collect.</summary>
public static class CardKinds
{
    /// <summary>
    /// Cards for use in matches: "half" removes two wrong answers, "answ" shows other players' answers, "aver" suggests a number, "rang" shows a range
    /// that contains the right number, "build" strengthens one of the player's lands, and "wings" allows an attack on any land.
    /// </summary>
    public static readonly string[] Boosters = ["half", "answ", "aver", "rang", "build", "wings"];

    /// <summary>Cards that let a better match count in place of a weak one, or restore a broken login streak, from the cheapest to the dearest.</summary>
    public static readonly string[] Saves = ["save1", "save2", "save3", "save4", "save5"];
}
