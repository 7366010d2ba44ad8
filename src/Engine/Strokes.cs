namespace Vexillora.Engine;

/// <summary>One key press: the key, whether Ctrl was held, and the character that it typed (0 for none).</summary>
readonly record struct Stroke(int Key, bool Control, int Letter);

/// <summary>
/// Matches key presses with the characters that they typed, because Raylib reports both in separate queues. A letter key that typed nothing
/// while Ctrl was held counts as a shortcut, even if Ctrl is released by now.
/// </summary>
static class Strokes
{
    // Key codes of GLFW, the same on all systems.
    const int Space = 32, Grave = 96, Number0 = 320, NumberPlus = 334, LeftControl = 341, LeftCommand = 343, RightControl = 345, RightCommand = 347;

    /// <summary>Whether the key normally types a character. Includes the number pad.</summary>
    static bool Writes(int key) => key is >= Space and <= Grave or >= Number0 and <= NumberPlus;

    static bool IsControl(int key) => key is LeftControl or RightControl or LeftCommand or RightCommand;

    /// <param name="letters">Typed characters. Those that belong to none of the keys, such as repetitions of a held key, remain in it.</param>
    /// <param name="was">Whether Ctrl was held at any time since the last call.</param>
    /// <param name="isDown">Whether Ctrl is held now.</param>
    public static List<Stroke> Order(IReadOnlyList<int> keys, Queue<int> letters, bool was, bool isDown)
    {
        var strokes = new List<Stroke>();
        var writing = keys.Count(Writes);
        foreach (var key in keys)
        {
            was |= IsControl(key);
            if (!Writes(key))
            {
                strokes.Add(new(key, isDown, 0));
                continue;
            }
            var hasWritten = letters.Count >= writing--;
            var control = was && !hasWritten;
            strokes.Add(new(key, control, !control && letters.TryDequeue(out var letter) ? letter : 0));
        }
        return strokes;
    }
}
