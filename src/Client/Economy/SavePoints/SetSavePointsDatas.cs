using System.Globalization;

namespace Vexillora.Client.Economy;

/// <summary>
/// Developer window that fills the screen <see cref="SavePointsScene"/> with test data. The data stays in this client and doesn't reach the server.
/// </summary>
[DeveloperScreen(IsWindow = true)]
public sealed class SetSavePointsDatas : Component
{
    /// <summary>A Unix time in the year 2030, until which simulated memberships and benefits are valid.</summary>
    const int Year2030 = 1911038514;

    /// <summary>
    /// Switches of this window, and the flag in the player's data that each sets. A flag means that he has already used a free offer today.
    /// </summary>
    static readonly (string Switch, Main.MyDataFlags64 Flag)[] used =
    [
        ("DAILY_FREE_VIP_SAVE_USED", Main.MyDataFlags64.DAILY_FREE_VIP_SAVE_USED),
        ("DAILY_FREE_CLAN_SAVE_USED", Main.MyDataFlags64.DAILY_FREE_CLAN_SAVE_USED),
    ];

    Element content = null!, rows = null!, offer = null!;
    /// <summary>Drop-down list for test data: how often the player has already paid today. The next price depends on it.</summary>
    Dropdown DAILY_SEASON_SAVES = null!;
    /// <summary>Text field for test data: the number of matches that already count today.</summary>
    TextField daily_season_games = null!;

    static JsonValue Scores => Main.myData["scores"];

    /// <summary>
    /// Rows with input fields: one for each of the seven matches in today's score, and one for the new match that can replace one of them.
    /// </summary>
    IEnumerable<Element> Games => rows.Elements.Append(offer);

    protected override void FirstFrame()
    {
        foreach (var list in Node.GetAll<Dropdown>()) list.SelectedIndex = 0;
        foreach (var field in Node.GetAll<TextField>()) field.Value = "0";
        OnDropdownChanged();
        ApplySettings();
    }

    /// <summary>Shows the names of the selected game types, because the drop-down lists contain only their numbers.</summary>
    void OnDropdownChanged()
    {
        foreach (var game in Games) game.SetText("Text", ((Main.GAMETYPES)GetSelected(game, "type")).ToString().Replace('_', ' '));
    }

    static int GetSelected(Element game, string list) => int.Parse(game.Need<Dropdown>(list).Value, CultureInfo.InvariantCulture);

    /// <summary>Returns the number in a text field, or the previous value if the text isn't a number.</summary>
    static int ReadNumber(TextField field, JsonValue before) => int.TryParse(field.Value, CultureInfo.InvariantCulture, out var number) ? number : before.Int;

    bool IsOn(string name) => Node.Need<Toggle>(name).IsOn;

    /// <summary>Changes one value of each match in today's score, such as its points.</summary>
    /// <param name="member">Name of the array with these values in the player's data, such as "daily_season_history" (points).</param>
    /// <param name="read">Returns a match's new value. The arguments are the match's row in this window, and the previous value.</param>
    void SetScores(string member, Func<Element, JsonValue, int> read) =>
        Scores[member] = JsonValue.Array([.. rows.Elements.Select((game, index) => (JsonValue)read(game, Scores[member][index]))]);

    /// <summary>Applies the changes, closes the window, and opens the screen that is being tested.</summary>
    void OnOkClick()
    {
        ApplySettings();
        HideInstance();
        if (World.ActiveScene.Name != nameof(SavePointsScene)) Main.ChangeScene("SavePointsScene");
    }

    /// <summary>Writes the matches and scores from this window to the player's data, and redraws the screen that is being tested.</summary>
    void ApplySettings()
    {
        SetScores("daily_season_history", (game, before) => ReadNumber(game.Need<TextField>("points"), before));
        SetScores("daily_season_gtypes", (game, _) => GetSelected(game, "type"));
        SetScores("daily_season_scores", (game, _) => GetSelected(game, "result"));
        Scores["daily_season_offer"] = ReadNumber(offer.Need<TextField>("points"), Scores["daily_season_offer"]);
        Scores["daily_season_offer_type"] = GetSelected(offer, "type");
        Scores["daily_season_offer_score"] = GetSelected(offer, "result");
        Scores["daily_season_games"] = ReadNumber(daily_season_games, Scores["daily_season_games"]);
        ApplyPaymentSettings();
        Main.BroadcastToAll("SetSavePointsDatas_updated_test", "");
    }

    /// <summary>
    /// Applies the test data on which the price depends: how often the player has already paid today, and whether he has a free offer.
    /// </summary>
    void ApplyPaymentSettings()
    {
        Scores["daily_season_saves"] = Math.Max(0, DAILY_SEASON_SAVES.SelectedIndex);
        Main.myData["vip_expire"] = IsOn("IS_VIP") ? Year2030 : 0;
        Main.myData["boosters"]["fh_save"] = IsOn("FH_SAVE") ? Year2030 : 0;
        var flags = Main.myData["flags64"].Long;
        foreach (var (name, flag) in used) flags = IsOn(name) ? flags | (long)flag : flags & ~(long)flag;
        Main.myData["flags64"] = flags;
    }

    void HideInstance() => content.SetActive(false);
}
