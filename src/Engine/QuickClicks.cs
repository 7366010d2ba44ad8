using System.Runtime.InteropServices;

namespace Vexillora.Engine;

/// <summary>
/// Counts presses of the left mouse button at their source. The window only tells whether the button is down when it is
/// asked, so a click that begins and ends while a picture is drawn would be lost on slow machines.
/// </summary>
sealed unsafe class QuickClicks
{
    const int LeftButton = 1;

    readonly nint display;
    uint counted;

    public QuickClicks()
    {
        try
        {
            if (OperatingSystem.IsLinux()) display = ListenToX();
            else Count();
        }
        catch (Exception e) when (e is DllNotFoundException or EntryPointNotFoundException)
        {
            Log.Trace("Very short clicks can't be counted here.");
        }
    }

    /// <summary>Presses since the last look, wherever the pointer was.</summary>
    public int Count()
    {
        if (OperatingSystem.IsWindows()) return GetAsyncKeyState(LeftButton) & 1;
        if (OperatingSystem.IsMacOS())
        {
            var before = counted;
            counted = CGEventSourceCounterForEventType(0, LeftButton);
            return (int)(counted - before);
        }
        return display == 0 ? 0 : CountOnX();
    }

    [DllImport("user32")] static extern short GetAsyncKeyState(int key);
    [DllImport("/System/Library/Frameworks/ApplicationServices.framework/ApplicationServices")] static extern uint CGEventSourceCounterForEventType(int source, uint type);

    const string X = "libX11.so.6", Devices = "libXi.so.6";
    const int RawPress = 15, GenericEvent = 35, AllMasterDevices = 1;

    [StructLayout(LayoutKind.Sequential)]
    struct Mask
    {
        public int Device, Length;
        public byte* Bits;
    }

    /// <summary>The beginning of an event that an extension sends.</summary>
    [StructLayout(LayoutKind.Sequential)]
    struct Cookie
    {
        public int Type;
        public nuint Serial;
        public int Sent;
        public nint Display;
        public int Extension, Kind;
        public uint Number;
        public RawEvent* Data;
    }

    [StructLayout(LayoutKind.Sequential)]
    struct RawEvent
    {
        public int Type;
        public nuint Serial;
        public int Sent;
        public nint Display;
        public int Extension, Kind;
        public nuint Time;
        public int Device, Source, Button;
    }

    static nint ListenToX()
    {
        var connection = XOpenDisplay(null);
        if (connection == 0) return 0;
        var bits = stackalloc byte[4];
        bits[RawPress / 8] = 1 << RawPress % 8;
        var mask = new Mask { Device = AllMasterDevices, Length = 4, Bits = bits };
        int major = 2, minor = 0;
        if (XIQueryVersion(connection, ref major, ref minor) != 0) return 0;
        XISelectEvents(connection, XDefaultRootWindow(connection), &mask, 1);
        return connection;
    }

    int CountOnX()
    {
        var presses = 0;
        var place = stackalloc byte[256];
        while (XPending(display) > 0)
        {
            XNextEvent(display, place);
            var cookie = (Cookie*)place;
            if (cookie->Type != GenericEvent || XGetEventData(display, cookie) == 0) continue;
            if (cookie->Kind == RawPress && cookie->Data->Button == LeftButton) presses++;
            XFreeEventData(display, cookie);
        }
        return presses;
    }

    [DllImport(X)] static extern nint XOpenDisplay(string? name);
    [DllImport(X)] static extern nint XDefaultRootWindow(nint display);
    [DllImport(X)] static extern int XPending(nint display);
    [DllImport(X)] static extern int XNextEvent(nint display, void* place);
    [DllImport(X)] static extern int XGetEventData(nint display, Cookie* cookie);
    [DllImport(X)] static extern void XFreeEventData(nint display, Cookie* cookie);
    [DllImport(Devices)] static extern int XIQueryVersion(nint display, ref int major, ref int minor);
    [DllImport(Devices)] static extern int XISelectEvents(nint display, nint window, Mask* masks, int count);
}
