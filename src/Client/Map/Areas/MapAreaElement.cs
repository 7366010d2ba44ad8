using System.Numerics;
using Vexillora.Client.Map.Areas;

namespace Vexillora.Client.Map;

/// <summary>One area of the conquest map. It draws the area's state and handles clicks on it.</summary>
public sealed partial class MapAreaElement : Component
{
    /// <summary>
    /// Height to which a town rises while its area can be chosen, and largest height in the unused <see cref="AnimateNotMyPlayerLiftTown"/>.
    /// </summary>
    const float townSelectUpPos = .05f, townMaxUpPos = .2f;

    AreaParts parts = null!;
    Vector3 drawnColor;

    public MapAreaData data = new();

    /// <summary>Name of the colour in which the land is drawn now, such as "red".</summary>
    public string color = "none";

    /// <summary>Whether the local player can choose the area now, or use a booster card on it.</summary>
    public bool clickable;
    /// <summary>Whether the player whose turn it is can choose the area.</summary>
    public bool available;

    /// <summary>Whether the area's castle has appeared, or is about to.</summary>
    public bool is_base;

    /// <summary>The area's value in points as it is drawn now; -1 before the first drawing.</summary>
    public int value = -1;
    /// <summary>The area's value in points before it last changed.</summary>
    public int lastValue;

    /// <summary>Whether the area has a new owner, and the map hasn't shown the conquest yet.</summary>
    public bool myColorChanged;
    /// <summary>Whether the last redraw gave the area a new value in points. False for a new castle.</summary>
    public bool myValueChanged;

    /// <summary>Parent node of what stands on the land now: preview of a building, town, castle or ruin.</summary>
    public Node3D actTown = null!;

    static GameState Game => GameEngineV2Main.gameData!;
    static GamePlayer? ActingPlayer => GameEngineV2Main.actActionPlayer;

    /// <summary>The player who has chosen this area in the current turn; null if nobody has.</summary>
    GamePlayer? SelectingPlayer => Game.Seats.LastOrDefault(player => player.selection > 0 && player.selection == data.id);

    internal AreaParts Parts
    {
        get => parts;
        set
        {
            parts = value;
            data.id = value.Id;
            actTown = value.Town0;
        }
    }

    protected override void Created()
    {
        Paint(MapArea.ColourOf(data.color));
        ConnectGroundToMarks();
    }

    void Paint(Vector3 colour)
    {
        drawnColor = colour;
        parts.Tint(colour);
    }

    /// <summary>Changes the land and its buildings to the owner's colour.</summary>
    public void DrawMyColor()
    {
        color = data.color;
        var from = drawnColor;
        var target = MapArea.ColourOf(color);
        var id = $"DrawMyColor_{data.id}";
        var isAfterBases = GameEngineV2Main.gameData is { state: not ("START" or "BASES") };
        myColorChanged = Vector3.DistanceSquared(from, target) >= 1e-10f && !Main.reconnectToGame && isAfterBases;
        World.Tweens.Stop(id);
        if (Main.reconnectToGame) Paint(target); // the player has just reconnected: show the final colour without animation
        else World.Tweens.Number(Node, 0, 1, .6, t => Paint(Vector3.Lerp(from, target, t))).With(Ease.InOutSine).Id(id);
    }

    /// <summary>Draws everything on the area except its colour, for the current state of the match.</summary>
    public void DrawMyTown()
    {
        myValueChanged = false;
        if (data.is_ruin)
        {
            ShowPlace(parts.RuinPlace);
            parts.MapCastle.DrawRuin(parts.RuinPlace);
            parts.Selected.SetActive(false);
            dragon?.Destroy();
            dragon = null;
        }
        if (data.value != value) ChangeValue();
        DrawMyValue(clickable);
        if (data.is_base) DrawCastle();
        DrawMarks();
        DrawHints();
        DrawMapEvent();
        DrawNamePlate();
        RemoveSelectEffect();
        if (Game.gamerule == "coop" && data.owner is 0 or 3) parts.ClickArea.SetActive(true);
    }

    /// <summary>Replaces the building because the area's value has changed.</summary>
    void ChangeValue()
    {
        (lastValue, value) = (value, data.value);
        if (value != 0) ShowChangeValueVFX();
        if (value == 1000) return; // castles and ruins are drawn separately
        myValueChanged = true;
        ShowPlace(value switch { 200 => parts.Town200, 300 => parts.Town300, 400 => parts.Town400, _ => parts.Town0 });
        LiftUpBuilding();
    }

    /// <summary>Shows one of the nodes for what can stand on the land, such as a town or a ruin, and hides the others.</summary>
    void ShowPlace(Node3D place)
    {
        foreach (var other in parts.Places) other.SetActive(other == place);
        actTown = place;
    }

    /// <summary>Animates the current building, or its preview, so that it rises out of the ground.</summary>
    public void LiftUpBuilding()
    {
        if (actTown.Find(value == 0 ? "Blueprint" : "Building") is not Node3D building) return;
        var height = building.Position;
        building.Position -= new Vector3(0, 2, 0);
        building.MoveTo(height, .5);
    }

    /// <summary>
    /// Shows the area's value in points if "draw" is true, and always to the host of a mass duel (two large teams). A new value moves in from below,
    /// while the old one leaves upwards.
    /// </summary>
    public void DrawMyValue(bool draw)
    {
        var isShown = (draw || GameEngineV2Main.massGameData is { host: true }) && value != 0;
        parts.Value.SetActive(isShown);
        if (!isShown) return;
        parts.SetLabelsGolden(clickable);
        foreach (var label in parts.Value.Children) label.SetActive(false);
        if (myValueChanged && parts.Label(lastValue) is { } old)
        {
            old.SetActive(true);
            old.MoveTo(new(0, .5f, 0), .5).Then(() =>
            {
                old.Position = default;
                old.SetActive(old == parts.Label(value));
            });
        }
        if (parts.Label(value) is not { } now) return;
        now.SetActive(true);
        if (!myValueChanged) return;
        now.Position = new(0, -.5f, 0);
        now.MoveTo(default, .5);
    }
}
