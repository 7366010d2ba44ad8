using System.Runtime.InteropServices;

namespace Vexillora.Desktop;

/// <summary>
/// What the program says before there is a window, and after. On Windows it has no console of its own: it speaks in the one
/// it was called from, or in a small window.
/// </summary>
static class Terminal
{
    const int Input = 0, Output = -11, TheCallers = -1, ErrorSign = 0x10, InfoSign = 0x40;

    /// <summary>Whether somebody reads what is written.</summary>
    public static bool IsThere { get; private set; } = true;

    /// <summary>Whether somebody can press a key for this program. One in a terminal's background is stopped by the system when it asks for keys.</summary>
    public static bool HasKeys => !Console.IsInputRedirected && (OperatingSystem.IsWindows() || tcgetpgrp(Input) == getpgrp());

    /// <summary>Finds the console. A server without one gets its own, where it can be read and ended.</summary>
    public static void Open(bool own)
    {
        if (!OperatingSystem.IsWindows() || GetFileType(GetStdHandle(Output)) != 0) return;
        IsThere = own ? AllocConsole() : AttachConsole(TheCallers);
    }

    public static void Say(string text)
    {
        if (IsThere) Console.WriteLine(text);
        else MessageBoxW(0, text, "Vexillora", InfoSign);
    }

    public static void Complain(string text)
    {
        if (IsThere) Console.Error.WriteLine(text);
        else MessageBoxW(0, text, "Vexillora", ErrorSign);
    }

    [DllImport("kernel32")] static extern nint GetStdHandle(int which);
    [DllImport("kernel32")] static extern int GetFileType(nint handle);
    [DllImport("kernel32")] static extern bool AttachConsole(int process);
    [DllImport("kernel32")] static extern bool AllocConsole();
    [DllImport("libc")] static extern int tcgetpgrp(int terminal);
    [DllImport("libc")] static extern int getpgrp();
    [DllImport("user32", CharSet = CharSet.Unicode)] static extern int MessageBoxW(nint owner, string text, string title, int look);
}
