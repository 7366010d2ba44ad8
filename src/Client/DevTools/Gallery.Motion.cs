/*
 * Plays sample animations and particle effects on elements of the gallery, and shows a castle on a
 * turning 3D model. Created() calls ShowCastle(), which builds the scene once and lets
 * ChooseCastle() fill in the meshes for the slider's level; Frame() then turns the model. Without
 * an assets folder, the castle's builder and model stay null, and the later steps do nothing.
 */
using System.Numerics;
using Vexillora.Client.Miniatures.Buildings;

namespace Vexillora.Client.DevTools;

/// <summary>Part of the gallery of controls: animations, particle effects and a 3D castle.</summary>
public sealed partial class Gallery
{
    Element actor = null!, entering = null!, dialog = null!;
    Text points = null!;
    CameraImage castle = null!;
    Slider level = null!;
    Model3D? castleModel;
    CastleBuilder? castleBuilder;

    /// <summary>
    /// An unknown name does nothing. The sequences for "move", "turn", "grow" and "fade" end at
    /// offset 0, scale 1 or full opacity, so that they can be played again from the same state.
    /// </summary>
    void PlayAnimation(string animation)
    {
        switch (animation)
        {
            case "move": PlayInTurn(actor.MoveTo(0, -60, .3).With(Ease.OutBack), actor.MoveTo(0, 0, .3).With(Ease.InOutSine)); break;
            case "shake": actor.Shake(); break;
            // Narrows the element to width 0 and widens it again at full height, which looks like
            // a card being turned over.
            case "turn": PlayInTurn(actor.ScaleTo(0, 1, .15).With(Ease.InQuad), actor.ScaleTo(1, 1, .15).With(Ease.OutQuad)); break;
            case "grow": PlayInTurn(actor.ScaleTo(1.15f, .15), actor.ScaleTo(1, .6).With(Ease.OutElastic)); break;
            case "colour": actor.Elements.First().ColorTo(2, "gold", "danger", "legend", "league"); break;
            case "fade": PlayInTurn(actor.FadeTo(0, .4), actor.FadeTo(1, .4)); break;
            case "burn": BurnAway(); break;
            case "count": points.CountTo(0, 12_500, .8, n => $"{n:N0}"); break;
            case "appear": entering.AppearInTurn(); break;
        }
    }

    /// <summary>
    /// Joins the steps in one sequence so that each waits for the one before: the two steps of
    /// "move" take .3 + .3 = .6 seconds. Started singly, they would compete for the same property.
    /// </summary>
    void PlayInTurn(params Tween[] steps)
    {
        var sequence = new Sequence();
        foreach (var step in steps) sequence.Add(step);
        World.Tweens.Start(actor, sequence);
    }

    /// <summary>Dissolves the sample element as if it burned, and then restores it.</summary>
    void BurnAway() => UIVFXDissolve.DissolveOut(actor, 1.2f, 0, () => UIVFXDissolve.DissolveIn(actor, 1.2f, .3f));

    /// <summary>
    /// While the dialog is open, it gets the effect instead of the sample element.
    /// </summary>
    void PlayParticles(string effect) => Particles.Play(dialog.Active ? dialog : actor, effect);

    void OpenDialog() => dialog.SetActive(true);
    void CloseDialog() => dialog.SetActive(false);

    void ShowCastle()
    {
        var assets = Path.Combine(AppContext.BaseDirectory, "Assets");
        if (!Directory.Exists(assets)) return;
        castleBuilder = new CastleBuilder(Path.Combine(assets, "Buildings"));
        var yard = new Node("castle yard");
        Node.Add(yard);
        yard.Add(new Light3D { Lighting = LightingSettings.LoadAll(Path.Combine(assets, "lightings.json"))["day"] });
        var camera = new Camera3D("castle camera") { Position = new(0, 2.6f, 5.4f), FieldOfView = 13 };
        yard.Add(camera);
        camera.LookAt(new(0, .42f, 0));
        castle.Camera = camera;
        castleModel = yard.Add(new Node3D("turntable")).Add(new Model3D("castle") { Material = Materials.Solid() });
        ChooseCastle();
    }

    void ChooseCastle()
    {
        if (castleBuilder is null || castleModel is null) return;
        var parts = castleBuilder.Build($"{level.Value}");
        castleModel.Mesh = parts.Body;
        // The towers are children of the body, so they turn with it. Those of the previous level
        // must go first, or they would remain among the new ones.
        castleModel.DestroyChildren();
        foreach (var tower in parts.Towers) castleModel.Add(new Model3D("tower", tower, castleModel.Material!));
    }

    protected override void Frame()
    {
        // Multiplying by the frame time keeps the speed independent of the frame rate.
        if (castleModel is not null && castle.Active) castleModel.Rotate(new Vector3(0, 20 * World.FrameTime, 0));
    }
}
