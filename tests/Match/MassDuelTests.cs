/*
 * Each test gets a session from Gather, which starts a match with 200 robots and waits until the
 * client has its data, then acts through the buttons of the screen. Tests that go the whole way
 * end in PlayToTheEnd. Team 0 stands for having no team, which applies to spectators and to the
 * host.
 */
namespace Vexillora.Match.Tests;

/// <summary>Plays mass duels (matches between two large teams) as a member, as a spectator and as the host.</summary>
public class MassDuelTests
{
    static bool IsOpen(GameSession session, string name) => session.World.IsOpen(name);

    /// <summary>
    /// The caller owns the session and must dispose of it. The scene alone is not enough to wait
    /// for, since the tests read massGameData, which may come later.
    /// </summary>
    static GameSession Gather(bool host)
    {
        var session = new GameSession();
        session.RunTestOrder($$"""{"do":"match","userid":$me,"gametype":45,"robots":200,"host":{{(host ? "true" : "false")}}}""");
        session.WaitUntil(() => session.World.ActiveScene.Name == "GameEngineV2Scene" && GameEngineV2Main.massGameData is not null, "the mass duel");
        session.Wait(1);
        return session;
    }

    /// <summary>
    /// Plays to the results and leaves the match. The team is compared after every step, so a
    /// change in the middle of the match is noticed as well. At the results the host's view is open
    /// for members and spectators too, while the windows for joining are closed.
    /// </summary>
    static void PlayToTheEnd(GameSession session, int team)
    {
        session.Play(() => GameSession.Game is { state: "END", phase: "RESULTS" }, () => Assert.Equal(team, GameEngineV2Main.massGameData!.index));
        session.Wait(1);
        Assert.True(IsOpen(session, "duelMassgameHost"));
        Assert.False(IsOpen(session, "codeWindow") || IsOpen(session, "joinedWindow"));
        session.Click("CloseResults");
        session.WaitUntil(() => session.World.ActiveScene.Name != "GameEngineV2Scene", "the next screen");
    }

    /// <summary>
    /// The number serves both as part of the button's name and as the expected gpId and index.
    /// Without a host, the player starts the match with a button of her own.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void A_member_can_join_either_team_and_play_to_the_end(int team)
    {
        using var session = Gather(host: false);
        Assert.True(IsOpen(session, "joinWindow"));
        session.Click($"joinValue{team}Btn");
        session.WaitUntil(() => IsOpen(session, "joinedWindow"), "the team");
        Assert.False(IsOpen(session, "joinWindow"));
        Assert.Equal(team, GameEngineV2Main.myPlayer!.gpId);
        session.Click("noHostedOwnerStartBtn");
        PlayToTheEnd(session, team);
    }

    [Fact]
    public void A_player_without_a_team_watches_the_match()
    {
        using var session = Gather(host: false);
        // Closes the choice of teams without leaving the match; the next button opens it again.
        session.Click("leave");
        session.Click("joinWindowOpenBtn");
        Assert.True(IsOpen(session, "joinWindow"));
        session.Click("noHostedOwnerStartBtn");
        session.WaitUntil(() => GameSession.Game.state != "START", "the start");
        // Once the match has started, no team can be joined any more.
        Assert.False(IsOpen(session, "joinWindow") || IsOpen(session, "joinWindowOpenBtn"));
        PlayToTheEnd(session, 0);
    }

    /// <summary>
    /// The same button works in two stages, each confirmed with OK: a member first goes back to the
    /// choice of teams, and a player without a team goes home.
    /// </summary>
    [Fact]
    public void A_player_can_leave_his_team_and_then_the_match()
    {
        using var session = Gather(host: false);
        session.Click("joinValue1Btn");
        session.WaitUntil(() => IsOpen(session, "joinedWindow"), "the team");
        session.Click("massLeaveBtn");
        session.Click("OK_BTN");
        session.WaitUntil(() => IsOpen(session, "joinWindow"), "the choice");
        session.Click("massLeaveBtn");
        session.Click("OK_BTN");
        session.WaitUntil(() => session.World.ActiveScene.Name == "HomeScene", "home");
    }

    [Fact]
    public void A_host_can_end_the_match_for_all()
    {
        using var session = Gather(host: true);
        session.Click("massCloseBtn");
        session.Click("OK_BTN");
        session.WaitUntil(() => session.World.ActiveScene.Name == "HomeScene", "home");
    }

    [Fact]
    public void A_host_can_run_the_whole_match()
    {
        using var session = Gather(host: true);
        Assert.True(IsOpen(session, "hostWindow") && IsOpen(session, "massHostStartWindow"));
        // A host is offered neither a team nor the start button of matches without a host.
        Assert.False(IsOpen(session, "joinWindow") || IsOpen(session, "noHostedOwnerStartBtn"));
        session.Click("HostStartBtn");
        PlayToTheEnd(session, 0);
    }
}
