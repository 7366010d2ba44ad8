using System.Globalization;
using System.Text;

namespace Vexillora.Engine;

/// <summary>Writes JSON text, compact or indented. Letters outside ASCII aren't escaped.</summary>
static class JsonText
{
    public static string Write(JsonValue value, bool indented)
    {
        var text = new StringBuilder();
        Write(text, value, indented ? 0 : -1);
        return text.ToString();
    }

    static void Write(StringBuilder text, JsonValue value, int depth)
    {
        switch (value.Kind)
        {
            case JsonKind.Object:
                text.Append('{');
                var first = true;
                foreach (var (name, member) in value.Members)
                {
                    Separate(text, ref first, depth);
                    Quote(text, name);
                    text.Append(depth < 0 ? ":" : ": ");
                    Write(text, member, depth < 0 ? depth : depth + 1);
                }
                Close(text, '}', first, depth);
                break;
            case JsonKind.Array:
                text.Append('[');
                var isFirst = true;
                foreach (var item in value)
                {
                    Separate(text, ref isFirst, depth);
                    Write(text, item, depth < 0 ? depth : depth + 1);
                }
                Close(text, ']', isFirst, depth);
                break;
            case JsonKind.Text: Quote(text, value.Text); break;
            case JsonKind.Number or JsonKind.Boolean: text.Append(value.Text); break;
            default: text.Append("null"); break;
        }
    }

    static void Separate(StringBuilder text, ref bool first, int depth)
    {
        if (!first) text.Append(',');
        first = false;
        if (depth >= 0) text.Append('\n').Append(' ', (depth + 1) * 2);
    }

    static void Close(StringBuilder text, char end, bool empty, int depth)
    {
        if (depth >= 0 && !empty) text.Append('\n').Append(' ', depth * 2);
        text.Append(end);
    }

    static void Quote(StringBuilder text, string value)
    {
        text.Append('"');
        foreach (var c in value)
        {
            switch (c)
            {
                case '"': text.Append("\\\""); break;
                case '\\': text.Append("\\\\"); break;
                case '\n': text.Append("\\n"); break;
                case '\r': text.Append("\\r"); break;
                case '\t': text.Append("\\t"); break;
                case '\b': text.Append("\\b"); break;
                case '\f': text.Append("\\f"); break;
                case < ' ': text.Append("\\u").Append(((int)c).ToString("X4", CultureInfo.InvariantCulture)); break;
                default: text.Append(c); break;
            }
        }
        text.Append('"');
    }

    /// <summary>
    /// Decodes the content of a valid JSON string. Half a surrogate pair, which remains when a text is cut within an emoji, is kept and causes no
    /// error.
    /// </summary>
    public static string Unescape(ReadOnlySpan<byte> utf8)
    {
        var raw = Encoding.UTF8.GetString(utf8);
        if (!raw.Contains('\\')) return raw;
        var text = new StringBuilder(raw.Length);
        for (var i = 0; i < raw.Length; i++)
        {
            if (raw[i] != '\\')
            {
                text.Append(raw[i]);
                continue;
            }
            i++;
            if (raw[i] == 'u')
            {
                text.Append((char)ushort.Parse(raw.AsSpan(i + 1, 4), NumberStyles.HexNumber, CultureInfo.InvariantCulture));
                i += 4;
            }
            else text.Append(raw[i] switch { 'n' => '\n', 'r' => '\r', 't' => '\t', 'b' => '\b', 'f' => '\f', var c => c });
        }
        return text.ToString();
    }
}
