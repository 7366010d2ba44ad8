using System.Buffers;
using System.Text.RegularExpressions;

namespace Vexillora.Client.Net;

/// <summary>Keeps passwords, secrets and one-time codes out of every trace line and everything shown of the traffic.</summary>
public static partial class Secrecy
{
    static readonly SearchValues<string> Signs =
        SearchValues.Create(["\"secret\"", "\"password\"", "\"oldpass\"", "\"newpass\"", "\"code\""], StringComparison.Ordinal);

    /// <summary>The text with "***" in place of what nobody may read.</summary>
    public static string Hide(string text)
    {
        if (!text.AsSpan().ContainsAny(Signs)) return text;
        text = Secret().Replace(text, "$1\"***\"");
        // Codes of rooms may be read; those of account commands open an account.
        return AccountCommand().IsMatch(text) ? Code().Replace(text, "$1\"***\"") : text;
    }

    [GeneratedRegex("""("(?:secret|password|oldpass|newpass)"\s*:\s*)("(?:[^"\\]|\\.)*"?|[^\s,}\]]+)""")]
    private static partial Regex Secret();

    [GeneratedRegex("""("code"\s*:\s*)("(?:[^"\\]|\\.)*"?|[^\s,}\]]+)""")]
    private static partial Regex Code();

    [GeneratedRegex("""
        "command"\s*:\s*"acc_
        """)]
    private static partial Regex AccountCommand();
}
