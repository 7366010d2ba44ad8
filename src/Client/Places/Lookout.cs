namespace Vexillora.Client.Places;

/// <summary>Variant of the 3D scene <see cref="HeraldsWall"/> whose camera looks at the land between the banner and the signpost.</summary>
sealed class Lookout : HeraldsWall
{
    public override (string Name, Viewpoint Look)[] Views => [("road", new(new(5.7f, 3.4f, 5.2f), new(5.7f, 1.9f, -6), 40))];

    protected override float[] Towers => []; // the one in the middle would hide the landscape
}
