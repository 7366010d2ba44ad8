namespace Vexillora.Engine;

/// <summary>One key as it was pressed, and the letter that it wrote; 0 for none.</summary>
readonly record struct Stroke(int Key, bool Control, int Letter);

/// <summary>
/// Puts what was pressed since the last look in its order. The system tells keys and letters in two rows, and after a slow picture
/// Ctrl may be up again. But a key of a letter that has written none while Ctrl was held, went with it; one that has written, such
/// as "@" with AltGr, didn't.
/// </summary>
static class Strokes
{
    // Keys have the same numbers on all systems.
    const int Space = 32, Grave = 96, Number0 = 320, NumberPlus = 334, LeftControl = 341, LeftCommand = 343, RightControl = 345, RightCommand = 347;

    /// <summary>Letters, digits and signs, also those of the number pad.</summary>
    static bool Writes(int key) => key is >= Space and <= Grave or >= Number0 and <= NumberPlus;

    static bool IsControl(int key) => key is LeftControl or RightControl or LeftCommand or RightCommand;

    /// <param name="letters">What was written; those of repeated keys are left in it.</param>
    /// <param name="was">Ctrl was down at the last look, or has been since.</param>
    /// <param name="isDown">It is down now.</param>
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
