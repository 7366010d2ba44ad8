using System.Numerics;
using Vexillora.Client.Map.Battlegrounds.Scenery;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Modes.Islands;

/// <summary>
/// The scenery of the islands game (a quiz for one player): sea, sky, path, light and camera. The path follows the node <see cref="Ground"/>, which
/// the game logic moves.
/// </summary>
public sealed class IslandsScenery : Component
{
    /// <summary>
    /// Factor that converts the x coordinate of <see cref="Ground"/> to metres. It was chosen so that the soldier runs at a realistic speed.
    /// </summary>
    const float MetresPerUnit = .107f;

    /// <summary>Distance between the camera and the path, in metres.</summary>
    const float CameraDistance = 13.2f;
    /// <summary>Half the visible width in usual windows, and in the widest ones, in metres. The enemy waits outside the view.</summary>
    const float HalfWidth = 7.27f, MaxHalfWidth = 8.05f;
    /// <summary>Height of the visible area below the path, in metres.</summary>
    const float VisibleBelowPath = .81f;

    static readonly Lazy<Dictionary<string, LightingSettings>> lights = new(() => LightingSettings.LoadAll(Assets3D.File("Places", "Light", "Islands.json")));
    static readonly Lazy<Dictionary<string, Emitter[]>> effects = new(() => Emitter.LoadAll(Assets3D.File("Islands", "effects.json")));

    /// <summary>Surface of the sea, from below the camera to the horizon.</summary>
    static readonly Mesh sea = new Mesh<BareVertex>(
        [new(new(-900, 0, 14)), new(new(900, 0, 14)), new(new(900, 0, -900)), new(new(-900, 0, -900))],
        [0, 1, 2, 0, 2, 3]);

    Light3D light = null!;
    Node3D? dust;
    IslandPath? path;
    Horizon? horizon;

    /// <summary>The x coordinate of <see cref="Ground"/> in the previous frame of the game logic.</summary>
    float previousX;
    /// <summary>Distance by which <see cref="Ground"/> moves in each frame of the game logic.</summary>
    float groundStep;
    /// <summary>Progress of the sunset, from 0 (day) to 1.</summary>
    float sunset;

    Action? whenBuilt;

    public Camera3D Camera { get; private set; } = null!;

    /// <summary>Node that moves to the left while the soldier runs. Its x jumps back to 0 from time to time.</summary>
    public Node3D Ground { get; } = new("ground");

    /// <summary>Node of the player's soldier. The path's surface is at y = 0.</summary>
    public Node3D Soldier { get; } = new("soldier");
    public Node3D Enemy { get; } = new("enemy") { Yaw = -62 };

    /// <summary>Whether the islands are loaded.</summary>
    public bool IsReady => path is not null;

    static bool IsDetailed => Quality.Current.AnimatesDecoration;

    protected override void Created()
    {
        light = Node.Add(new Light3D("light") { Lighting = lights.Value["islands"] });
        Camera = Node.Add(new Camera3D("camera") { Position = new(0, 3.6f, CameraDistance), Near = .8f, Far = 1000, Background = new(.6f, .85f, .95f, 1) });
        FitCamera(16 / 9f);
        TintCloudsAndWater(0);
        Node.Add(Backdrop.NewSky());
        Node.Add(new Model3D("sea", sea, IslandMaterials.Sea) { Position = new(0, IslandShapes.SeaLevel, 0), IsStatic = !IsDetailed });
        foreach (var place in (Node3D[])[Ground, Soldier, Enemy]) Node.Add(place);
        Enemy.Attach(new BreakingSkeleton { Travelled = () => path?.Travelled ?? 0 });
        if (IsDetailed) dust = Soldier.Add(new Node3D("dust") { Position = new(-.1f, .05f, 0) });
        dust?.Add<ParticleEffect>(e => e.Emitters = effects.Value["dust"]);
        dust?.SetActive(false);
    }

    protected override void Shown() => World.Animating += Advance;
    protected override void Hidden() => World.Animating -= Advance;

    protected override void Frame()
    {
        if (path is null) BuildPath();
        // when the ground jumps back, its speed can't be measured and stays the same
        if (previousX >= Ground.Position.X) groundStep = previousX - Ground.Position.X;
        previousX = Ground.Position.X;
        path?.SetSpeed(groundStep * MetresPerUnit * GameWindow.LogicRate);
        if (UserInterface.Current is { } ui) FitCamera(ui.Size.Width / ui.Size.Height);
        dust?.SetActive(path?.Speed > 4);
    }

