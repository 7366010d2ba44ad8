namespace Vexillora.Client.Cards;

/// <summary>Parses reward texts such as "gold:2000,emerald:5", with which the server describes rewards, prices and offers.</summary>
public static class RewardText
{
    /// <summary>
    /// Start of the last entry in some reward texts. This entry repeats the total number of boosters, and isn't shown as a card:
    /// "half:1,wings:2,boosters:3".
    /// </summary>
    const string Boosters = "boosters:";

    /// <summary>
    /// Splits a reward text such as "gold:2000,emerald:5" into the kind and value of each card. The value is empty if the text has none.
    /// </summary>
    public static List<(string Kind, string Value)> Parse(string text)
    {
        var pairs = text.Replace("\"", "").Split(',', StringSplitOptions.RemoveEmptyEntries).Select(pair => pair.Split(':'));
        return [.. pairs.Select(pair => (pair[0], pair.ElementAtOrDefault(1) ?? ""))];
    }

    /// <summary>Removes the total number of boosters from a reward text: "half:1,wings:2,boosters:3" becomes "half:1,wings:2".</summary>
    public static string WithoutSummary(string description)
    {
        var summary = description.LastIndexOf(Boosters, StringComparison.Ordinal);
        return (summary < 0 ? description : description[..Math.Max(0, summary - 1)]).Replace("\"", "");
    }
}
