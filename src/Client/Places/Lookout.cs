namespace Vexillora.Client.Places;

/// <summary>The same wall a little further on, where nothing stands between the battlements and the road.</summary>
sealed class Lookout : HeraldsWall
{
    public override (string Name, Outlook Look)[] Views => [("road", new(new(5.7f, 3.4f, 5.2f), new(5.7f, 1.9f, -6), 40))];
}
