using System.Numerics;
using SkiaSharp;
using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Client.Miniatures.Soldiers;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Places.Yard;

/// <summary>
/// Shows a player's castle yard: a soldier on a round stand, with a castle and a painted landscape. The node's name selects the plan in yards.json.
/// </summary>
public sealed class YardStage : Component, IDelaysScreen
{
    /// <summary>Distance from the camera to the painted landscape, in metres.</summary>
    const float LandscapeDistance = 45;

    /// <summary>Colour of roofs and flags on the player's castle.</summary>
    const string OwnersBlue = "#2F62B5";

    internal static readonly Material Paint = Materials.Solid(), Moving = Materials.Solid(moves: true);

    static readonly Material GroundPaint = Materials.Solid(painted: Texture.White);

    YardPlan plan = null!;
    Node3D box = null!;
    Castle? castle;

    /// <summary>Whether the ground's texture is ready.</summary>
    bool isPainted;

    /// <summary>Light of the yard. Set it before the yard is first shown.</summary>
    public LightingSettings Light = Assets3D.Lightings["day"];
    /// <summary>
    /// Time of day in the painted landscape: "day", "evening", "golden" or "grey" (see "hours" in yards.json). Set it before the landscape is
    /// painted.
    /// </summary>
    public string Hour = "day";

    public VxSoldier Soldier { get; private set; } = null!;

    public Camera3D Camera { get; private set; } = null!;

    /// <summary>Models of the ground and of the landscape behind it.</summary>
    public Model3D ground = null!, back = null!;

    internal YardPlan Plan => plan;

    /// <summary>Whether everything in the yard is built and painted.</summary>
    public bool IsReady
    {
        get
        {
            var hasLandscape = isPainted && back.Mesh is not null;
            var hasCastle = castle is null or { IsBuilt: true };
            return hasLandscape && hasCastle && Soldier.IsReady;
        }
    }

    /// <summary>Number of frames to wait after everything has loaded, because the camera begins to draw the yard a little later.</summary>
    const int FramesUntilDrawn = 3;

    /// <summary>Number of frames since everything in the yard has loaded.</summary>
    int readyFrames;

    /// <summary>Whether the camera has drawn the complete yard.</summary>
    bool IsInSight => readyFrames >= FramesUntilDrawn && !Camera.IsStillDrawing;

    /// <summary>
    /// Seconds for which a new screen may stay covered while this 3D scene loads, if the scene is the screen's main content. 0 once the scene is
    /// visible.
    /// </summary>
    public double MaxDelayOfMainContent
    {
        get
        {
            if (IsInSight) return 0;
            return Camera.IsInUse ? 4 : 1.5;
        }
    }

    /// <summary>
    /// Seconds for which a new screen may stay covered while this 3D scene loads in its background; 0 once the scene is visible. Screens that mainly
    /// show the scene use <see cref="MaxDelayOfMainContent"/> instead.
    /// </summary>
    double IDelaysScreen.MaxDelay
    {
        get
        {
            if (!IsShown || IsInSight) return 0;
            return Camera.IsInUse ? 1.5 : .4;
        }
    }

    protected override void Frame() => readyFrames = IsReady ? readyFrames + 1 : 0;

    protected override void Created()
    {
        plan = YardPlans.Plan(Node.Name);
        Node.Add(new Light3D("light") { Lighting = Light });
        SetCamera();
        box = Node.Add(new Node3D("box"));
        ground = box.Add(new Model3D("ground") { Material = GroundPaint, IsStatic = true, ReceivesShadows = true });
        var stand = box.Add(new Model3D("stand") { Material = Paint, IsStatic = true });
        WhenDone(YardParts.Stand(plan), mesh => stand.Mesh = mesh);
        var place = Node.Add(new Node3D("VxSoldier") { Position = new(plan.Soldier.At.X, .02f, plan.Soldier.At.Y), Yaw = plan.Soldier.Turn });
        Soldier = place.Add<VxSoldier>(soldier => soldier.type = 1);
        place.Add<VxSoldierRotator>(rotator => rotator.speedRot = 0);
    }

    void SetCamera()
    {
        float Number(string name) => plan.Camera.Number(name, 0);
        var (up, ahead) = MathF.SinCos(Number("down") * MathF.PI / 180);
        var aim = new Vector3(0, Number("aim"), 0);
        // The camera turns around the yard instead of the yard itself. This keeps light and shadows right, and the landscape still.
        var turning = Node.Add(new Node3D("rotatedBox"));
        turning.Add<RockingBox>();
        Camera = turning.Add(new Camera3D("camera")
        {
            Position = new Vector3(0, up, ahead) * Number("away") + aim,
            FieldOfView = Number("angle"),
            Background = new(.6f, .78f, .86f, 1),
        });
        Camera.LookAt(aim);

        var height = 2 * LandscapeDistance * MathF.Tan(Number("angle") * MathF.PI / 360) * YardPainter.Height / 720;
        back = Camera.Add(new Model3D("back") { Material = Materials.Picture(Texture.White), Position = new(0, 0, -LandscapeDistance), IsStatic = true });
        backShape = Meshes.Panorama(height * YardPainter.Width / YardPainter.Height, height);
    }

