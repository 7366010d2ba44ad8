namespace Vexillora.Client.Cards;

/// <summary>Rewards, prices and offers travel as text: "gold:2000,emerald:5".</summary>
public static class RewardText
{
    const string Boosters = "boosters:";

    /// <summary>Kind and value of each card. A kind without a value has an empty one.</summary>
    public static List<(string Kind, string Value)> Read(string text) =>
    [
        .. text.Replace("\"", "").Split(',', StringSplitOptions.RemoveEmptyEntries).Select(pair => pair.Split(':')).Select(pair => (pair[0], pair.ElementAtOrDefault(1) ?? "")),
    ];

    /// <summary>The part of a reward's description that is drawn as cards: a summary of the boosters may follow it.</summary>
    public static string Cards(string description)
    {
        var summary = description.LastIndexOf(Boosters, StringComparison.Ordinal);
        return (summary < 0 ? description : description[..Math.Max(0, summary - 1)]).Replace("\"", "");
    }
}
