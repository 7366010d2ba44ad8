using Vexillora.Client.Miniatures.Land;

namespace Vexillora.Client.Map;

/// <summary>
/// Interface through which <see cref="Area3D"/> controls a battleground: a 3D scene in which the players who answer a question fight.
/// </summary>
public interface IBattleground
{
    /// <summary>
    /// Shows the fighters and the scenery for the current phase of the question, such as waiting for answers or showing the result.
    /// </summary>
    void Draw();

    /// <summary>Animates the soldier of the player who has just answered, according to the server's last message.</summary>
    void DrawInfoChange();

    /// <summary>Loads soldiers and scenery while the map is still shown.</summary>
    void Prepare();
}

/// <summary>Interface through which <see cref="Area3D"/> controls the players' soldiers at the lower edge of the map.</summary>
public interface ISoldierBox
{
    /// <summary>Camera that shows only the players' soldiers, drawn on top of the map.</summary>
    Camera3D? Camera { get; }

    /// <summary>Updates the soldiers after the server has sent a new state of the match.</summary>
    void DrawGameSateChange();

    /// <summary>Handles a message about a player: if he has left the match, makes his soldier disappear.</summary>
    void DrawInfoChange();
}

/// <summary>
/// Controls the 3D world of a match. After each message it selects the scene (waiting, map or battleground) and its camera, and dims
/// the scene for players who can only watch.
/// </summary>
public sealed partial class Area3D : Component
{
    /// <summary>
    /// Strength of the dimming, from 0 to 1, while the player can only watch. It is mild, because players watch for most of a match.
    /// </summary>
    const float DimStrength = .3f;

    const string ZoomTween = "mapcamera_zoom_tween";

    public static Area3D? instance;

    /// <summary>Name of the style of scenery that all battlegrounds use.</summary>
    public string actBattlegroundStyle = "MiddleAges";

    public MapArea mapArea = null!;
    public Node3D mainWaitingArea = null!, battlegroundsArea = null!;
    public Camera3D mainCamera = null!, mapAreaCamera = null!, mapAreaCamera_16x9 = null!, mapAreaCamera_4x3 = null!,
        battlegroundsAreaCamera = null!, battlegroundsAreaCamera_16x9 = null!, battlegroundsAreaCamera_4x3 = null!;
    public Light3D mainLight = null!, mapAreaLight = null!, battlegroundsAreaLight = null!;
    /// <summary>
    /// 3D scenes for questions with four answers ("mcq") and for those with a number to guess ("gq"). <see cref="ChooseBattlegrounds"/> selects them
    /// by the rules and stage of the match, and by how many players answer.
    /// </summary>
    public Node3D? mcqAreas3Long, mcqWar1Long, mcqWar2, mcqCoop, gqAreas2, gqAreas3, gqWar2;

    /// <summary>3D scene that is currently used for questions with four answers.</summary>
    public Node3D? mcqArea;
    /// <summary>3D scene that is currently used for questions with a number to guess.</summary>
    public Node3D? gqArea;

    public Node3D? playerboxSoldiers;

    /// <summary>Target of the animation that dims the scene: 1 while the player can only watch, otherwise 0.</summary>
    public float postProcessVolumeWeight;

    List<Node3D?> battlegrounds = [];
    List<Camera3D> cameras = [];
    List<Light3D> lights = [];

    /// <summary>Current dimming of the scene, from 0 (none) to 1 (full, while the player can only watch).</summary>
    float dim;

    static GameState? Game => GameEngineV2Main.gameData;
    static GamePlayer? Me => GameEngineV2Main.myPlayer;

    /// <summary>Whether the local player is choosing an area, or the one that he has just chosen is marked.</summary>
    static bool IsMyTurn => Me is { } me && (GameEngineV2Main.actActionPlayer?.userid == me.userid || (Game is { phase: "SHOWMARKER" } && me.selection > 0));

    protected override void Created()
    {
        instance = this;
        CreateScenes();
        battlegrounds = [mainWaitingArea, mcqAreas3Long, mcqWar1Long, mcqWar2, mcqCoop, gqAreas2, gqAreas3, gqWar2];
        cameras = [mainCamera, mapAreaCamera_16x9, mapAreaCamera_4x3, battlegroundsAreaCamera_16x9, battlegroundsAreaCamera_4x3];
        lights = [mainLight, mapAreaLight, battlegroundsAreaLight];
    }

    protected override void FirstFrame() => DrawGameSateChange();

    protected override void Destroyed()
    {
        if (instance == this) instance = null;
    }

    protected override void Frame()
    {
        if (dim == postProcessVolumeWeight) return;
        dim += (postProcessVolumeWeight - dim) * Math.Clamp(5 * World.FrameTime, 0, 1);
        if (MathF.Abs(postProcessVolumeWeight - dim) < .001f) dim = postProcessVolumeWeight;
        foreach (var camera in cameras) camera.Dim = dim * DimStrength;
    }

