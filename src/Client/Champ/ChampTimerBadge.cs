namespace Vexillora.Client.Champ;

/// <summary>
/// Badge that shows the state of the tournament that the player has joined, while he is on another screen. A click opens the tournament.
/// </summary>
public sealed class ChampTimerBadge : Component
{
    /// <summary>The badge swings during this many seconds before the tournament or its next round starts.</summary>
    const int SwingSeconds = 10;

    Element stateStart = null!, stateGame = null!, cloth = null!;

    protected override void Frame()
    {
        var own = Main.tournamentData;
        var state = own["state"].Text;
        if (state is "" or "end" or "close")
        {
            Node.SetActive(false);
            return;
        }
        if (state is not ("open" or "start" or "game")) return;
        stateStart.SetActive(state != "game");
        stateGame.SetActive(state == "game");
        if (state == "game")
        {
            stateGame.SetText("label", Lang.Get("champ_list_header").With("#c", own["steps"].Text));
            Swing(false);
            return;
        }
        stateStart.SetText("label", state == "open" ? Lang.Get("champ_info_1") : Lang.Get("champ_badge").With("#c", (own["steps"].Int + 1).ToString()));
        var next = own[state == "open" ? "start" : "next"].Long;
        var time = stateStart.Need<TimeCoundown>("TimeCountdown");
        time.targetTime = CoopUtil.GetTimeFromEpoch(next);
        time.bgGreen.SetActive(state == "open");
        time.bgRed.SetActive(state != "open");
        time.bgBrown.SetActive(false);
        Swing(CoopUtil.GetTimeDiff(next) is > 0 and <= SwingSeconds);
    }

    void Swing(bool isSwinging) => cloth.Rotation = isSwinging ? 4 * MathF.Sin((float)World.Time * 12) : 0;

    void OnClick() => Main.ChangeScene("ChampionshipScene");
}
