namespace Vexillora.Engine;

/// <summary>The system clipboard. Without a window, as in tests, the text stays in the program.</summary>
public static class Clipboard
{
    static string own = "";
    static Func<string> read = () => own;
    static Action<string> write = text => own = text;

    public static string Text { get => read(); set => write(value); }

    public static void Use(Func<string> reader, Action<string> writer) => (read, write) = (reader, writer);
}
