namespace Vexillora.Client.Places;

/// <summary>The 3D scene of <see cref="HeraldsWall"/>, seen between the banner on the left and the signpost on the right.</summary>
sealed class Lookout : HeraldsWall
{
    public override (string Name, Viewpoint Look)[] Views => [("road", new(new(5.7f, 3.4f, 5.2f), new(5.7f, 1.9f, -6), 40))];
}
