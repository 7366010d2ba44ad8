using System.Numerics;
using Vexillora.Client.Map.Battlegrounds;
using Vexillora.Client.Miniatures.Soldiers;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Modes.Islands;

/// <summary>Lets a skeleton soldier fall to pieces when it dies. It is whole again as soon as it plays another animation.</summary>
public sealed class BreakingSkeleton : Component
{
    const string Death = "sword and shield death";

    /// <summary>Seconds from the start of the death animation to the blow that breaks the skeleton.</summary>
    const float BlowTime = .2f;

    /// <summary>First bone of each piece into which the skeleton breaks.</summary>
    static readonly Bone[] roots =
    [
        Bone.Hips, Bone.Spine, Bone.Head,
        Bone.UpperArmL, Bone.ForearmL, Bone.ThighL, Bone.ShinL,
        Bone.UpperArmR, Bone.ForearmR, Bone.ThighR, Bone.ShinR,
        Bone.Cape1,
    ];

    sealed record Piece(Vector3 Start)
    {
        public Vector3 At = Start, Velocity, Spin;
        public Quaternion Turn = Quaternion.Identity;
        public Matrix4x4 Transform => Matrix4x4.CreateTranslation(-Start) * Matrix4x4.CreateFromQuaternion(Turn) * Matrix4x4.CreateTranslation(At);
    }

    readonly Vector4[] bones = new Vector4[Skeleton.Count * 3];
    readonly Matrix4x4[] poseAtBreak = new Matrix4x4[Skeleton.Count];
    /// <summary>Pieces of the broken skeleton. The last two are its sword and its shield.</summary>
    readonly Piece[] pieces = new Piece[roots.Length + 2];
    SoldierFigure? figure;
    Task<Mesh<FigureVertex>>? brokenMesh;
    (Mesh? Near, Mesh? Far) intactMeshes;
    float deathTime, travelledAtBreak, xAtBreak;
    bool isBroken;

    /// <summary>Function that returns how far the ground has moved, in metres. The fallen pieces move with the ground.</summary>
    public Func<float> Travelled { get; init; } = () => 0;

    VxSoldier? Soldier => Node.Get<VxSoldier>();

    Model3D Body => figure!.Children.OfType<Model3D>().First(part => part.Name == "Body");

    protected override void Frame()
    {
        if (Soldier is not { } soldier) return;
        if (soldier.currentInstance != figure && soldier.IsReady)
        {
            figure = soldier.currentInstance!;
            figure.Animator.PoseChanged += AnimatePieces;
            figure.Sword.Find("crescent")?.SetActive(false); // hides the trail of the sword, because this soldier never strikes
            var model = figure.Model.Result;
            brokenMesh = AssetBuilder.GetOrCreate("loose " + figure.Name, () => SplitByBone(model.Far));
        }
        if (soldier.currentAnimnation == Death)
        {
            soldier.ShowEffect("bloodSplatFX", false); // bones don't bleed
            return;
        }
        deathTime = 0;
        if (isBroken) Reassemble();
    }

    void AnimatePieces(float seconds)
    {
        if (Soldier?.currentAnimnation != Death || brokenMesh is not { IsCompletedSuccessfully: true }) return;
        deathTime += seconds;
        if (deathTime < BlowTime) return;
        if (!isBroken) BreakApart();
        foreach (var piece in pieces) MovePiece(piece, MathF.Min(seconds, .05f));
        // the soldier's node may move on, but what has fallen stays on the ground
        Matrix4x4.Invert(figure!.WorldMatrix, out var inside);
        var back = Vector3.TransformNormal(new(xAtBreak - ((Node3D)Node).Position.X - (Travelled() - travelledAtBreak), 0, 0), inside);
        MoveBones(Body, bone => pieces[PieceOf(bone)], back);
        MoveBones(figure.Sword, _ => pieces[^2], back);
        MoveBones(figure.Shield, _ => pieces[^1], back);
    }

    void BreakApart()
    {
        var position = ((Node3D)Node).Position;
        isBroken = true;
        travelledAtBreak = Travelled();
        xAtBreak = position.X;
        intactMeshes = (Body.Mesh, Body.FarMesh);
        Body.Mesh = brokenMesh!.Result;
        Body.FarMesh = null;
        Node.Find("Footing")?.SetActive(false);
        var transforms = new BoneTransforms();
        PoseSolver.Solve(new SoldierPose(figure!.Animator.Pose), transforms, figure.Armed);
        for (var b = 0; b < Skeleton.Count; b++)
        {
            poseAtBreak[b] = Matrix4x4.CreateTranslation(-Skeleton.Rest[b])
                * Matrix4x4.CreateScale(transforms.Size[b])
                * Matrix4x4.CreateFromQuaternion(transforms.Turn[b])
                * Matrix4x4.CreateTranslation(transforms.At[b]);
        }
        // the blow comes from the left side of the screen
        Matrix4x4.Invert(figure.WorldMatrix, out var inside);
        var blow = Vector3.Normalize(Vector3.TransformNormal(Vector3.UnitX, inside));
        var random = new Random(figure.Name.Length);
        for (var i = 0; i < pieces.Length; i++)
        {
            var bone = (int)FirstBoneOf(i);
            Vector3 Any() => new(random.NextSingle() * 2 - 1, random.NextSingle() * 2 - 1, random.NextSingle() * 2 - 1);
            var height = transforms.At[bone].Y;
            pieces[i] = new(transforms.Transform((Bone)bone, (Skeleton.Rest[bone] + Skeleton.End[bone]) / 2))
            {
                Velocity = blow * (5 + 3.6f * height) + new Vector3(0, 1.2f + 2.2f * height, 0) + Any() * 1.7f,
                Spin = Any() * 11,
            };
        }
        if (Quality.Current.AnimatesDecoration) ParticleEffect.Play(Node.Parent!, Battleground.Effects["bones"], position + new Vector3(0, .9f, 0));
    }

