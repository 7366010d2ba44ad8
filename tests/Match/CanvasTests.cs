namespace Vexillora.Match.Tests;

/// <summary>Which windows are seen, and what stands in them.</summary>
public class CanvasTests : Scene
{
    [Fact]
    public void Pictures()
    {
        Tell(Game(31, "WAR", "SELECTION"), 1);
        Assert.Equal("GameEngineV2Scene", Screen);
        Photo("selection");
        Tell("""{"type":"game","phase":"STATECHANGE","duration":2500}""", 1);
        Photo("banner");
        Tell("""{"type":"game","state":"END","phase":"RESULTS","duration":60000,"result":{"season_points":740,"daily_score":2,"points1":100,"points2":36,"points3":62.5,"points4":45.6,"points5":88}}""", 1);
        Photo("results");
    }
}
