using System.Numerics;
using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Client.Places;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Economy;

/// <summary>3D banner beside a castle that is for sale. It is rolled up until the player owns the castle.</summary>
public sealed class CastleBanner : Component
{
    /// <summary>Width and length of the cloth, and length of its pointed end, in metres.</summary>
    const float Width = .92f, Length = 2.0f, TipLength = .3f;

    /// <summary>Height of the pole, and radius of the rolled-up cloth, in metres.</summary>
    const float PoleHeight = 2.75f, RollRadius = .085f;

    /// <summary>Position of the banner in the 3D scene, beside the path to the castle.</summary>
    static readonly Vector3 position = new(2.75f, 0, -10);

    static readonly Material paint = Materials.Solid();
    static readonly Lazy<Mesh<SolidVertex>> pole = new(() => PageObjects.BuildMesh(BuildPole));
    static readonly Lazy<Mesh<SolidVertex>> cloth = new(() => PageObjects.BuildMesh(BuildCloth));
    static readonly Lazy<Mesh<SolidVertex>> roll = new(() => PageObjects.BuildMesh(BuildRoll));

    Model3D hanging = null!, rolled = null!;

    public static CastleBanner AddTo(PlaceView page) => PageObjects.Add(page, position).Add<CastleBanner>();

    /// <summary>Visible fraction of the banner, from 0 (rolled up) to 1 (completely unrolled).</summary>
    public float Unrolled
    {
        set
        {
            hanging.Scale = new(1, Math.Max(value, .01f), 1);
            rolled.Position = new(0, PoleHeight - (Length - TipLength) * value, .06f);
            rolled.Scale = new(1, 1.02f - value, 1.02f - value);
        }
    }

    protected override void Created()
    {
        Node.Add(new Model3D("pole", pole.Value, paint));
        hanging = Node.Add(new Model3D("cloth", cloth.Value, paint) { Position = new(0, PoleHeight, .05f) });
        rolled = Node.Add(new Model3D("roll", roll.Value, paint));
        Unrolled = 0;
    }

    public void Unroll() => World.Tweens.Number(Node, 0, 1, 1.1, down => Unrolled = down).With(Ease.OutBack);

    static void BuildPole(MeshBuilder m)
    {
        m.Pole("dark-wood", default, new(0, PoleHeight + .16f, 0), .045f, sides: 10);
        m.Ball("gold", new(0, PoleHeight + .22f, 0), .085f);
        m.Pole("dark-wood", new(-Width * .6f, PoleHeight, .05f), new(Width * .6f, PoleHeight, .05f), .032f, sides: 9);
        foreach (var side in (float[])[-1, 1]) m.Ball("gold", new(side * Width * .62f, PoleHeight, .05f), .055f);
    }

    static void BuildRoll(MeshBuilder m)
    {
        m.Pole("blue-cloth", new(-Width / 2, 0, 0), new(Width / 2, 0, 0), RollRadius, sides: 14);
        foreach (var side in (float[])[-1, 1])
            m.Pole("gold-thread", new(side * Width / 2, 0, 0), new(side * (Width / 2 - .05f), 0, 0), RollRadius * 1.03f, sides: 14);
    }

    /// <summary>Builds the mesh of the banner's cloth, which hangs down from the origin.</summary>
    static void BuildCloth(MeshBuilder m)
    {
        m.Plate("gold-thread", .014f, Shape(0));
        m.At(0, 0, .012f, 0, () => m.Plate("blue-cloth", .014f, Shape(.05f)));
        m.At(0, -Length * .42f, .03f, 0, () => Details.BuildStar(m, "gold", Width * .26f, .014f));

        static Vector2[] Shape(float rim) =>
        [
            new(-Width / 2 + rim, 0),
            new(-Width / 2 + rim, -Length + TipLength + rim * .6f),
            new(0, -Length + rim * 1.5f),
            new(Width / 2 - rim, -Length + TipLength + rim * .6f),
            new(Width / 2 - rim, 0),
        ];
    }
}
