namespace Vexillora.Client.Match;

/// <summary>What soldiers can do to say something without words. The names are those of their movements.</summary>
public static class Emotes
{
    public static readonly string[] Everybody =
        ["Waving", "Clapping", "Thankful", "Salute", "Fist Pump", "Shake Fist", "Annoyed Head Shake", "Neck Stretching", "Arm Stretching", "Shoulder Rubbing"];

    /// <summary>For the Dragon Order.</summary>
    public static readonly string[] Vip = ["guitar", "Yelling", "Waving 0", "Quick Formal Bow", "Yawn", "Excited"];

    /// <summary>For soldiers in a football shirt.</summary>
    public const string Football = "victory leap";

    public static readonly string[] All = [.. Everybody, .. Vip, Football];
}
