namespace Vexillora.Match.Tests;

/// <summary>Plays mass duels (matches between two large teams) as a member, as a spectator and as the host.</summary>
public class MassDuelTests
{
    static bool IsOpen(Evening evening, string name) => evening.World.IsOpen(name);

    static Evening Gather(bool host)
    {
        var evening = new Evening();
        evening.Order($$"""{"do":"match","userid":$me,"gametype":45,"robots":200,"host":{{(host ? "true" : "false")}}}""");
        evening.Until(() => evening.World.ActiveScene.Name == "GameEngineV2Scene" && GameEngineV2Main.massGameData is not null, "the mass duel");
        evening.Wait(1);
        return evening;
    }

    static void PlayToTheEnd(Evening evening, int team)
    {
        evening.Play(() => Evening.Game is { state: "END", phase: "RESULTS" }, () => Assert.Equal(team, GameEngineV2Main.massGameData!.index));
        evening.Wait(1);
        Assert.True(IsOpen(evening, "duelMassgameHost"));
        Assert.False(IsOpen(evening, "codeWindow") || IsOpen(evening, "joinedWindow"));
        evening.Click("CloseResults");
        evening.Until(() => evening.World.ActiveScene.Name != "GameEngineV2Scene", "the next screen");
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void A_member_joins_a_team_starts_his_own_game_and_fights(int team)
    {
        using var evening = Gather(host: false);
        Assert.True(IsOpen(evening, "joinWindow"));
        evening.Click($"joinValue{team}Btn");
        evening.Until(() => IsOpen(evening, "joinedWindow"), "the team");
        Assert.False(IsOpen(evening, "joinWindow"));
        Assert.Equal(team, GameEngineV2Main.myPlayer!.gpId);
        evening.Click("noHostedOwnerStartBtn");
        PlayToTheEnd(evening, team);
    }

    [Fact]
    public void Who_joins_no_team_watches()
    {
        using var evening = Gather(host: false);
        evening.Click("leave");
        Assert.True(IsOpen(evening, "joinWindowOpenBtn"));
        evening.Click("noHostedOwnerStartBtn");
        PlayToTheEnd(evening, 0);
    }

    [Fact]
    public void The_wrong_team_can_be_left_and_so_can_the_match()
    {
        using var evening = Gather(host: false);
        evening.Click("joinValue1Btn");
        evening.Until(() => IsOpen(evening, "joinedWindow"), "the team");
        evening.Click("massLeaveBtn");
        evening.Click("OK_BTN");
        evening.Until(() => IsOpen(evening, "joinWindow"), "the choice");
        evening.Click("massLeaveBtn");
        evening.Click("OK_BTN");
        evening.Until(() => evening.World.ActiveScene.Name == "HomeScene", "home");
    }

    [Fact]
    public void A_host_can_end_the_match_for_all()
    {
        using var evening = Gather(host: true);
        evening.Click("massCloseBtn");
        evening.Click("OK_BTN");
        evening.Until(() => evening.World.ActiveScene.Name == "HomeScene", "home");
    }

    [Fact]
    public void A_host_leads_step_by_step()
    {
        using var evening = Gather(host: true);
        Assert.True(IsOpen(evening, "hostWindow") && IsOpen(evening, "massHostStartWindow"));
        Assert.False(IsOpen(evening, "joinWindow") || IsOpen(evening, "noHostedOwnerStartBtn"));
        evening.Click("HostStartBtn");
        PlayToTheEnd(evening, 0);
    }
}
