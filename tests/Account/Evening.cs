using System.Diagnostics;
using SkiaSharp;
using Vexillora.Server;

[assembly: CollectionBehavior(DisableTestParallelization = true)] // one client for the whole program

namespace Vexillora.Account.Tests;

/// <summary>
/// Somebody plays at this computer: the real client and the real server in one program, with pointer and keyboard, without a
/// window. The game's time passes as fast as the network answers.
/// </summary>
public abstract class Evening : IAsyncLifetime
{
    const double Frame = 1 / 30.0;
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);
    static readonly string Home = AppContext.BaseDirectory;

    static readonly Painter Painter = new(
        Theme.Load(Path.Combine(Home, "Assets", "Theme.xml")), new IconSet(Path.Combine(Home, "Assets", "Icons")), new Typesetter(Path.Combine(Home, "fonts")));

    readonly string folder = Directory.CreateTempSubdirectory("vexillora-account").FullName;
    readonly List<string> faults = [];

    protected GameServer Server { get; private set; } = null!;
    protected World World { get; private set; } = null!;
    Interface ui = null!;

    public async Task InitializeAsync()
    {
        Server = await GameServer.StartAsync(new GameServerOptions { DataFolder = Path.Combine(folder, "server") });
        World.Fault += Remember;
        Begin();
    }

    public async Task DisposeAsync()
    {
        End();
        World.Fault -= Remember;
        await Server.DisposeAsync();
        Directory.Delete(folder, true);
        Assert.Empty(faults);
    }

    void Remember(string where, Exception e) => faults.Add($"{where}: {e}");

    /// <summary>Starts the program; what it remembers is on the disk.</summary>
    protected void Begin(string device = "en")
    {
        Lang.DeviceLanguage = device;
        World = new World();
        ui = new Interface(World, Painter);
        GameClient.Start(World, ui, new ClientOptions
        {
            DataFolder = Path.Combine(folder, "client"),
            ConfigAddress = Server.ConfigurationAddress.ToString(),
            ServerKey = File.ReadAllText(Server.PublicKeyFile),
            Mute = true,
        });
    }

    /// <summary>Closes the program.</summary>
    protected static void End() => GameClient.Close();

    /// <summary>Everything that the client has written to the disk, as text.</summary>
    protected string Written() => string.Join('\n', Directory.GetFiles(Path.Combine(folder, "client"), "*", SearchOption.AllDirectories).Select(File.ReadAllText));

    /// <summary>Plays on until it has come so far.</summary>
    protected void Until(Func<bool> isSo, [System.Runtime.CompilerServices.CallerArgumentExpression(nameof(isSo))] string what = "")
    {
        var patience = Stopwatch.StartNew();
        do
        {
            if (patience.Elapsed > Patience) throw new TimeoutException($"waited in vain for {what}; screen {Screen}, page {AccountManagement.instance?.state}, texts: {string.Join(" | ", Texts)}");
            Thread.Yield();
            Step();
        }
        while (!isSo());
    }

    protected void Wait(double seconds)
    {
        for (; seconds > 0; seconds -= Frame) Step();
    }

    void Step()
    {
        World.Step(Frame);
        ui.Handle(new InputFrame { Pointer = ui.Pointer }); // arranges what is new
    }

    protected string Screen => World.ActiveScene.Name;
    protected string Page => Screen == "AccountManagement" ? AccountManagement.instance!.state : "";

    protected IEnumerable<string> Texts => World.All<Text>().Where(t => t.Active && t.Value != "").Select(t => t.Value);

    protected bool Reads(string key) => Texts.Any(text => text.Contains(Lang.Get(key)));

    protected T Shown<T>(string name) where T : class =>
        World.All<Element>().Where(e => e.Active && e.Name == name).Select(e => e as T ?? e.Get<T>()).FirstOrDefault(found => found is not null)
        ?? throw new KeyNotFoundException($"there is no '{name}' to be seen on {Screen} {Page}");

    protected void Click(string name) => Click(element => element.Name == name, name);

    /// <summary>Presses as soon as it can be reached: nobody presses through a curtain or a message.</summary>
    protected void Click(Func<Element, bool> isIt, string name)
    {
        Element? element = null;
        Until(() => (element = World.All<Element>().FirstOrDefault(e => e.Active && isIt(e))) is not null && IsReached(ui.Hit(element.Middle), element), $"a way to press '{name}'");
        var at = element!.Middle;
        ui.Handle(new InputFrame { Pointer = at });
        ui.Handle(new InputFrame { Pointer = at, Down = true });
        ui.Handle(new InputFrame { Pointer = at });
    }

    static bool IsReached(Node? hit, Element element)
    {
        for (; hit is not null; hit = hit.Parent)
            if (ReferenceEquals(hit, element)) return true;
        return false;
    }

    protected void Press(Key key) => ui.Handle(new InputFrame { Pointer = ui.Pointer, Keys = [new KeyPress(key)] });

    protected void Type(string text) => ui.Handle(new InputFrame { Pointer = ui.Pointer, Typed = text });

    protected void Type(string field, string text)
    {
        Click(field);
        Press(Key.End);
        while (Shown<TextField>(field).Value != "") Press(Key.Backspace);
        Type(text);
    }

    /// <summary>Answers the message box that shows a text.</summary>
    protected void Answer(string key, string button = "OK_BTN")
    {
        Until(() => World.IsOpen("AlertDialog") && Reads(key), $"the message '{key}'");
        Click(button);
    }

    /// <summary>The latest code that was sent to an address.</summary>
    protected string CodeFor(string address) => Server.Outbox.Last(mail => mail.To == address && mail.Code != "").Code;

    protected void PlayAsGuest(int sex = 1)
    {
        ChooseLanguage("xe");
        Click("guidBtn" + sex);
        Until(() => Page == "FOS_TOS");
        Click("okBtn");
        Until(() => Screen == "HomeScene");
    }

    /// <summary>Answers the very first question of the game.</summary>
    protected void ChooseLanguage(string id)
    {
        Click(row => row.Argument == id && row.Above<RowList>() is not null, id);
        Click("OkButton");
        Wait(1);
    }

    protected void OpenAccount()
    {
        Main.ChangeScene("AccountManagement");
        Until(() => Screen == "AccountManagement");
        Wait(.2);
    }

    protected void Register(string address, string password, string name)
    {
        OpenAccount();
        Type("emailInput", address);
        Press(Key.Enter);
        Answer("acc_m_upgrade_acc_alert");
        Until(() => Page == "GUID_SET_EMAIL_CODE");
        Type("codeInput", CodeFor(address));
        Press(Key.Enter);
        Until(() => Page == "EMAIL_SET_FIRST_PASS");
        SetFirstPassword(password);
        Until(() => Page == "EMAIL_SET_NAME");
        Type("nameInput", name);
        Wait(.1);
        Press(Key.Enter);
        Answer("acc_m_set_name_alert");
        Answer("acc_m_setname_success");
        Until(() => Screen == "HomeScene");
    }

    protected void SetFirstPassword(string password)
    {
        Type("password1", password);
        Press(Key.Enter);
        Type(password);
        Wait(.1);
        Press(Key.Enter);
    }

    /// <summary>Leaves a picture of the screen when a folder for them is named.</summary>
    protected void Photo(string name)
    {
        if (Environment.GetEnvironmentVariable("VEXILLORA_PICTURES") is not { Length: > 0 } folder) return;
        using var surface = SKSurface.Create(new SKImageInfo(1280, 720));
        ui.RedrawAll();
        ui.Draw(surface.Canvas);
        using var file = File.Create(Path.Combine(folder, name + ".png"));
        surface.Snapshot().Encode(SKEncodedImageFormat.Png, 90).SaveTo(file);
    }
}
