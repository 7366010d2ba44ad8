using System.Globalization;

namespace Vexillora.Client.Core;

/// <summary>A new season begins.</summary>
public sealed class SeasonOpenScene : Component
{
    Text Title = null!, Dates = null!;

    [Replies] static readonly Dictionary<string, ReplyRule> replies = new() { ["season_open"] = new() { OtherError = Acts.Sentence } };

    [Told("season_open")]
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

    void GoOn()
    {
        ConnectionManager.SendSeasonOpen(Main.seasonOpenData["id"].Int);
        Main.ChangeScene("HomeScene");
    }
}

static class Season
{
    /// <summary>The last digit of the season's id is its week.</summary>
    public static string Number => (Main.myData["scores"]["season_id"].Int / 10).ToString(CultureInfo.InvariantCulture);

    /// <summary>Day and month, as the player's language writes them.</summary>
    public static string Day(int epoch) => CoopUtil.GetTimeFromEpoch(epoch).ToString("m", Lang.Culture);
}
