using Vexillora.Client.Core;
using Vexillora.Client.Match;
using Vexillora.Client.Net;

namespace Vexillora.Tour;

/// <summary>Matches as somebody plays them who looks around a lot.</summary>
static class MatchStops
{
    static GameState? Game => GameEngineV2Main.gameData;

    /// <summary>Alone on the server: the wait, robots, and the first land.</summary>
    public static void Match(Guide guide)
    {
        guide.ComeHome();
        ConnectionManager.SendStartGame(Main.GAMETYPES.COMP_SHORT_NORMAL, "", 0, 0, "");
        guide.Until("the wait", () => guide.IsOpen("chooseWaitOrBots"));
        guide.Photograph("Match-wait", 1);
        guide.Click("Panel2");
        Play(guide, "Match", "BASES/STATECHANGE", "BASES/CHANGES", "AREAS/GQANSWER", "AREAS/GQEVALUATE", "AREAS/SELECTION");
        Leave(guide);

        guide.Order("""{"do":"match","gametype":31,"seat":1,"script":"WAR/RUIN/FORTRESS/EASY"}""");
        Play(guide, "Match", "WAR/STATECHANGE", "WAR/SELECTION", "WAR/SHOWMARKER", "WAR/MCQANSWER", "WAR/MCQEVALUATE", "WAR/CHANGES");
        Leave(guide);

        guide.Order("""{"do":"match","gametype":31,"seat":1,"script":"DRAW/EASY"}""");
        guide.Until("the results", () =>
        {
            if (Game is { } game) Move(game);
            return guide.IsOpen("resultsWindow");
        }, TimeSpan.FromMinutes(1));
        guide.Photograph("Match-results", 2.5);
        Leave(guide);
    }

    public static void MassDuel(Guide guide)
    {
        guide.ComeHome();
        guide.Order("""{"do":"match","gametype":45,"robots":200,"host":true}""");
        guide.Until("the mass duel", () => guide.IsOpen("massHostStartWindow"));
        guide.Photograph("MassDuel-host", 2);
        guide.Click("HostStartBtn");
        guide.Until("the first question", () => Game is { phase: "GQREAD" });
        guide.Photograph("MassDuel-reading", 1);
        Leave(guide);

        guide.Order("""{"do":"match","gametype":45,"robots":200}""");
        guide.Until("the teams", () => guide.IsOpen("joinWindow"));
        guide.Photograph("MassDuel-teams", 2);
        guide.Click("joinValue1Btn");
        guide.Until("the team", () => guide.IsOpen("joinedWindow"));
        guide.Photograph("MassDuel-joined");
        Leave(guide);
    }

    /// <summary>Plays on and photographs these moments as they come.</summary>
    static void Play(Guide guide, string name, params List<string> moments)
    {
        guide.Until("all of " + string.Join(", ", moments), () =>
        {
            if (Game is not { } game) return false;
            if (moments.Remove($"{game.state}/{game.phase}")) guide.Photograph($"{name}-{game.state}-{game.phase}", Math.Min(1.2, game.duration / 2000));
            Move(game);
            return moments.Count == 0;
        }, TimeSpan.FromMinutes(2));
    }

    static void Move(GameState game)
    {
        if (GameEngineV2Main.myPlayer is not { action: true } me) return;
        me.action = false; // one move is enough
        if (game.phase == "SELECTION") ConnectionManager.SelectVXGameArea(1 + System.Numerics.BitOperations.TrailingZeroCount(game.available));
        if (game.phase == "MCQANSWER") ConnectionManager.SendVXGameAnswer(2);
        if (game.phase == "GQANSWER") ConnectionManager.SendVXGameGuess(1900, false);
    }

    static void Leave(Guide guide)
    {
        if (Game is { gamerule: "duel_massgame" }) ConnectionManager.SendMassGameKill();
        ConnectionManager.SendVXLeaveCommand();
        guide.Order("""{"do":"send","message":{"type":"info","info":"gameclosed"} }""");
        guide.Until("the end of the match", () => guide.Game.World.ActiveScene.Name != Main.MatchScene);
        guide.Wait(.5);
    }
}
