using System.Globalization;
using System.Security.Cryptography;
using Vexillora.Server.Data;

namespace Vexillora.Server.Players;

/// <summary>Which names a player may carry.</summary>
static class PlayerNames
{
    // Nobody may pass for the house.
    private static readonly string[] Reserved = ["vexillora", "admin", "moderator", "support", "server", "system"];
    private static readonly string[] Rude = ["fuck", "shit", "bitch", "cunt", "nigger", "hitler", "nazi"];

    public static string ForGuest(Documents<Player> players)
    {
        while (true)
        {
            var name = "Fox#" + RandomNumberGenerator.GetInt32(10_000, 1_000_000);
            if (players.First("Name = $name", ("$name", name)) is null) return name;
        }
    }

    /// <summary>The client's word for what is wrong with a name, empty when nothing is.</summary>
    public static string Check(string name)
    {
        if (name.Length is < 5 or > 15 || name != name.Trim() || !name.All(IsAllowed)) return "invalid_characters";
        if (Array.Exists(Reserved, word => name.Contains(word, StringComparison.OrdinalIgnoreCase))) return "reserved";
        return IsDecent(name) ? "" : "filtered_name";
    }

    public static bool IsDecent(string text) => !Array.Exists(Rude, word => text.Contains(word, StringComparison.OrdinalIgnoreCase));

    private static bool IsAllowed(char letter) =>
        char.IsLetterOrDigit(letter) || letter == ' ' ||
        char.GetUnicodeCategory(letter) is UnicodeCategory.NonSpacingMark or UnicodeCategory.SpacingCombiningMark;
}
