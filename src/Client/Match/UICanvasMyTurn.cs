namespace Vexillora.Client.Match;

/// <summary>Bar with the time left for a player to choose an area. It restarts whenever it is shown.</summary>
public sealed class UICanvasMyTurn : Component
{
    const string LineTween = "MyTurnTimerTween", ColorTween = "MyTurnTimerColor";

    Bar Line => Node.Need<Bar>("Timer/Line");

    protected override void Shown() => Draw();
    protected override void Hidden() => CountdownBar.Stop(Node, LineTween, ColorTween);

    public void Draw()
    {
        if (GameEngineV2Main.gameData is { } game) CountdownBar.Run(Line, game.Seconds, LineTween, ColorTween);
    }
}