    Mesh backShape = null!;

    /// <summary>Paints ground and landscape of the castle yard in colours that show the rank of its owner's account.</summary>
    /// <param name="rank">Account rank, such as "fox" (guest) or "dragon" (paying player).</param>
    public void Draw(string rank)
    {
        var palette = YardPlans.Palette(rank);
        var withShade = !Quality.Current.Shadows;
        if (ground.Mesh is null) // plain grass until it is painted
        {
            var grass = new SKColor(palette.Grass.Blue, palette.Grass.Green, palette.Grass.Red); // textures store red first
            ground.Uniforms.Set("painted", Texture.From([(uint)grass], 1, 1, TextureKind.Colour, TextureUse.Sharp));
            ground.Mesh = YardParts.Ground(plan.Radius);
        }
        WhenDone(AssetBuilder.GetOrCreate($"landscape {palette.Rank} {Hour}",
            () => new Texture(YardPainter.PaintLandscape(palette, YardPlans.Hour(Hour)), TextureUse.Smooth | TextureUse.Anisotropic)), picture =>
        {
            back.Uniforms.Set("picture", picture);
            back.Mesh = backShape;
        });
        WhenDone(AssetBuilder.GetOrCreate($"ground {plan.Name} {palette.Rank} {withShade}",
            () => new Texture(YardPainter.PaintGround(plan, palette, withShade), TextureUse.Smooth | TextureUse.Mipmaps)), picture =>
        {
            ground.Uniforms.Set("painted", picture);
            isPainted = true;
        });
    }

    /// <summary>Builds the castle that belongs to a soldier's level.</summary>
    public void DrawCastle(int level)
    {
        if (plan.Castle is not { } place) return;
        var recipe = $"{Math.Clamp(level, 1, 25)}";
        if (castle?.Recipe == recipe) return;
        castle?.Destroy();
        var built = box.Add(new Castle(recipe, Moving) { Tint = SurfaceFinish.Hex(OwnersBlue) });
        castle = built;
        WhenDone(built.Model, model =>
        {
            var size = MathF.Min(place.Line.Number("size", 1), place.Line.Number("tall", 3) / model.Height);
            built.Scale = new(size);
            built.Position = new(place.At.X, -model.Sunk * size, place.At.Y);
            built.Add<TouchZone>(zone => zone.Shape = TouchShape.Box(new(-.8f, 0, -.8f), new(.8f, model.Height, .8f)));
            built.Add<CastleClickable>();
        });
    }

    /// <summary>Calls "show" with the result as soon as the task is finished, unless the yard has been removed.</summary>
    internal void WhenDone<T>(Task<T> task, Action<T> show)
    {
        if (task.IsCompletedSuccessfully)
        {
            show(task.Result);
            return;
        }
        var world = World;
        task.ContinueWith(_ => world.RunOnMainThread(() =>
        {
            if (IsDestroyed) return;
            if (task.IsCompletedSuccessfully) show(task.Result);
            else Log.Error($"The castle yard \"{plan.Name}\" couldn't be built.", task.Exception!);
        }), TaskScheduler.Default);
    }
}

/// <summary>Swings the camera slowly from side to side, so that the yard seems to turn.</summary>
public sealed class RockingBox : Component
{
    const string TweenId = "boxrotation";

    /// <summary>Time in which the camera moves from one side to the other, in seconds.</summary>
    const double Seconds = 15;

    /// <summary>Angle by which the yard seems to be turned at the end of the camera's current swing, in degrees.</summary>
    public float boxRotationTarget = 3;

    /// <summary>Angle by which the yard seems to be turned now, in degrees.</summary>
    float now;

    protected override void Shown() => RotateBox();
    protected override void Hidden() => World.Tweens.Stop(TweenId);

    public void RotateBox()
    {
        boxRotationTarget = -boxRotationTarget;
        World.Tweens.Stop(TweenId);
        World.Tweens.Number(Node, now, boxRotationTarget, Seconds, Turn).With(Ease.Linear).Id(TweenId).Then(RotateBox);
    }

    /// <summary>
    /// Moves the camera around the castle yard, so that the yard seems to be turned by this angle. At the lowest graphics quality, the camera stays
    /// where it is.
    /// </summary>
    void Turn(float angle)
    {
        now = angle;
        if (Quality.Current.AnimatesDecoration) ((Node3D)Node).Yaw = -angle;
    }
}
