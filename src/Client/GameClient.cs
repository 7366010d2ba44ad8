namespace Vexillora.Client;

/// <summary>What the program that starts the client has to say.</summary>
public sealed record ClientOptions
{
    /// <summary>Where settings, secrets, downloads and logs live; in memory only when empty.</summary>
    public string DataFolder { get; init; } = "";

    /// <summary>The remote configuration, which names the game server.</summary>
    public string ConfigAddress { get; init; } = "";

    /// <summary>The server's public key; the one of the official server when empty.</summary>
    public string ServerKey { get; init; } = "";

    /// <summary>A link that the game was started with.</summary>
    public string Link { get; init; } = "";

    public bool Mute { get; init; }

    /// <summary>Graphics quality for this run: 0, 2 or 3; the stored one when absent.</summary>
    public int? Quality { get; init; }

    /// <summary>Where layouts and assets lie.</summary>
    public string Home { get; init; } = AppContext.BaseDirectory;

    public TimeProvider Clock { get; init; } = TimeProvider.System;
}

/// <summary>Puts the game into a world and an interface, and tells it what happens to its window.</summary>
public static class GameClient
{
    static LogFile? log;
    static SoundMixer? sound;

    public static ClientOptions Options { get; private set; } = new();
    public static Interface Interface { get; private set; } = null!;
    public static Layouts Layouts { get; private set; } = null!;

    public static void Start(World world, Interface ui, ClientOptions options)
    {
        (Options, Interface) = (options, ui);
        if (options.DataFolder != "")
        {
            Storage.Open(options.DataFolder);
            log = new LogFile(Path.Combine(Storage.Folder, "client.log"), options.Clock);
            Log.Sink = log.Write;
        }
        World.Fault += ReportFault;
        Text.Translate = Lang.Get;
        Core.Art.Scenery.Register();
        Layouts = new Layouts(Path.Combine(options.Home, "Layouts"), ui.Painter, typeof(GameClient).Assembly);
        world.SceneMaker = Layouts.MakeScene;

        var main = new Node("Main");
        sound = SoundMixer.Open(options.Mute);
        main.Add<SoundManager>(s => s.Mixer = sound);
        main.Add<ConnectionManager>();
        main.Add<Main>(m => m.sceneTransition = world.Lasting.Root.Add(Layouts.Make("SceneTransition")).Get<SceneTransition>()!);
        world.KeepForever(main);
    }

    static void ReportFault(string where, Exception fault) => Log.Error(where, fault);

    /// <summary>The window was minimised or came back.</summary>
    public static void Away(bool away)
    {
        if (sound is not null) sound.Hushed = away;
    }

    /// <summary>The window closes: everything is put in order before the program ends.</summary>
    public static void Close()
    {
        Storage.Settings.Flush();
        sound?.Dispose();
        World.Fault -= ReportFault;
        log?.Dispose();
    }
}