    /// <summary>Shows the scene that fits the current state of the match.</summary>
    public void DrawGameSateChange()
    {
        if (Game is not { } game)
        {
            SwitchCamera("Main Camera");
            ShowBattleground(mainWaitingArea);
            return;
        }
        ChooseBattlegrounds(game);
        mapArea.DrawGameSateChange();
        playerboxSoldiers?.Get<ISoldierBox>()?.DrawGameSateChange();
        switch (game.phase)
        {
            case "GQREAD" or "GQANSWER" or "GQREADY" or "GQEVALUATE" when gqArea is not null: ShowFight("GQ Camera", gqArea); break;
            case "MCQREAD" or "MCQANSWER" or "MCQREADY" or "MCQEVALUATE" when mcqArea is not null: ShowFight("MCQ Camera", mcqArea); break;
            default:
                SwitchCamera("Map Camera");
                ShowBattleground(null);
                battlegroundsAreaCamera = FightingCamera;
                mcqArea?.Get<IBattleground>()?.Prepare();
                gqArea?.Get<IBattleground>()?.Prepare();
                break;
        }
    }

    /// <summary>
    /// Shows "place", a 3D scene in which the players who answer a question fight. "camera" is "MCQ Camera" or "GQ Camera" (see
    /// <see cref="SwitchCamera(string)"/>).
    /// </summary>
    void ShowFight(string camera, Node3D place)
    {
        SwitchCamera(camera);
        ShowBattleground(place);
        place.Get<IBattleground>()?.Draw();
    }

    void ChooseBattlegrounds(GameState game)
    {
        // between questions, choose those for the next question, so that they are built when it opens
        var players = game.actionPlayersNum > 0 ? game.actionPlayersNum : GameEngineV2Main.PlayersInNextQuestion(game);
        var gqForTwo = game.state == "WAR" ? gqWar2 : gqAreas2;
        var mcqInLong = players switch
        {
            1 => mcqWar1Long,
            > 2 => mcqAreas3Long,
            _ => mcqWar2,
        };
        var gqInLong = players switch
        {
            > 2 => gqAreas3,
            2 => gqForTwo,
            _ => gqAreas2,
        };
        (string Box, Node3D? Mcq, Node3D? Gq)? chosen = game.gamerule switch
        {
            "short" => ("playerboxSoldiersShort", mcqWar2, players > 2 ? gqAreas3 : gqForTwo),
            "long" => ("playerboxSoldiersLong", mcqInLong, gqInLong),
            "duel" => ("playerboxSoldiersDuel", mcqWar2, gqForTwo),
            "duel_massgame" => ("playerboxSoldiersMassDuel", mcqWar2, gqForTwo),
            "coop" => ("playerboxSoldiersCoop", mcqCoop, null),
            _ => null,
        };
        if (chosen is not { } now) return;
        mcqArea = now.Mcq;
        gqArea = now.Gq;
        if (playerboxSoldiers is { } old && old.Name != now.Box)
        {
            mapAreaCamera_16x9.RemoveOverlays();
            mapAreaCamera_4x3.RemoveOverlays();
            old.Destroy();
            playerboxSoldiers = null;
        }
        if (playerboxSoldiers is not null) return;
        playerboxSoldiers = Node.Add(new Node3D(now.Box));
        playerboxSoldiers.Add<PlayerBoxSoldiers>();
    }

    /// <summary>Shows what the server's last message says about a player, for example that he has answered a question or left the match.</summary>
    public void DrawInfoChange()
    {
        if (GameEngineV2Main.infoData is { info: "gamewait" }) SwitchCamera("Main Camera");
        if (Game is null) return;
        mapArea.DrawInfoChange();
        mcqArea?.Get<IBattleground>()?.DrawInfoChange();
        gqArea?.Get<IBattleground>()?.DrawInfoChange();
        playerboxSoldiers?.Get<ISoldierBox>()?.DrawInfoChange();
    }

    /// <summary>Plays the sound of a booster card that the player has used on the map.</summary>
    public void DrawBoosterDataChange()
    {
        if (GameEngineV2Main.boosterData is not { type: "booster", error: "" } booster) return;
        if (booster.booster == "build") SoundManager.Play(SoundManager.instance.boosterBuildSounds);
        if (booster.booster == "wings") SoundManager.Play(SoundManager.instance.boosterWingsSound);
    }

