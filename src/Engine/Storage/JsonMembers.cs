using System.Text;

namespace Vexillora.Engine;

/// <summary>The members of a JSON object, in order. Only large objects get an index, because small ones are searched as fast without.</summary>
sealed class JsonMembers(int capacity = 0) : List<KeyValuePair<string, JsonValue>>(capacity)
{
    const int IndexThreshold = 12;

    // Names are shared between objects, because each message has the same few hundred. Without a lock, a name is at worst created twice.
    static readonly string?[] NameCache = new string?[1024];

    Dictionary<string, int>? index;

    public int Find(string name)
    {
        if (Count > IndexThreshold)
        {
            if (index is null)
            {
                index = new(Count);
                for (var i = 0; i < Count; i++) index[this[i].Key] = i;
            }
            return index.GetValueOrDefault(name, -1);
        }
        for (var i = 0; i < Count; i++)
            if (this[i].Key == name) return i;
        return -1;
    }

    public void Set(string name, JsonValue value)
    {
        var position = Find(name);
        if (position >= 0)
        {
            this[position] = new(name, value);
            return;
        }
        index?.Add(name, Count);
        Add(new(name, value));
    }

    public bool Remove(string name)
    {
        var position = Find(name);
        if (position < 0) return false;
        RemoveAt(position);
        index = null;
        return true;
    }

    public static string GetName(ReadOnlySpan<byte> utf8)
    {
        if (utf8.IsEmpty) return "";
        ref var cached = ref NameCache[(utf8.Length * 31 + utf8[0] * 7 + utf8[^1] * 113 + utf8[utf8.Length / 2]) & 1023];
        if (cached is { } name && Ascii.Equals(utf8, name)) return name;
        return cached = JsonText.Unescape(utf8);
    }
}
