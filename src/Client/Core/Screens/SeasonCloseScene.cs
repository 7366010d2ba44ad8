namespace Vexillora.Client.Core;

/// <summary>Screen at the end of a season, with the player's points, level and reward.</summary>
public sealed class SeasonCloseScene : Component
{
    /// <summary>Icon names of the rewards whose icon has a different name, such as "coin" for "gold".</summary>
    static readonly Dictionary<string, string> iconNames = new() { ["gold"] = "coin" };

    Text Title = null!, Points = null!;
    ShieldLvL Level = null!;
    Element Gains = null!, GainList = null!;

    [Replies] static readonly Dictionary<string, ReplyRule> replies = new() { ["season_close"] = new() { OtherError = ReplyActions.ShowError } };

    [HandlesMessage("season_close")]
    static void Open(JsonValue message)
    {
        if (message["typeid"] != "SEASON_CLOSE") return;
        Main.seasonCloseData = message;
        Main.ChangeScene(nameof(SeasonCloseScene));
    }

    protected override void Created()
    {
        var data = Main.seasonCloseData;
        var points = (data["points"].Exists ? data["points"] : Main.myData["scores"]["season_points"]).Int;
        Title.Value = Lang.Get("season_close_title").With("$num", Season.Number);
        Points.Value = Lang.Get("season_close_points").With("$num", CoopUtil.FormatNumbers(points));
        Level.Draw(points);
        // Kinds and amounts, such as "gold:2000,ruby:3".
        var gains = data["reward"].Text.Split(',').Select(part => part.Split(':')).Where(part => part.Length == 2).ToList();
        Gains.SetActive(gains.Count > 0);
        GainList.Fill("gain", gains, (row, gain) =>
        {
            row.Need<Icon>("Sign").IconName = iconNames.GetValueOrDefault(gain[0], gain[0]);
            row.SetText("Amount", gain[1]);
        });
        SoundManager.FadeMusic(null); // the end of a season has its own tune
        SoundManager.Play(SoundManager.instance.szezonzaras_zene_fx);
    }

    /// <summary>
    /// Ignores clicks and keys while the transition effect still covers the screen, so that a click meant for the previous screen doesn't close this
    /// one.
    /// </summary>
    protected override void Frame()
    {
        if (Main.instance.sceneTransition.IsCovering) GameClient.Interface.IgnoreInputBriefly();
    }

    void Continue()
    {
        ConnectionManager.SendSeasonClose(Main.seasonCloseData["id"].Int);
        Main.ChangeScene("HomeScene");
    }
}