    /// <summary>
    /// Switches to the camera for waiting ("Main Camera"), for the map ("Map Camera"), for questions with four answers ("MCQ Camera"), or for
    /// questions with a number to guess ("GQ Camera").
    /// </summary>
    public void SwitchCamera(string name)
    {
        var isWide = GameEngineV2Main.GetAspectName() == "16:9";
        switch (name)
        {
            case "Map Camera":
                SwitchCamera(mapAreaCamera = isWide ? mapAreaCamera_16x9 : mapAreaCamera_4x3);
                if (playerboxSoldiers?.Get<ISoldierBox>()?.Camera is { } soldiers) mapAreaCamera.AddOverlay(soldiers);
                Zoom(isWide);
                break;
            case "MCQ Camera" or "GQ Camera":
                SwitchCamera(battlegroundsAreaCamera = FightingCamera);
                break;
            default:
                foreach (var camera in cameras.Where(c => c.Name == name)) SwitchCamera(camera);
                break;
        }
    }

    Camera3D FightingCamera => GameEngineV2Main.GetAspectName() == "16:9" ? battlegroundsAreaCamera_16x9 : battlegroundsAreaCamera_4x3;

    /// <summary>Switches to the camera that fits the window's new aspect ratio.</summary>
    public void FitCameraToWindow()
    {
        if (mapAreaCamera.ActiveSelf) SwitchCamera("Map Camera");
        else if (battlegroundsAreaCamera.ActiveSelf) SwitchCamera("MCQ Camera");
    }

    /// <summary>Shows the world through this camera only, and turns on the lights that belong to its scene.</summary>
    public void SwitchCamera(Camera3D chosen)
    {
        foreach (var light in lights) light.SetActive(false);
        foreach (var camera in cameras) camera.SetActive(camera == chosen);
        foreach (var light in chosen.Parent!.Children.OfType<Light3D>()) light.SetActive(true);
        ActivePlayerVisualization();
    }

    /// <summary>
    /// Zooms the map's camera, a little closer while it is the local player's turn. "isWide" is true for windows with an aspect ratio of at least
    /// 1.65.
    /// </summary>
    void Zoom(bool isWide)
    {
        var isMine = IsMyTurn;
        var (middle, minimum) = (isWide ? mapArea.actMap?.View : mapArea.actMap?.NarrowView) ?? (MapView.MiddleInMatch, MapView.HalfHeightNear);
        // A taller window shows more, but never beyond the map's edges.
        var maximum = MapView.HalfWidth * GameClient.Interface.Size.Height / GameClient.Interface.Size.Width;
        var size = (isWide, isMine) switch
        {
            (true, true) => minimum,
            (true, false) => MathF.Max(minimum, MapView.HalfHeight),
            (false, true) => MathF.Max(minimum, MathF.Min(maximum, 5.2f)),
            (false, false) => MathF.Max(minimum, MathF.Min(maximum, 5.6f)),
        };
        size *= MathF.Max(1, 4f / 3 * GameClient.Interface.Size.Height / GameClient.Interface.Size.Width); // narrow windows need more height to show all areas
        mapAreaCamera.Position = middle + MapView.ToPlayer * 20;
        if (!isMine && Game is { phase: "BUILDING" }) return;
        World.Tweens.Stop(ZoomTween); // before the comparison, because a zoom that is still running would change a size that is already right
        if (mapAreaCamera.HalfHeight == size) return;
        var camera = mapAreaCamera;
        var seconds = Quality.Current.AnimatesDecoration ? 1 : 0; // without a graphics card, redrawing the whole map in each frame would be too slow
        World.Tweens.Number(camera, camera.HalfHeight, size, seconds, half => camera.HalfHeight = half).With(isMine ? Ease.OutBack : Ease.OutQuad).Id(ZoomTween);
    }

    public void ShowBattleground(Node3D? place)
    {
        battlegroundsArea.SetActive(place is not null && place != mainWaitingArea);
        foreach (var other in battlegrounds) other?.SetActive(other == place);
    }

    public void HideBattlegrounds() => battlegrounds.ForEach(place => place?.SetActive(false));

    /// <summary>Dims the scene unless the player takes part in the current phase of the match, such as choosing an area.</summary>
    public void ActivePlayerVisualization()
    {
        if (Game is not { } game) return;
        postProcessVolumeWeight = TakesPart(game) ? 0 : 1;
    }

    /// <summary>Whether the local player chooses an area or answers a question in the current phase, or took part in the fight that is shown.</summary>
    static bool TakesPart(GameState game) => game.phase switch
    {
        "SELECTION" or "SHOWMARKER" => IsMyTurn,
        _ when !game.IsQuestion => false,
        _ when game.gamerule == "coop" => true,
        "GQEVALUATE" or "MCQEVALUATE" => Me is not null && (Me.selection > 0 || Me == game.attacker || Me == game.defender),
        _ => GameEngineV2Main.actActionPlayers.Any(player => player.userid == Main.myData["userid"].Int),
    };
}
