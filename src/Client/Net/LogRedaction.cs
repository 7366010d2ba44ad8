using System.Buffers;
using System.Text.RegularExpressions;

namespace Vexillora.Client.Net;

/// <summary>Removes passwords, secrets and one-time codes from log lines.</summary>
public static partial class LogRedaction
{
    /// <summary>Names of JSON fields that contain secrets. Texts without them are returned unchanged.</summary>
    static readonly SearchValues<string> Markers =
        SearchValues.Create(["\"secret\"", "\"password\"", "\"oldpass\"", "\"newpass\"", "\"code\""], StringComparison.Ordinal);

    /// <summary>Returns the text with each password, secret and one-time code replaced by "***".</summary>
    public static string Redact(string text)
    {
        if (!text.AsSpan().ContainsAny(Markers)) return text;
        text = Secret().Replace(text, "$1\"***\"");
        // Codes of rooms may be shown, but the codes in account commands give access to an account.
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
