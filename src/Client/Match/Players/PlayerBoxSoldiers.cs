using Vexillora.Client.Map;
using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Match;

/// <summary>
/// Soldiers of the players, behind the panels at the lower edge of the window. A soldier rises into view when his castle appears on the map, performs
/// emotes, and stands on a podium at the end.
/// </summary>
public sealed class PlayerBoxSoldiers : Component, ISoldierBox
{
    /// <summary>Size of one metre of the 3D scene, in layout units.</summary>
    const float UnitsPerMetre = 76;
    /// <summary>Height of the soldiers' feet above the lower edge of the window, in metres of the 3D scene.</summary>
    const float FloorY = .42f;

    /// <summary>
    /// Height of the soldiers' feet at which the soldiers are hidden below the lower edge of the window, in metres of the 3D scene.
    /// </summary>
    const float HiddenY = FloorY - 5;

    /// <summary>Heights of the soldiers' feet on the podium at the end of the match, in metres. The index is the player's rank, from 1.</summary>
    static readonly float[] podium = [FloorY, FloorY + 1.9f, FloorY + 1.78f, FloorY + 1.66f];

    /// <summary>Horizontal positions of the soldiers for each kind of match, in layout units from the middle of the window.</summary>
    static readonly Dictionary<string, float[]> positions = new()
    {
        ["playerboxSoldiersShort"] = [-520, -118, 284],
        ["playerboxSoldiersLong"] = [-520, -118, 284],
        ["playerboxSoldiersCoop"] = [-515, -62, 273],
        ["playerboxSoldiersDuel"] = [-385, 105],
        ["playerboxSoldiersMassDuel"] = [-385, 105],
    };

    readonly SoldierPlace[] seats = [new(1), new(2), new(3)];

    public Camera3D? Camera { get; private set; }

    static GameState Game => GameEngineV2Main.gameData!;
    SoldierPlace? SlotOf(GamePlayer? player) => player is null ? null : seats[player.gpId - 1];

    protected override void Created()
    {
        ((Node3D)Node).Position = new(0, 0, 400); // so far from everything else that no other camera sees them
        ((Node3D)Node).Layer = VxSoldier.PlayerboxCharacters;
        Node.Add(new Light3D("light") { Lighting = Assets3D.Lightings["studio"] });
        Camera = Node.Add(new Camera3D("playerboxCamera") { Near = 1, Far = 30, LayerMask = VxSoldier.PlayerboxCharacters });
        foreach (var seat in seats)
        {
            Node.Add(seat);
            seat.Y = HiddenY;
        }
        FitCamera();
    }

    protected override void Frame() => FitCamera();

    /// <summary>Adapts the camera to the window, so that the soldiers always match the size of the panels in front of them.</summary>
    void FitCamera()
    {
        var half = GameClient.Interface.Size.Height / 2 / UnitsPerMetre;
        if (Camera!.HalfHeight == half) return;
        Camera.HalfHeight = half;
        Camera.Position = new(0, half + 2.5f, 15);
        Camera.LookAt(((Node3D)Node).ToWorld(new(0, half, 0)));
    }

    /// <summary>Updates the soldiers after the server has sent a new state of the match.</summary>
    public void DrawGameSateChange()
    {
        foreach (var seat in seats) seat.SetActive(false);
        foreach (var player in Game.Seats.Where(player => player.userid != 0 && player.pid <= positions[Node.Name].Length)) Draw(player, SlotOf(player)!);
        Camera!.SetActive(!Game.IsQuestion);
        if (Game.IsQuestion) UICanvas.HidePredefAndEmotePanels();
        if (Game is { state: "END", phase: "RESULTS" }) ShowPodium();
    }

    void Draw(GamePlayer player, SoldierPlace seat)
    {
        seat.SetActive(true);
        Area3D.DrawSoldier(player, seat.Soldier, 0, 0, 0);
        seat.Highlight.SetActive(Game.state != "END" && player.userid == GameEngineV2Main.actActionPlayer?.userid);
        seat.X = positions[Node.Name][player.pid - 1] / UnitsPerMetre;
        // Soldiers rise when their castles appear. A player who reconnects later has missed that.
        var isUp = Game.state is not ("START" or "BASES") || Main.reconnectToGame && HasCastle(player);
        if (isUp && seat.Y < FloorY) seat.Y = FloorY;
    }

    static bool HasCastle(GamePlayer player) => MapArea.instance?.actMapManager?.Areas.Any(area => area.data.is_base && area.data.owner == player.gpId) == true;

    /// <summary>
    /// Makes a player's soldier rise into view, because his castle has just appeared on the map. "pid" is the player's number, counted from 1 at the
    /// left of the screen.
    /// </summary>
    public void Castle_created(int pid)
    {
        if (Game.state == "END" || SlotOf(GameEngineV2Main.GetPlayerFromPid(pid) ?? Game.p1) is not { } seat) return;
        seat.MoveTo(FloorY, .5);
        seat.Soldier.CrossFadeAnimation(Game.gamerule == "coop" && seat == seats[2] ? "Shake Fist" : "Salute");
        World.Tweens.Number(seat, -170, 0, 1, yaw => seat.Yaw = yaw);
    }

    void ShowPodium()
    {
        var isThree = Game.gamerule is "short" or "long";
        foreach (var player in Game.Seats.Where(player => player.place is >= 1 and <= 3))
        {
            var seat = SlotOf(player)!;
            var place = player.place;
            if (place == 3 && !isThree) continue;
            seat.ShowPedestal(place, podium[place] - FloorY);
            seat.MoveTo(podium[place], 1.5);
            seat.Soldier.ShowEffect("confettiFallingFX", place == 1);
            seat.Soldier.CrossFadeAnimation(place switch
            {
                1 => "Silly dancing",
                2 when isThree => "Neck Stretching",
                _ => "Annoyed Head Shake",
            });
        }
    }

    /// <summary>Makes a soldier perform the emote that his player has sent.</summary>
    public void DrawMessageDataChange()
    {
        if (GameEngineV2Main.messageData is not { } message || !VxSoldier.emotionAnimationsStatic.Contains(message.message)) return;
        if (GameEngineV2Main.GetPlayerFromUserId(message.from) is not { } player || MutedPlayers.Emotes.Contains(player.gpId)) return;
        SlotOf(player)!.Soldier.CrossFadeAnimation(message.message);
    }

    /// <summary>Handles a message about a player: if he has left the match, makes his soldier disappear.</summary>
    public void DrawInfoChange()
    {
        if (GameEngineV2Main.infoData is { info: "gameleft" } info) SlotOf(GameEngineV2Main.GetPlayerFromUserId(info.userid))?.Soldier.DrawLeaveGame();
    }
}
