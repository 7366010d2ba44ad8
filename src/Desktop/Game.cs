using Vexillora.Engine;
using Vexillora.Server;

namespace Vexillora.Desktop;

/// <summary>The whole game: the window, the client in it, and the local server when no other one is named.</summary>
public sealed class Game : IDisposable
{
    readonly GameServer? server;
    readonly LogFile log;

    public Game(Options options)
    {
        Directory.CreateDirectory(options.Data);
        log = new LogFile(Path.Combine(options.Data, "vexillora.log"), TimeProvider.System);
        Log.Sink = log.Write;
        World.Fault += (where, e) => Log.Error(where, e);
        if (options.Config is null)
            server = GameServer.StartAsync(new GameServerOptions { DataFolder = Path.Combine(options.Data, "server"), Log = Log.Trace }).GetAwaiter().GetResult();

        var home = AppContext.BaseDirectory;
        var assets = Path.Combine(home, "Assets");
        Painter = new Painter(Theme.Load(Path.Combine(assets, "Theme.xml")), new IconSet(Path.Combine(assets, "Icons")), new Typesetter(Path.Combine(home, "fonts")));
        var layouts = new Layouts(Path.Combine(home, "Layouts"), Painter, System.Reflection.Assembly.Load("Vexillora.Client"));
        World = new World { SceneMaker = layouts.MakeScene };
        Window = new GameWindow("Vexillora", options.Size.Width, options.Size.Height, w => Interface = new Interface(w, Painter), World);
    }

    public World World { get; }
    public Painter Painter { get; }
    public Interface Interface { get; private set; } = null!;
    public GameWindow Window { get; }

    /// <summary>An invitation that reached the running game. Comes from any thread.</summary>
    public void TakeLink(string link) { }

    public void Run() => Window.Run();

    public void Dispose()
    {
        Window.Dispose();
        server?.DisposeAsync().AsTask().GetAwaiter().GetResult();
        log.Dispose();
    }
}
