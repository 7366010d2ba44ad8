using Vexillora.Server;

[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Vexillora.Together.Tests;

/// <summary>The real client at the real server, both in this program. Only the network takes real time.</summary>
public sealed class House : IDisposable
{
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);

    readonly string folder = Directory.CreateTempSubdirectory("vexillora-together-").FullName;

    /// <summary>The client may find a settings file from an earlier run.</summary>
    public House(string settings = "")
    {
        Server = Open();
        if (settings != "")
        {
            Directory.CreateDirectory(ClientFolder);
            File.WriteAllText(Path.Combine(ClientFolder, "settings.json"), settings);
        }
        var home = AppContext.BaseDirectory;
        var painter = new Painter(Theme.Load(Path.Combine(home, "Assets", "Theme.xml")), new IconSet(Path.Combine(home, "Assets", "Icons")), new Typesetter(Path.Combine(home, "fonts")));
        Lang.DeviceLanguage = "en";
        ConnectionManager.connectionConfigJson = JsonValue.Missing;
        GameClient.Start(World, new Interface(World, painter), new ClientOptions
        {
            Mute = true,
            DataFolder = ClientFolder,
            ConfigAddress = Server.ConfigurationAddress.ToString(),
            ServerKey = File.ReadAllText(Server.PublicKeyFile),
        });
    }

    public World World { get; } = new();
    public GameServer Server { get; private set; }
    public string ClientFolder => Path.Combine(folder, "client");
    public string Screen => World.ActiveScene.Name;
    public IEnumerable<string> Texts => World.All<Text>().Where(t => t.Active && t.Value != "").Select(t => t.Value);

    /// <summary>The code in the last mail to an address.</summary>
    public string Code(string email) => Server.Outbox.Last(mail => mail.To == email).Code;

    GameServer Open() => GameServer.StartAsync(new GameServerOptions { DataFolder = Path.Combine(folder, "server") }).GetAwaiter().GetResult();

    public void CloseServer() => Server.DisposeAsync().AsTask().GetAwaiter().GetResult();
    public void OpenServer() => Server = Open();

    /// <summary>Lets frames pass until something is so.</summary>
    public void Until(Func<bool> isSo, string what)
    {
        for (var end = DateTime.UtcNow + Patience; !isSo();)
        {
            Assert.True(DateTime.UtcNow < end, $"waited in vain: {what}; now on {Screen}: {string.Join(" | ", Texts)}");
            Log.Tracing = true; // also what is only traced for testers must hold no secret
            World.Step(1 / 30.0);
            Thread.Yield();
        }
    }

    public void Until(string screen) => Until(() => Screen == screen, screen);

    public void Dispose()
    {
        ConnV2.Close();
        ConnV2.ResetWebsocket();
        GameClient.Close();
        CloseServer();
        Directory.Delete(folder, recursive: true);
    }
}