    /// <summary>
    /// Fits the camera to the window, whose width divided by its height is "aspect". Wide windows show a little more of the path, and narrow ones
    /// more above and below it.
    /// </summary>
    void FitCamera(float aspect)
    {
        var width = MathF.Min(HalfWidth * MathF.Max(1, aspect * 9 / 16), MaxHalfWidth);
        var half = width / MathF.Max(aspect, 16 / 9f);
        Camera.FieldOfView = MathF.Atan(half / CameraDistance) * 360 / MathF.PI;
        Camera.LookAt(Camera.WorldPosition with { Y = half - VisibleBelowPath, Z = Camera.WorldPosition.Z - CameraDistance });
        if (path is not null) path.VisibleDistance = width + .5f;
    }

    void BuildPath()
    {
        if (!IslandShapes.Meshes.IsCompletedSuccessfully) return;
        path = Node.Add(new IslandPath(IslandShapes.Meshes.Result));
        horizon = Node.Add(new Horizon(IslandShapes.Meshes.Result));
        whenBuilt?.Invoke();
        whenBuilt = null;
    }

    void Advance(float seconds)
    {
        if (path is null) return;
        path.Advance(seconds);
        horizon!.Move(path.Travelled, seconds);
        if (IsDetailed) IslandMaterials.Sea.Uniforms.Set("travelled", path.Travelled % 4096);
    }

    /// <summary>Shows a wrong answer: the bridge breaks in front of the soldier, and he stops.</summary>
    public void BreakBridge() => RunWhenBuilt(() =>
    {
        if (path!.Break() is not { } at) return;
        PlayEffect("crack", at);
        PlayEffect("skid", default);
        World.Tweens.Start(Node, new Sequence().Wait(.55).Call(() => PlayEffect("splash", at with { Y = IslandShapes.SeaLevel + .05f })));
    });

    /// <summary>Shows the end of a stage: the soldier comes to the harbour.</summary>
    public void ShowHarbour() => RunWhenBuilt(() =>
    {
        if (!path!.AddHarbour()) return;
        PlayEffect("skid", default);
        World.Tweens.Start(Node, new Sequence().Wait(.9).Call(() => PlayEffect("confetti", new(4.4f, 5.6f, -.8f))));
    });

    /// <summary>Shows the end of the game with a sunset, which takes this number of seconds.</summary>
    public void ShowSunset(double seconds = 3)
    {
        // each change of the light draws the whole frame again, so there are only a few without a graphics card
        var steps = IsDetailed ? 120f : 5;
        World.Tweens.Number(Node, sunset, 1, seconds, fraction => SetSunset(MathF.Round(fraction * steps) / steps)).With(Ease.InOutQuad).Id("islands sunset");
    }

    public void ShowDay()
    {
        World.Tweens.Stop("islands sunset");
        SetSunset(0);
    }

    void SetSunset(float fraction)
    {
        if (fraction == sunset) return;
        sunset = fraction;
        light.Lighting = LightingBlend.Between(lights.Value["islands"], lights.Value["islands at sunset"], fraction);
        TintCloudsAndWater(fraction);
    }

    /// <summary>
    /// Gives clouds and shallow water the colour of the time of day, from 0 (day) to 1 (sunset), because the scene's light doesn't reach them.
    /// </summary>
    static void TintCloudsAndWater(float fraction)
    {
        IslandMaterials.Shallows.Uniforms.Set("tint", Vector4.Lerp(Vector4.One, new(1, .74f, .70f, .62f), fraction));
        IslandMaterials.Cloud.Uniforms.Set("tint", Vector4.Lerp(Vector4.One, new(1, .70f, .60f, .85f), fraction));
    }

    /// <summary>Runs the action now, or as soon as the islands are loaded. Only the latest waiting action is run.</summary>
    void RunWhenBuilt(Action act)
    {
        if (path is null) whenBuilt = act;
        else act();
    }

    void PlayEffect(string effect, Vector3 at)
    {
        if (IsDetailed) ParticleEffect.Play(Node, effects.Value[effect], at);
    }
}
