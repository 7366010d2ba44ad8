using Vexillora.Client.Core;
using Vexillora.Client.Match;
using Vexillora.Client.Net;

namespace Vexillora.Tour;

/// <summary>Plays matches and takes screenshots of their phases and results.</summary>
static class MatchStops
{
    static GameState? Game => GameEngineV2Main.gameData;

    /// <summary>Takes screenshots of the wait for opponents, of a match's phases, and of its results.</summary>
    public static void Match(Guide guide)
    {
        guide.OpenHome();
        ConnectionManager.SendStartGame(Main.GAMETYPES.COMP_SHORT_NORMAL, "", 0, 0, "");
        guide.WaitUntil("the wait", () => guide.IsOpen("chooseWaitOrBots"));
        guide.TakeScreenshot("Match-wait", 1);
        guide.Click("Panel2");
        Play(guide, "Match", "BASES/STATECHANGE", "BASES/CHANGES", "AREAS/GQANSWER", "AREAS/GQEVALUATE", "AREAS/SELECTION");
        Leave(guide);

        guide.RunTestOrder("""{"do":"match","gametype":31,"seat":1,"script":"WAR/RUIN/FORTRESS/EASY"}""");
        Play(guide, "Match", "WAR/STATECHANGE", "WAR/SELECTION", "WAR/SHOWMARKER", "WAR/MCQANSWER", "WAR/MCQEVALUATE", "WAR/CHANGES");
        Leave(guide);

        guide.RunTestOrder("""{"do":"match","gametype":31,"seat":1,"script":"DRAW/EASY"}""");
        guide.WaitUntil("the results", () =>
        {
            if (Game is { } game) Move(game);
            return guide.IsOpen("resultsWindow");
        }, TimeSpan.FromMinutes(1));
        guide.TakeScreenshot("Match-results", 2.5);
        Leave(guide);
    }

    /// <summary>Takes screenshots of the results of different kinds of matches, in which the player comes first, second or third.</summary>
    public static void MatchEnd(Guide guide)
    {
        guide.OpenHome();
        End(guide, "victory", 31, place: 1, 3400, 2900, 1800);
        guide.WaitUntil("the advisor's word", () => guide.IsOpen("Prize"));
        guide.TakeScreenshot("MatchEnd-first-victory", 1.5);
        Leave(guide);
        foreach (var (name, gameType, place, mine, second, third) in ((string, int, int, int, int, int)[])
            [("second", 21, 2, 2900, 3400, 1800), ("castle-lost", 31, 3, 0, 5200, 1800), ("alliance", 11, 1, 2600, 2100, 3900), ("alliance-lost", 11, 2, 0, 2100, 6900),
                ("duel-lost", 41, 2, 2500, 2700, 0), ("practice", 33, 1, 3400, 2900, 1800), ("first", 99, 1, 3400, 2900, 1800), ("friends", 32, 1, 3400, 3400, 1800), ("tournament", 34, 1, 3400, 2900, 1800)])
        {
            End(guide, name, gameType, place, mine, second, third);
            Leave(guide);
        }
    }

    static void End(Guide guide, string name, int gameType, int place, int mine, int second, int third)
    {
        guide.RunTestOrder($$"""{"do":"match","gametype":{{gameType}},"seat":1,"script":"WAR/EASY"}""");
        var heard = "";
        guide.WaitUntil("the match", () =>
        {
            if (Game is { phase: "TUTORIAL" } game && game.tut_msg != heard)
            {
                heard = game.tut_msg;
                ConnectionManager.SendInGameTutorialStepData();
            }
            return Game is { phase: "SELECTION" };
        });
        int[] others = gameType / 10 == 1 ? [place, 3 - place] : place == 1 ? [2, 3] : place == 2 ? [1, 3] : [1, 2];
        var points = gameType == 34 ? 3 : place == 1 ? 740 : 310;
        if (gameType == 34) guide.ReceiveMessage(ChampStops.Running(round: 2, towers: 3));
        guide.RunTestOrder($$"""
            {"do":"send","message":{"type":"game","state":"END","phase":"RESULTS","duration":60000,"lord_attack":5,"lord_occupy":2,
            "p1":{"place":{{place}},"points":{{mine}},"mcq_asked":9,"mcq_good":8},"p2":{"place":{{others[0]}},"points":{{second}} },"p3":{"place":{{others[1]}},"points":{{third}} },
            "result":{"season_points":{{points}},"daily_score":{{(mine == 0 ? -1 : 3 - place)}},"points1":{{150 - 50 * place}},"points2":4,"points3":88.9,"points4":41.9,"points5":67} } }
            """);
        guide.WaitUntil("the results", () => guide.IsOpen("resultsWindow"));
        if (name == "friends") ConnectionManager.SendEmoteMsg("Well played! Shall we meet again tomorrow evening?");
        guide.TakeScreenshot("MatchEnd-" + name, 1.9);
    }

