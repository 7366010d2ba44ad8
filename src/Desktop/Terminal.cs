using System.Runtime.InteropServices;

namespace Vexillora.Desktop;

/// <summary>
/// Shows messages to the player in the console, or in a message box if there is none. On Windows a game that was started by a click has none.
/// </summary>
static class Terminal
{
    const int StandardInput = 0, STD_OUTPUT_HANDLE = -11, ATTACH_PARENT_PROCESS = -1, MB_ICONERROR = 0x10, MB_ICONINFORMATION = 0x40;

    /// <summary>Whether there is a console to write to.</summary>
    public static bool HasConsole { get; private set; } = true;

    /// <summary>Whether the program can read keys from the console. The system would stop a background process that tries.</summary>
    public static bool HasKeys => !Console.IsInputRedirected && (OperatingSystem.IsWindows() || tcgetpgrp(StandardInput) == getpgrp());

    /// <summary>Connects the program to a console, because a game has none at first on Windows.</summary>
    /// <param name="opensNew">True to open a new console window; false to use the console in which the program was started.</param>
    public static void Open(bool opensNew)
    {
        if (!OperatingSystem.IsWindows() || GetFileType(GetStdHandle(STD_OUTPUT_HANDLE)) != 0) return;
        HasConsole = opensNew ? AllocConsole() : AttachConsole(ATTACH_PARENT_PROCESS);
    }

    public static void ShowMessage(string text)
    {
        if (HasConsole) Console.WriteLine(text);
        else MessageBoxW(0, text, "Vexillora", MB_ICONINFORMATION);
    }

    public static void ShowError(string text)
    {
        if (HasConsole) Console.Error.WriteLine(text);
        else MessageBoxW(0, text, "Vexillora", MB_ICONERROR);
    }

    [DllImport("kernel32")] static extern nint GetStdHandle(int which);
    [DllImport("kernel32")] static extern int GetFileType(nint handle);
    [DllImport("kernel32")] static extern bool AttachConsole(int process);
    [DllImport("kernel32")] static extern bool AllocConsole();
    [DllImport("libc")] static extern int tcgetpgrp(int terminal);
    [DllImport("libc")] static extern int getpgrp();
    [DllImport("user32", CharSet = CharSet.Unicode)] static extern int MessageBoxW(nint owner, string text, string title, int look);
}
