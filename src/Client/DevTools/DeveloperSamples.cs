using System.Numerics;
using Vexillora.Client.Miniatures.Soldiers;
using Vexillora.Client.Places;

namespace Vexillora.Client.DevTools;

/// <summary>Developer screen that shows the player's soldier and plays his animations.</summary>
[DeveloperScreen]
public sealed class CharTest : Component
{
    PlaceView place = null!;
    Dropdown swAttackDD = null!, bowAttackDD = null!, unarmedDD = null!, emotionsDD = null!;
    VxSoldier? soldier;

    VxSoldier character => soldier!;

    protected override void Created()
    {
        soldier = place.AddNodeAt("soldier").Add<VxSoldier>();
        DrawCharacter();
    }

    void DrawCharacter()
    {
        Main.TraceLog("CharTest.DrawCharacter");
        var me = Main.myData;
        character.color = "none";
        character.lvl = me["soldier"].Int;
        character.gender = CoopUtil.GetSexNameFromId(me["sex"].Int);
        character.isVip = CoopUtil.GetTimeDiff(me["vip_expire"].Long) > 0;
        if (me["vipskin"].Text != "") character.DrawId(me["vipskin"].Text);
        else
        {
            character.skinSet = "";
            character.Draw();
        }
    }

    /// <summary>Saves two sample users in the local settings, and writes the names of all saved users to the log.</summary>
    void StoreSamples()
    {
        Node.Get<LocalStorageManager>()?.Remove();
        Node.Add<LocalStorageManager>(); // saves and logs the users when it is created
    }

    /// <summary>Plays the sword animation that the developer has chosen.</summary>
    void swAttakcDDClick(string text) => Play(swAttackDD, 1, 1);
    /// <summary>Plays the bow animation that the developer has chosen.</summary>
    void bowAttakcDDClick(string text) => Play(bowAttackDD, 2, 1);
    /// <summary>Plays the animation without weapons that the developer has chosen.</summary>
    void unarmedDDClick(string text) => Play(unarmedDD, 0, 0);
    /// <summary>Plays the emote that the developer has chosen.</summary>
    void emotionsDClick(string text) => Play(emotionsDD, 0, 0);

    /// <summary>
    /// Plays the animation that is selected in the list. "type" is the soldier's weapon: 0 none, 1 sword, 2 bow. "state" is 0 if he changes his
    /// stance from time to time afterwards, otherwise 1.
    /// </summary>
    void Play(Dropdown animations, int type, int state)
    {
        (character.type, character.state) = (type, state);
        character.Draw();
        character.CrossFadeAnimation(animations.Options[animations.SelectedIndex]);
    }
}

/// <summary>Tells developers which 3D object they see: a long press on the object writes its name to the log.</summary>
public sealed class HintManager : Component
{
    /// <summary>
    /// Shortest duration of a long press, in seconds. A long press writes the name of the 3D object below the mouse pointer to the log.
    /// </summary>
    public float holdTime = .5f;
    /// <summary>Time at which the mouse button was pressed, not the time since then (see <see cref="World.Time"/>); 0 if the button is up.</summary>
    public float timeSinceLastTap;

    /// <summary>Whether the mouse button is pressed, but not yet long enough for a long press (see <see cref="holdTime"/>).</summary>
    public bool isTapped;

    bool wasDown;

    protected override void Frame()
    {
        var ui = GameClient.Interface;
        var time = (float)World.Time;
        if (ui.PointerIsDown != wasDown)
        {
            wasDown = isTapped = ui.PointerIsDown;
            timeSinceLastTap = isTapped ? time : 0;
        }
        if (!isTapped || time - timeSinceLastTap < holdTime) return;
        isTapped = false;
        Main.TraceLog("LongTap detected");
        if (Find(new(ui.Pointer.X / ui.Size.Width, ui.Pointer.Y / ui.Size.Height), ui.Size.Width / ui.Size.Height) is { } found) Main.TraceLog(found.Name);
    }

    /// <summary>
    /// Returns the nearest 3D object whose bounding sphere is at a position in the window (0 to 1 in both directions), or null. "aspect" is the
    /// window's width divided by its height.
    /// </summary>
    Node? Find(Vector2 position, float aspect)
    {
        if (World.All<Camera3D>().FirstOrDefault(camera => camera.Active) is not { } camera) return null;
        var (from, direction) = camera.Ray(position, aspect);
        return World.All<Model3D>().Where(model => model is { Active: true, Mesh: not null })
            .Select(model => (Model: model, Center: model.ToWorld(model.Mesh!.BoundingSphere.Middle), model.Mesh.BoundingSphere.Radius))
            .Select(item => (item.Model, item.Radius, Distance: Vector3.Dot(item.Center - from, direction), item.Center))
            .Where(item => item.Distance > 0 && float.IsFinite(item.Radius) && Vector3.Distance(item.Center, from + direction * item.Distance) < item.Radius)
            .OrderBy(item => item.Distance).Select(item => item.Model).FirstOrDefault();
    }
}

/// <summary>A user whom <see cref="LocalStorageManager"/> saves: his displayed name, and the name and password of his login.</summary>
public sealed record LocalUser(string name, string loginName, string loginPass);

/// <summary>Sample code that saves users in the local settings, under "user1", "user2" and so on. Their passwords go to protected storage.</summary>
public sealed class LocalStorageManager : Component
{
    protected override void Created()
    {
        SaveObject(new LocalUser("Rowena", "rowena", "lantern"));
        SaveObject(new LocalUser("Bertram", "bertram", "anchor"));
        foreach (var user in LoadObjects()) Main.TraceLog($"Loaded User: {user.name}, {user.loginName}");
    }

    public static void SaveObject(LocalUser user)
    {
        var key = "user" + (LoadObjects().Count + 1);
        Storage.Settings.Set(key, new JsonValue { ["name"] = user.name, ["loginName"] = user.loginName }.ToString());
        Storage.Secrets.Write(key, user.loginPass);
        Storage.Settings.Flush();
    }

    /// <summary>Returns all users from the local settings, sorted by their displayed names.</summary>
    public static List<LocalUser> LoadObjects()
    {
        var users = new List<LocalUser>();
        for (var number = 1; Storage.Settings.Has("user" + number); number++)
        {
            var key = "user" + number;
            if (!JsonValue.TryParse(Storage.Settings.Text(key), out var user)) continue;
            users.Add(new LocalUser(user["name"].Text, user["loginName"].Text, Storage.Secrets.Read(key)));
        }
        return [.. users.OrderBy(user => user.name, StringComparer.Ordinal)];
    }
}
