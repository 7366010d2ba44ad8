using System.Globalization;

namespace Vexillora.Client.Core;

/// <summary>Screen at the start of a season, with its first and last day.</summary>
public sealed class SeasonOpenScene : Component
{
    Text Title = null!, Dates = null!;

    [Replies] static readonly Dictionary<string, ReplyRule> replies = new() { ["season_open"] = new() { OtherError = ReplyActions.ShowError } };

    [HandlesMessage("season_open")]
    static void Open(JsonValue message)
    {
        if (message["typeid"] != "SEASON_OPEN") return;
        Main.seasonOpenData = message;
        Main.ChangeScene(nameof(SeasonOpenScene));
    }

    protected override void Created()
    {
        Title.Value = Lang.Get("season_open_title").With("$num", Season.Number);
        Dates.Value = $"{Season.Day(CoopUtil.GetSeasonStart())} – {Season.Day(CoopUtil.GetSeasonEnd())}";
    }

    void Continue()
    {
        ConnectionManager.SendSeasonOpen(Main.seasonOpenData["id"].Int);
        Main.ChangeScene("HomeScene");
    }
}

/// <summary>Formats the number and the dates of a season for display.</summary>
static class Season
{
    /// <summary>Number of the current season: its id without the last digit, which is the week.</summary>
    public static string Number => (Main.myData["scores"]["season_id"].Int / 10).ToString(CultureInfo.InvariantCulture);

    /// <summary>Formats the day and month of a Unix time in the player's language.</summary>
    public static string Day(int epoch) => CoopUtil.GetTimeFromEpoch(epoch).ToString("m", Lang.Culture);
}