    /// <summary>Returns the bone at which a piece of the broken skeleton begins. A piece is a part of the body, the sword or the shield.</summary>
    static Bone FirstBoneOf(int piece)
    {
        if (piece < roots.Length) return roots[piece];
        return piece == roots.Length ? Bone.FistR : Bone.FistL;
    }

    /// <summary>Moves a piece for some time: it flies, falls, bounces once or twice, and lies still.</summary>
    static void MovePiece(Piece piece, float seconds)
    {
        const float ground = .09f;
        piece.Velocity.Y -= 11 * seconds;
        piece.At += piece.Velocity * seconds;
        var axis = Vector3.Normalize(piece.Spin + new Vector3(1e-4f));
        var turn = Quaternion.CreateFromAxisAngle(axis, piece.Spin.Length() * seconds);
        piece.Turn = Quaternion.Normalize(turn * piece.Turn);
        if (piece.At.Y > ground) return;
        piece.At.Y = ground;
        piece.Velocity = new(piece.Velocity.X * .55f, MathF.Abs(piece.Velocity.Y) > 1 ? -piece.Velocity.Y * .36f : 0, piece.Velocity.Z * .55f);
        piece.Spin *= .5f;
    }

    /// <summary>
    /// Moves the bones of the body, the sword or the shield with the broken pieces to which they belong. "back" is an offset that keeps the pieces on
    /// the ground where they fell.
    /// </summary>
    void MoveBones(Model3D part, Func<int, Piece> pieceOf, Vector3 back)
    {
        var rows = part == Body ? bones : new Vector4[bones.Length];
        for (var b = 0; b < Skeleton.Count; b++)
        {
            var m = poseAtBreak[b] * pieceOf(b).Transform * Matrix4x4.CreateTranslation(back);
            rows[b * 3] = new(m.M11, m.M21, m.M31, m.M41);
            rows[b * 3 + 1] = new(m.M12, m.M22, m.M32, m.M42);
            rows[b * 3 + 2] = new(m.M13, m.M23, m.M33, m.M43);
        }
        part.Uniforms.Set("bones", rows);
        part.LocalBounds = (back - new Vector3(3.5f, .5f, 3.5f), back + new Vector3(3.5f));
    }

    void Reassemble()
    {
        isBroken = false;
        (Body.Mesh, Body.FarMesh) = intactMeshes;
        Node.Find("Footing")?.SetActive(true);
    }

    static int PieceOf(int bone)
    {
        var known = (Bone)bone switch
        {
            Bone.Chest or Bone.Neck => Bone.Spine,
            Bone.Tail1 or Bone.Tail2 => Bone.Head,
            >= Bone.FistL and <= Bone.SoftHandL or Bone.Nock or Bone.Arrow => Bone.ForearmL,
            >= Bone.FistR and <= Bone.SoftHandR => Bone.ForearmR,
            Bone.FootL => Bone.ShinL,
            Bone.FootR => Bone.ShinR,
            Bone.Cape2 or Bone.Cape3 => Bone.Cape1,
            var own => own,
        };
        return Array.IndexOf(roots, known);
    }

    /// <summary>Returns a copy of the mesh in which each triangle follows a single bone, so that no triangle is stretched between two pieces.</summary>
    static Mesh<FigureVertex> SplitByBone(Mesh<FigureVertex> body)
    {
        var points = new List<FigureVertex>();
        var known = new Dictionary<(int, uint), int>();
        var triangles = new int[body.Triangles.Length];
        for (var i = 0; i < triangles.Length; i++)
        {
            var bone = Heaviest(body.Vertices[body.Triangles[i / 3 * 3]]);
            var key = (body.Triangles[i], bone);
            if (!known.TryGetValue(key, out var point))
            {
                point = points.Count;
                known[key] = point;
                points.Add(body.Vertices[key.Item1] with { Bones = bone, Weights = 255 });
            }
            triangles[i] = point;
        }
        return new([.. points], triangles);

        static uint Heaviest(FigureVertex v) => v.Bones >> 8 * Enumerable.Range(0, 4).MaxBy(i => v.Weights >> 8 * i & 255) & 255;
    }
}
