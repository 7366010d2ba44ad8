namespace Vexillora.Engine;

/// <summary>The system clipboard. Without a window, as in tests, the text stays in the program.</summary>
public static class Clipboard
{
    static string internalText = "";
    static Func<string> read = () => internalText;
    static Action<string> write = text => internalText = text;

    public static string Text { get => read(); set => write(value); }

    public static void SetHandlers(Func<string> reader, Action<string> writer) => (read, write) = (reader, writer);
}
