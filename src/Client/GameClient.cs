using Vexillora.Client.Map;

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
    static World world = World.Current;
    static Node main = new();

    public static ClientOptions Options { get; private set; } = new();
    public static Interface Interface { get; private set; } = null!;
    public static Layouts Layouts { get; private set; } = null!;

    public static void Start(World world, Interface ui, ClientOptions options)
    {
        (GameClient.world, Options, Interface) = (world, options, ui);
        if (options.DataFolder != "")
        {
            log = new LogFile(Path.Combine(options.DataFolder, "client.log"), options.Clock);
            Log.Sink = line =>
            {
                log.Write(line);
                Reporter.Keep(line);
            };
            Storage.Open(options.DataFolder);
        }
        World.Fault += ReportFault;
        if (options.ServerKey != "") EncryptionManager.pubKey = options.ServerKey;
        Text.Translate = Lang.Get;
        Core.Paintings.Scenery.Register();
        MapSketch.Register();
        CardPaintings.Register();
        PortalPainting.Register();
        Layouts = new Layouts(Path.Combine(options.Home, "Layouts"), ui.Painter, typeof(GameClient).Assembly);
        world.SceneMaker = name => Layouts.MakeScene(name) ?? [AreaPage.Make(name)];

        LocalNotificationsManager.instance.Start();

        main = new Node("Main");
        world.KeepForever(main);
        sound = SoundMixer.Open(options.Mute);
        main.Add<SoundManager>(s => s.Mixer = sound);
        Button.AnyClick += PlayClick;
        main.Add<ConnectionManager>();
        main.Add<TutorialV2>();
        main.Add<FriendManager>();
        main.Add<GameLagLogger>();
        main.Add<Main>(m =>
        {
            m.sceneTransition = Overlay("SceneTransition").Get<SceneTransition>()!;
            m.clickMarker = Overlay("ClickMarker");
            m.frameRate = Overlay("FrameRate").Need<Text>("Rate");
            m.champTimerBadge = Overlay("ChampTimerBadge");
            m.reporter = Overlay("Reporter");
        });
    }

    static void PlayClick(Button button) => SoundManager.Play(SoundManager.instance.clickSound);

    static void ReportFault(string where, Exception fault) => Log.Error(where, fault);

    /// <summary>Something that lies over all screens, hidden until it is needed.</summary>
    static Element Overlay(string layout)
    {
        var made = (Element)(Layouts.MakeScene(layout) ?? [new Element(layout)])[0];
        made.SetActive(false);
        return main.Add(made);
    }

    /// <summary>The window was minimised or came back.</summary>
    public static void Away(bool away)
    {
        if (sound is not null) sound.Hushed = away;
        Core.Main.instance.OnApplicationPause(away);
    }

    /// <summary>Runs also while the window is minimised and the game stands still.</summary>
    public static void Always() => LocalNotificationsManager.instance.ShowDue();

    /// <summary>An invitation has reached the running game; any thread may tell it.</summary>
    public static void TakeLink(string link) => world.Later(() =>
    {
        Core.Main.OnDeepLinkActivated(link);
        if (Core.Main.clientState == "CLIENT_READY" && world.ActiveScene.Name != Core.Main.MatchScene) Core.Main.ProcessDeepLink();
    });

    /// <summary>The window closes: everything is put in order before the program ends.</summary>
    public static void Close()
    {
        Storage.Flush();
        Button.AnyClick -= PlayClick;
        ConnectionManager.End();
        Core.Main.End();
        main.Destroy();
        sound?.Dispose();
        World.Fault -= ReportFault;
        log?.Dispose();
    }
}
