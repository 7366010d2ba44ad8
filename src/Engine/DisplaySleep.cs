using System.Globalization;
using System.Runtime.InteropServices;
using static Vexillora.Engine.SessionBus;

namespace Vexillora.Engine;

/// <summary>Keeps the display on although the player touches neither mouse nor keyboard, for example while he waits for his friends.</summary>
static partial class DisplaySleep
{
    /// <summary>Whether the display must stay on at present.</summary>
    public static bool IsPrevented { get; private set; }

    /// <summary>The latest change on Linux or macOS. It runs in the background, because the desktop may take long to answer.</summary>
    static Task change = Task.CompletedTask;

    /// <summary>
    /// Sets whether the display must stay on and the computer awake. Has no effect if the system doesn't support it. Must be called on the main thread.
    /// </summary>
    public static void Prevent(bool on)
    {
        if (IsPrevented == on) return;
        IsPrevented = on;
        if (OperatingSystem.IsWindows()) SetThreadExecutionState(on ? ES_CONTINUOUS | ES_SYSTEM_REQUIRED | ES_DISPLAY_REQUIRED : ES_CONTINUOUS);
        else change = change.ContinueWith(_ => PreventInBackground(on), TaskScheduler.Default);
    }

    static void PreventInBackground(bool on)
    {
        try
        {
            if (OperatingSystem.IsMacOS()) PreventOnMac(on);
            else if (IsAvailable) PreventOnLinux(on);
        }
        catch (Exception e)
        {
            Log.Trace($"The desktop doesn't keep the display on: {e.Message}");
        }
    }

    /// <summary>Connection to the Linux desktop, which forgets the request when it closes; 0 if nothing is requested.</summary>
    static nint bus;

    /// <summary>Number that the Linux desktop has given to the request.</summary>
    static uint request;

    static void PreventOnLinux(bool on)
    {
        const string service = "org.freedesktop.ScreenSaver";
        if (on)
        {
            bus = Connect();
            var reply = Call(service, "Inhibit", ToVariant("Vexillora"), ToVariant("A match is running or about to begin"));
            request = uint.Parse(reply.Trim('(', ',', ')'), CultureInfo.InvariantCulture);
        }
        else if (bus != 0)
        {
            try
            {
                Call(service, "UnInhibit", ToVariant(request));
            }
            finally
            {
                Disconnect(bus);
                bus = 0;
            }
        }
    }

    /// <summary>Number that macOS has given to the request.</summary>
    static uint assertion;

    static void PreventOnMac(bool on)
    {
        if (!on)
        {
            IOPMAssertionRelease(assertion);
            return;
        }
        var type = CFStringCreateWithCString(0, "PreventUserIdleDisplaySleep", kCFStringEncodingUTF8);
        var name = CFStringCreateWithCString(0, "Vexillora", kCFStringEncodingUTF8);
        IOPMAssertionCreateWithName(type, kIOPMAssertionLevelOn, name, out assertion);
        CFRelease(type);
        CFRelease(name);
    }

    const uint ES_CONTINUOUS = 0x80000000, ES_SYSTEM_REQUIRED = 1, ES_DISPLAY_REQUIRED = 2;

    [LibraryImport("kernel32.dll")]
    private static partial uint SetThreadExecutionState(uint state);

    const string IOKit = "/System/Library/Frameworks/IOKit.framework/IOKit";
    const string CoreFoundation = "/System/Library/Frameworks/CoreFoundation.framework/CoreFoundation";
    const uint kCFStringEncodingUTF8 = 0x08000100, kIOPMAssertionLevelOn = 255;

    [LibraryImport(IOKit)]
    private static partial int IOPMAssertionCreateWithName(nint type, uint level, nint name, out uint assertion);

    [LibraryImport(IOKit)]
    private static partial int IOPMAssertionRelease(uint assertion);

    [LibraryImport(CoreFoundation, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint CFStringCreateWithCString(nint allocator, string text, uint encoding);

    [LibraryImport(CoreFoundation)]
    private static partial void CFRelease(nint item);
}
