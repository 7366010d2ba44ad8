namespace Vexillora.Client.Match;

/// <summary>
/// Part of UICanvas for mass duels (matches of two teams that vote): the choice of a team, the host's controls, and the code to join.
/// </summary>
public sealed partial class UICanvas
{
    /// <summary>
    /// "massGameSpec" contains the buttons to leave a mass duel (a match of two large teams), or to end it if the player is the host. "codeWindow"
    /// shows the code with which players join.
    /// </summary>
    public Element massGameSpec = null!, massLeaveBtn = null!, massCloseBtn = null!, codeWindow = null!;
    /// <summary>Buttons to choose a team, to continue the match (for the host), and to start a match that has no host (for its creator).</summary>
    public Element joinWindowOpenBtn = null!, massGameStepBtn = null!, noHostedOwnerStartBtn = null!;
    public UICanvasMassgameJoinWindow joinWindow = null!;
    public UICanvasMassgameJoinedWindow joinedWindow = null!;
    public UICanvasMassgameHostWindow hostWindow = null!;

    Element JoinButton(int team) => joinWindow.Node.Need<Element>($"joinValue{team}Btn");

    /// <summary>Shows the windows and buttons that only mass duels (matches of two teams that vote) have.</summary>
    void DrawMassGame(GameState game)
    {
        Show(massGameSpec);
        // A mass duel is long. Players who have joined the wrong team, or only watch, can leave it at any time except during questions.
        var canLeave = game.state != "END" && !game.IsQuestion && !leaveBtn.ActiveSelf && !closeBtn.ActiveSelf;
        massLeaveBtn.SetActive(canLeave && !IsHost);
        massCloseBtn.SetActive(canLeave && IsHost);
        var isMember = Mass is { index: >= 1, host: false };
        var isGuest = Mass is { index: <= 0, host: false };
        hostWindow.Node.SetActive(IsHost);
        massGameStepBtn.SetActive(IsHost && Mass!.action);
        joinedWindow.Node.SetActive(isMember && (game.state, game.phase) is ("START", "INIT") or ("BASES", "STATECHANGE"));
        if (joinedWindow.Node.ActiveSelf) joinedWindow.ShowTeam(Mass!.index);

        if (isMember) Show(join: false, reopen: false);
        if (isGuest) DrawChoiceOfTeam(game);
        DrawCode(game);
        noHostedOwnerStartBtn.SetActive(Mass is { owner: true } && !game.hosted && game.state == "START");

        if (game.state == "END")
        {
            joinedWindow.Node.SetActive(false);
            codeWindow.SetActive(false);
        }
        if (game.state == "END" || IsHost) Show(join: false, reopen: false);
        if (IsHost) noHostedOwnerStartBtn.SetActive(false);
    }

    /// <summary>Shows or hides the window for choosing a team ("join"), and the button that opens it again ("reopen").</summary>
    void Show(bool join, bool reopen)
    {
        joinWindow.Node.SetActive(join);
        joinWindowOpenBtn.SetActive(reopen);
    }

    void DrawChoiceOfTeam(GameState game)
    {
        Show(join: game.state == "START", reopen: false); // nobody can join a team after the start
        JoinButton(0).SetActive(false);
        for (var team = 1; team <= 2; team++)
        {
            // One player against all others: nobody can join his team.
            var isTaken = team == 1 && game.solo;
            JoinButton(team).SetActive(true);
            JoinButton(team).Get<Button>()!.Enabled = !isTaken;
            JoinButton(team).Show("SoloLockIcon", isTaken);
        }
        if (Mass!.joined >= 1) Show(join: false, reopen: false);
    }

    void DrawCode(GameState game)
    {
        codeWindow.SetText("Text", game.code.ToString());
        if (Mass is null || game.IsQuestion || game.phase == "RESULTS") codeWindow.SetActive(false);
        else if (!joinWindow.Node.ActiveSelf) codeWindow.SetActive(true);
    }

    public void OnMassgameStartBtnClick() => ConnectionManager.SendMassGameStart();
    public void OnJoinWindowOpenBtnClick() => Show(join: true, reopen: false);
    /// <summary>
    /// Ends the current step of a mass duel, such as reading the question out. Only the host, who leads the match, has this button.
    /// </summary>
    void Massgame_step() => GameEngineV2Main.Massgame_step();
    public void CloseJoinWindow() => Show(join: false, reopen: true);
}
