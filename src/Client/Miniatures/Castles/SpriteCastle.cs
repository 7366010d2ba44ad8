using System.Numerics;
using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Miniatures.Castles;

/// <summary>
/// Shows a 3D castle on a page, in the design for a player's level (1 to 25). In layouts: &lt;view name="castle" is="SpriteCastle"/&gt;; the
/// controller has a field "SpriteCastle castle" and calls its Draw.
/// </summary>
public sealed class SpriteCastle : Component
{
    /// <summary>Colour of roofs and flags on the castle.</summary>
    const string OwnersBlue = "#2F62B5";

    static readonly Engine.Graphics.Material Paint = Materials.Solid(.85f);
    static int castleCount;

    Node3D? place;
    Castle? castle;

    /// <summary>Whether a click opens the castle's page in the barracks.</summary>
    public bool clickable;

    /// <summary>Level of the castle on show, 1 to 25; 0 before the first call of Draw.</summary>
    public int level;

    public void Draw(int level)
    {
        level = Math.Clamp(level, 1, 25);
        if (this.level == level) return;
        this.level = level;
        place ??= Build();
        castle?.Destroy();
        castle = place.Add(new Castle($"{level}", Paint) { Tint = SurfaceFinish.Hex(OwnersBlue) });
    }

    protected override void Created()
    {
        if (clickable && Node is Element element) element.GetOrAdd<Button>().Clicked += () => Main.ChangeScene("BarrackV2_castle");
    }

    /// <summary>
    /// Creates a 3D scene with a light and a camera for this castle. The scenes of several castles are far apart, so that each camera shows only one.
    /// </summary>
    Node3D Build()
    {
        var yard = Node.Add(new Node3D("castle yard") { Position = new(1000 + castleCount++ % 64 * 50, 0, 500) });
        yard.Add(new Light3D("light") { Lighting = Assets3D.Lightings["day"] });
        var camera = yard.Add(new Camera3D("camera") { Position = new(0, 2.6f, 6.2f), FieldOfView = 20, Far = 20 });
        camera.LookAt(yard.Position + new Vector3(0, .56f, 0));
        if (Node is CameraImage view) view.Camera = camera;
        return yard;
    }
}
