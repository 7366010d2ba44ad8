using System.Reflection;

namespace Vexillora.Client.DevTools;

/// <summary>
/// The developer panel. It starts matches in any state, requests test rewards, switches between servers, and opens screens that have no other
/// button.
/// </summary>
public sealed partial class StartScene : Component
{
    static readonly Type[] screens = [.. AttributeRegistry.TypesWith<DeveloperScreenAttribute>()];

    Element Groups = null!, Areas = null!;
    Text emulatorField = null!, testFlightField = null!;
    Dropdown typeCombo = null!, stateCombo = null!, indexCombo = null!, mapCombo = null!, mapDesignCombo = null!;
    /// <summary>Switches for a host who leads a test match between two large teams, and for downloaded maps. The second has no effect.</summary>
    Switch v2MassHost = null!, externalMap = null!;
    TextField v2MassCode = null!, copy_Input = null!, copy_Input_ios = null!;
    TextField season_event_design_Input = null!, extra_event_design_Input = null!, extra_event_design_lang_Input = null!;

    static JsonValue Configuration => ConnectionManager.connectionConfigJson;

    protected override void Created()
    {
        emulatorField.Value = "Emulator: " + Main.IsRunningBlueStacks();
        testFlightField.Value = "TestFlight: " + Main.IsTestFlightBuild();
        season_event_design_Input.Value = Configuration["season_event_design"].Text;
        extra_event_design_Input.Value = Configuration["extra_event_design"].Text;
        extra_event_design_lang_Input.Value = Configuration["extra_event_design_lang"].Text;
        foreach (var combo in new[] { typeCombo, stateCombo, indexCombo, mapCombo, mapDesignCombo }) combo.SelectedIndex = Math.Max(0, combo.SelectedIndex);
        Groups.Fill<(string Name, string[] Ids)>("group", groups, (group, content) =>
        {
            group.SetText("Name", content.Name);
            group.Need<Element>("Buttons").Fill<string>("opener", content.Ids, (button, id) => SetUpButton(button, id, () => OnClick(id)));
        });
        Areas.Fill<IGrouping<string, Type>>("group", [.. screens.GroupBy(screen => screen.Namespace!.Split('.')[^1])], (group, area) =>
        {
            group.SetText("Name", "Screens: " + area.Key);
            group.Need<Element>("Buttons").Fill<Type>("opener", [.. area], (button, screen) => SetUpButton(button, screen.Name, () => Open(screen)));
        });
    }

    static void SetUpButton(Element button, string name, Action action)
    {
        button.Name = name;
        button.SetText("Text", name);
        button.GetOrAdd<Button>().OnClick(action);
    }

    /// <summary>Opens a screen. If it has a static method "Sample", this method prepares sample data first.</summary>
    static void Open(Type screen)
    {
        const BindingFlags anyStatic = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;
        screen.GetMethod("Sample", anyStatic, [])?.Invoke(null, null);
        var attribute = (DeveloperScreenAttribute)Attribute.GetCustomAttribute(screen, typeof(DeveloperScreenAttribute))!;
        var scene = attribute.Scene == "" ? screen.Name : attribute.Scene;
        if (attribute.IsWindow)
        {
            Main.DrawEventWindow(scene);
            return;
        }
        BackButton.ScreenName = scene;
        Main.ChangeScene(scene);
    }

    // These change the configuration until it is downloaded again.

    /// <summary>Changes the decorations for the current season, such as "xmas" or "easter".</summary>
    void OnSEDChanged(string text) => Configuration["season_event_design"] = text;

    /// <summary>Changes the decorations for a special event, such as "football".</summary>
    void OnEEDChanged(string text) => Configuration["extra_event_design"] = text;

    /// <summary>Limits the decorations for a special event to players with one language, such as "de"; empty for all players.</summary>
    void OnEEDLChanged(string text) => Configuration["extra_event_design_lang"] = text;

    void OnMapDesignIndexChanged() => GameEngineV2Main.SetMapDesing(mapDesignCombo.SelectedIndex + 1);
    /// <summary>Handles the switch for downloaded maps, which has no effect.</summary>
    void OnExternalMapChanged() => GameEngineV2Main.externalMapDesign = externalMap.Toggle.IsOn;

    void BackToHomeScene() => Main.ChangeScene("HomeScene");
    /// <summary>Logs the player out at once, despite the method's name.</summary>
    void DelayedLogout() => Main.Logout();
}

/// <summary>Adds a "back" button to a screen without one, after it was opened from the developer panel.</summary>
[PersistentComponent]
sealed class BackButton : Component
{
    /// <summary>Name of the screen that the developer panel is opening; empty as soon as the screen has loaded.</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static string ScreenName = "";

    void ON_SCENE_LOADED(Scene scene)
    {
        if (scene.Name == ScreenName && scene.Root.Find("backBtn") is null) scene.Root.Add(GameClient.Layouts.Make(nameof(BackButton)));
        ScreenName = "";
    }
}
