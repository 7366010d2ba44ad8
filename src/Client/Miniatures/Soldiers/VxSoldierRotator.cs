using System.Numerics;

namespace Vexillora.Client.Miniatures.Soldiers;

public enum RotationAxis { Y, X, Z, All }

/// <summary>
/// Lets the player turn a soldier by dragging. With autoRotation, the soldier also turns slowly by itself, spins on after a drag, and gets dizzy after
/// a fast turn.
/// </summary>
public sealed class VxSoldierRotator : Component
{
    /// <summary>Animations at whose end the soldier stops being dizzy.</summary>
    static readonly string[] EndsOfDizziness = ["drunk idle", "Stand Up", "Falling Down 0", "Breakdance Footwork To Idle", "Flair", "Flair 0"];

    public bool dragable = true, autoRotation = true, dizzyEnabled = true;

    /// <summary>
    /// Speed at which the soldier turns by itself, in degrees per second; 0 if only the player turns it. A negative speed turns it in the opposite
    /// direction.
    /// </summary>
    public float speedRot = 8;

    /// <summary>Axes around which the soldier turns by itself. Dragging always turns it around its upright axis.</summary>
    public RotationAxis axis;

    /// <summary>Degrees by which the soldier turns when the pointer moves by one layout unit.</summary>
    float _sensitivity;

    Vector3 _mouseReference, _mouseOffset, _rotation, pointer;
    bool isDragging, dizzy, dizzyAnimPlaying;
    string dizzyAnim = "";

    /// <summary>The soldier's weapon before he got dizzy; see <see cref="VxSoldier.type"/>.</summary>
    int weapon = 1;

    IdleThrottle throttle;

    VxSoldier? Soldier => Node.Get<VxSoldier>();

    protected override void Created()
    {
        var zone = Node.GetOrAdd<TouchZone>();
        zone.Shape ??= TouchShape.Box(new(-.48f, 0, -.45f), new(.48f, 2, .45f));
        zone.Pressed += OnMouseDown;
        zone.Moved += at => pointer = Place(at);
        zone.Released += _ => EndDrag();
    }

    protected override void FirstFrame()
    {
        _sensitivity = .4f;
        _rotation = default;
    }

    protected override void Frame()
    {
        // The page may redraw its soldier, or start another animation, which must go on.
        if (dizzyAnimPlaying && Soldier is { } soldier && soldier.currentAnimnation != dizzyAnim)
            EndDizziness(soldier, playIdle: soldier.idleUnarmedAnimations.Contains(soldier.currentAnimnation));
        if (isDragging) Drag();
        else if (autoRotation) TurnSlowly();
    }

    void OnMouseDown(Vector2 at)
    {
        if (!dragable) return;
        isDragging = true;
        _mouseReference = pointer = Place(at);
    }

    void EndDrag()
    {
        if (!isDragging) return;
        isDragging = false;
        if (_rotation.Y * speedRot < 0) speedRot = -speedRot; // keep turning in the direction of the drag
    }

    void Drag()
    {
        _mouseOffset = pointer - _mouseReference;
        _rotation.Y = -(_mouseOffset.X + _mouseOffset.Y) * _sensitivity;
        ((Node3D)Node).Rotate(_rotation);
        _mouseReference = pointer;
    }

    void TurnSlowly()
    {
        _rotation.Y = MathF.Abs(_rotation.Y) < .3f ? 0 : _rotation.Y - .3f * MathF.Sign(_rotation.Y);
        if (_rotation.Y == 0 && speedRot == 0) return; // a soldier at rest needn't be redrawn
        var seconds = _rotation.Y == 0 ? throttle.Apply(World, World.FrameTime) : World.FrameTime;
        if (seconds == 0) return;
        var step = seconds * speedRot + _rotation.Y;
        ((Node3D)Node).Rotate(axis switch
        {
            RotationAxis.X => new(step, 0, 0),
            RotationAxis.Z => new(0, 0, step),
            RotationAxis.All => new(step),
            _ => new(0, step, 0),
        });
        if (dizzyEnabled && !dizzyAnimPlaying) GetDizzy(MathF.Abs(step));
    }

    /// <summary>Makes the soldier dizzy after a fast turn. The dizzy animation starts when it has nearly stopped turning.</summary>
    /// <param name="step">Degrees by which the soldier has turned in the current frame.</param>
    void GetDizzy(float step)
    {
        if (!dizzy && step >= 25)
        {
            dizzy = true;
            dizzyAnim = step >= 55 ? "drunk idle variation (2)" : "drunk idle";
        }
        var isTurning = step > 2;
        if (!dizzy || isTurning || dizzyAnim == "") return;
        if (Soldier is not { } soldier) return;
        dizzyAnimPlaying = true;
        weapon = soldier.type;
        soldier.state = 1;
        soldier.SetType(0, false);
        soldier.CrossFadeAnimation(dizzyAnim);
    }

    /// <summary>Prevents the player from turning the soldier, for example while a window is open.</summary>
    void ON_VXSOLDIER_ROTATE_DISABLE()
    {
        dragable = false;
        EndDrag();
    }

    void ON_VXSOLDIER_ROTATE_ENABLE() => dragable = true;

    void OnCharacterAnimationClipEvent(VxSoldierAnimationClipEvent message)
    {
        if (Soldier is { } soldier && message.control == soldier && EndsOfDizziness.Contains(message.id)) EndDizziness(soldier, playIdle: true);
    }

    /// <summary>Gives the soldier his weapon back. With playIdle, he also takes the stance for it.</summary>
    void EndDizziness(VxSoldier soldier, bool playIdle)
    {
        soldier.state = 0;
        soldier.SetType(weapon, playIdle);
        dizzyAnim = "";
        dizzyAnimPlaying = false;
        dizzy = false;
    }

    /// <summary>Converts a pointer position to coordinates whose y axis points up.</summary>
    static Vector3 Place(Vector2 at) => new(at.X, -at.Y, 0);
}
