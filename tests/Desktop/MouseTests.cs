using System.Runtime.InteropServices;
using SkiaSharp;
using Vexillora.Engine;

namespace Vexillora.Desktop.Tests;

public class MouseTests
{
    /// <summary>Backdrop that takes long to draw. "meanwhile" simulates what the player does during that time.</summary>
    sealed class SlowBackdrop(Action meanwhile) : IBackdrop
    {
        public bool DetectChanges() => true;
        public void Draw(int width, int height) => meanwhile();
    }

    sealed class StillBackdrop : IBackdrop
    {
        public int Drawn { get; private set; }
        public bool DetectChanges() => false;
        public void Draw(int width, int height) => Drawn++;
    }

    sealed class ClickRecorder : Element, IPointerHandler
    {
        public readonly List<string> Events = [];

        public void PointerDown(SKPoint at) => Events.Add($"down {at.X:0}");
        public void PointerUp(SKPoint at, bool inside) => Events.Add($"up {at.X:0}");
    }

    [Fact]
    public void Clicks_during_a_slow_frame_arrive_in_order_with_their_positions()
    {
        if (!OperatingSystem.IsLinux()) return; // the simulated mouse needs X11
        var world = new World();
        using var window = Open("Vexillora clicks", world);
        var paper = world.PersistentScene.Root.Add(new ClickRecorder { Width = Length.Rest, Height = Length.Rest });
        using var mouse = new Mouse("Vexillora clicks");
        window.RunOnce();

        // When the first slow frame ends the button is up, after the second it is down, and after the third it is up again.
        foreach (var clicks in (string[])["+100 -100 +900 -900 +100 -100 +100 -100", "+300 -300 +500", "-500 +700 -700"])
        {
            window.Backdrop = new SlowBackdrop(() => mouse.Click(clicks));
            window.RunOnce();
            window.Backdrop = null;
            window.RunOnce();
        }
        Assert.Equal("100 100 900 900 100 100 100 100 300 300 500 500 700 700", string.Join(' ', paper.Events.Select(mark => mark.Split(' ')[1])));
        Assert.All(paper.Events.Index(), mark => Assert.StartsWith(mark.Index % 2 == 0 ? "down" : "up", mark.Item));
    }

    [Fact]
    public void The_window_is_redrawn_after_another_one_has_covered_it()
    {
        if (!OperatingSystem.IsLinux()) return;
        using var window = Open("Vexillora covered", new World());
        using var mouse = new Mouse("Vexillora covered");
        var picture = new StillBackdrop();
        window.Backdrop = picture;
        for (var i = 0; i < 5; i++) window.RunOnce();
        var before = picture.Drawn;
        mouse.Uncover();
        for (var i = 0; i < 5; i++) window.RunOnce();
        Assert.True(picture.Drawn > before);
    }

    static GameWindow Open(string title, World world)
    {
        var home = AppContext.BaseDirectory;
        var painter = new Painter(Theme.Load(Path.Combine(home, "Assets", "Theme.xml")), new IconSet(Path.Combine(home, "Assets", "Icons")), new Typesetter(Path.Combine(home, "fonts")));
        return new GameWindow(title, 1280, 720, w => new UserInterface(w, painter), world);
    }

    /// <summary>Sends clicks of the left mouse button to a window, as events of X11.</summary>
    sealed unsafe class Mouse : IDisposable
    {
        const string X = "libX11.so.6";

        readonly nint display, root, window;

        [StructLayout(LayoutKind.Sequential, Size = 192)]
        struct ButtonEvent
        {
            public int Type;
            public nuint Serial;
            public int Sent;
            public nint Display, Window, Root, Child;
            public nuint Time;
            public int X, Y, RootX, RootY;
            public uint State, Button;
            public int SameScreen;
        }

        public Mouse(string title)
        {
            display = XOpenDisplay(null);
            root = XDefaultRootWindow(display);
            window = Find(root, title);
            Assert.NotEqual(0, window);
        }

        nint Find(nint at, string title)
        {
            if (XFetchName(display, at, out var name) != 0 && Marshal.PtrToStringUTF8(name) == title) return at;
            XQueryTree(display, at, out _, out _, out var children, out var count);
            for (var i = 0; i < count; i++)
                if (Find(children[i], title) is var found and not 0) return found;
            return 0;
        }

        /// <summary>Presses and releases the button. "+100 -100" presses it at x = 100 and releases it there.</summary>
        public void Click(string clicks)
        {
            foreach (var click in clicks.Split(' '))
            {
                var isPress = click[0] == '+';
                var e = new ButtonEvent { Type = isPress ? 4 : 5, Window = window, Root = root, X = int.Parse(click[1..]), Y = 300, Button = 1, SameScreen = 1 };
                XSendEvent(display, window, 1, isPress ? 4 : 8, &e);
            }
            XSync(display, 0);
        }

        /// <summary>Clears the window and asks for a redraw, as if another window had covered it.</summary>
        public void Uncover()
        {
            XClearArea(display, window, 0, 0, 0, 0, 1);
            XSync(display, 0);
        }

        public void Dispose() => XCloseDisplay(display);

        [DllImport(X)] static extern nint XOpenDisplay(string? name);
        [DllImport(X)] static extern nint XDefaultRootWindow(nint display);
        [DllImport(X)] static extern int XFetchName(nint display, nint window, out nint name);
        [DllImport(X)] static extern int XQueryTree(nint display, nint window, out nint root, out nint parent, out nint* children, out int count);
        [DllImport(X)] static extern int XSendEvent(nint display, nint window, int spread, nint mask, ButtonEvent* e);
        [DllImport(X)] static extern int XClearArea(nint display, nint window, int x, int y, uint width, uint height, int exposures);
        [DllImport(X)] static extern int XSync(nint display, int discard);
        [DllImport(X)] static extern int XCloseDisplay(nint display);
    }
}