    public static void MassDuel(Guide guide)
    {
        guide.OpenHome();
        guide.RunTestOrder("""{"do":"match","gametype":45,"robots":200,"host":true}""");
        guide.WaitUntil("the mass duel", () => guide.IsOpen("massHostStartWindow"));
        guide.TakeScreenshot("MassDuel-host", 2);
        guide.Click("HostStartBtn");
        guide.WaitUntil("the first question", () => Game is { phase: "GQREAD" });
        guide.TakeScreenshot("MassDuel-reading", 1);
        Leave(guide);

        guide.RunTestOrder("""{"do":"match","gametype":45,"robots":200}""");
        guide.WaitUntil("the teams", () => guide.IsOpen("joinWindow"));
        guide.TakeScreenshot("MassDuel-teams", 2);
        guide.Click("chatHubOpenBtn");
        guide.TakeScreenshot("MassDuel-chat", 1);
        guide.Click("chatCloseBtn");
        guide.Click("joinValue1Btn");
        guide.WaitUntil("the team", () => guide.IsOpen("joinedWindow"));
        guide.TakeScreenshot("MassDuel-joined");
        guide.RunTestOrder("""
            {"do":"send","message":{"type":"mass","index":1,"game":{"gametype":45,"state":"END","phase":"RESULTS","duration":60000,
            "p1":{"place":1,"points":5200,"toplist":{"teamplayer_name":"Greta","teamplayer_points":14,"mastermind_name":"Balint","mastermind_points":9,"sharpshooter_name":"Mira","sharpshooter_points":4} },
            "p2":{"place":2,"points":3100,"toplist":{"teamplayer_name":"Hugo","teamplayer_points":12,"mastermind_name":"Yara","mastermind_points":8,"sharpshooter_name":"Nils","sharpshooter_points":3} } } } }
            """);
        guide.WaitUntil("the results", () => guide.IsOpen("resultsWindow"));
        guide.TakeScreenshot("MassDuel-end", 2);
        Leave(guide);
    }

    /// <summary>Plays the match, and takes a screenshot when it reaches each of the given states, such as "WAR/SELECTION".</summary>
    static void Play(Guide guide, string name, params List<string> moments)
    {
        guide.WaitUntil("all of " + string.Join(", ", moments), () =>
        {
            if (Game is not { } game) return false;
            if (moments.Remove($"{game.state}/{game.phase}")) guide.TakeScreenshot($"{name}-{game.state}-{game.phase}", Math.Min(1.2, game.duration / 2000));
            Move(game);
            return moments.Count == 0;
        }, TimeSpan.FromMinutes(2));
    }

    static void Move(GameState game)
    {
        if (GameEngineV2Main.myPlayer is not { action: true } me) return;
        me.action = false; // otherwise the next frame would send the same move again
        if (game.phase == "SELECTION") ConnectionManager.SelectVXGameArea(1 + System.Numerics.BitOperations.TrailingZeroCount(game.available));
        if (game.phase == "MCQANSWER") ConnectionManager.SendVXGameAnswer(2);
        if (game.phase == "GQANSWER") ConnectionManager.SendVXGameGuess(1900, false);
    }

    static void Leave(Guide guide)
    {
        if (Game is { gamerule: "duel_massgame" }) ConnectionManager.SendMassGameKill();
        ConnectionManager.SendVXLeaveCommand();
        if (Game is { state: "END" }) ConnectionManager.SendVXCloseCommand();
        // late messages about this match must not open it again
        if (Game is { gamerule: not "duel_massgame" }) guide.WaitUntil("the way out", () => Game is null or { result.early_leave: true });
        guide.RunTestOrder("""{"do":"send","message":{"type":"info","info":"gameclosed"} }""");
        guide.WaitUntil("the end of the match", () => guide.Game.World.ActiveScene.Name != Main.MatchScene);
        guide.Wait(.5);
    }
}
