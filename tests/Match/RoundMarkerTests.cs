namespace Vexillora.Match.Tests;

/// <summary>The strip that tells stage, round and turn.</summary>
public class RoundMarkerTests : Questions
{
    [Fact]
    public void Pictures()
    {
        foreach (var (width, height, name) in new[] { (1280, 720, "wide"), (1024, 768, "4x3"), (1680, 720, "21x9") })
        {
            Ui.Resize(width, height);
            Tell(Game(31, "WAR", "SELECTION"), 1);
            Photo($"strip-{name}", width, height);
            Ui.Resize(width, height);
            Tell("""{"type":"game","gametype":21,"state":"WAR","round":5,"turn":2,"order":"123231312123231312123"}""", 1);
            Photo($"strip-long-{name}", width, height);
        }
    }
}
