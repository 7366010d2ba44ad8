namespace Vexillora.Engine;

/// <summary>One key press: the key, whether Ctrl (or Command on a Mac) was held, and the character that it typed (0 for none).</summary>
readonly record struct KeyStroke(int Key, bool Control, int Letter);

/// <summary>
/// Finds out which key press has typed which character, because Raylib reports both in separate queues. A letter key that typed nothing while Ctrl
/// was held counts as a shortcut, even if Ctrl is released by now.
/// </summary>
static class KeyStrokeMatcher
{
    // Key codes of GLFW, the same on all systems.
    const int Space = 32, Grave = 96, Number0 = 320, NumberPlus = 334, LeftControl = 341, LeftCommand = 343, RightControl = 345, RightCommand = 347;

    /// <summary>Whether the key normally types a character. Includes the number pad.</summary>
    static bool IsTypingKey(int key) => key is >= Space and <= Grave or >= Number0 and <= NumberPlus;

    static bool IsControlKey(int key) => key is LeftControl or RightControl or LeftCommand or RightCommand;

    /// <summary>Assigns the typed characters to the pressed keys, and returns a key press for each key.</summary>
    /// <param name="keys">GLFW codes of the pressed keys.</param>
    /// <param name="letters">
    /// Characters typed since the last call. Those that belong to the pressed keys are removed; others, such as repetitions of a held key, remain.
    /// </param>
    /// <param name="wasControlDown">Whether Ctrl was held at any time since the last call. It may already be released after a shortcut.</param>
    /// <param name="isControlDown">Whether Ctrl is held now.</param>
    public static List<KeyStroke> Match(IReadOnlyList<int> keys, Queue<int> letters, bool wasControlDown, bool isControlDown)
    {
        var strokes = new List<KeyStroke>();
        var typingKeysLeft = keys.Count(IsTypingKey);
        foreach (var key in keys)
        {
            wasControlDown |= IsControlKey(key);
            if (!IsTypingKey(key))
            {
                strokes.Add(new(key, isControlDown, 0));
                continue;
            }
            var hasTyped = letters.Count >= typingKeysLeft;
            typingKeysLeft--;
            var control = wasControlDown && !hasTyped;
            var letter = 0;
            if (!control) letters.TryDequeue(out letter);
            strokes.Add(new(key, control, letter));
        }
        return strokes;
    }
}
