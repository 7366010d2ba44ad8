namespace Vexillora.Client.Cards;

/// <summary>Reads rewards, prices and offers, which the server sends as text, such as "gold:2000,emerald:5".</summary>
public static class RewardText
{
    const string Boosters = "boosters:";

    /// <summary>Returns the kind and value of each card. A missing value is an empty string.</summary>
    public static List<(string Kind, string Value)> Parse(string text) =>
    [
        .. text.Replace("\"", "").Split(',', StringSplitOptions.RemoveEmptyEntries).Select(pair => pair.Split(':')).Select(pair => (pair[0], pair.ElementAtOrDefault(1) ?? "")),
    ];

    /// <summary>Returns the part of a reward's description that is shown as cards, without the summary of boosters at its end.</summary>
    public static string WithoutSummary(string description)
    {
        var summary = description.LastIndexOf(Boosters, StringComparison.Ordinal);
        return (summary < 0 ? description : description[..Math.Max(0, summary - 1)]).Replace("\"", "");
    }
}
