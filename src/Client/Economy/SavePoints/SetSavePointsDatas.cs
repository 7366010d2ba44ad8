using System.Globalization;

namespace Vexillora.Client.Economy;

/// <summary>
/// Developer window for testing how a better match replaces one of the seven that count today. It changes today's matches only in this client, not on
/// the server.
/// </summary>
[DeveloperScreen(IsWindow = true)]
public sealed class SetSavePointsDatas : Component
{
    /// <summary>
    /// Unix time in the year 2030. Until then, a player can replace one of the day's seven counted matches for free if a developer switches this on
    /// here.
    /// </summary>
    const int Year2030 = 1911038514;

    /// <summary>
    /// Names of the switches that mark the free replacement of one of today's seven counted matches as already used, with the flags that they set in
    /// the player's data.
    /// </summary>
    static readonly (string Switch, Main.MyDataFlags64 Flag)[] used =
    [
        ("DAILY_FREE_VIP_SAVE_USED", Main.MyDataFlags64.DAILY_FREE_VIP_SAVE_USED),
        ("DAILY_FREE_CLAN_SAVE_USED", Main.MyDataFlags64.DAILY_FREE_CLAN_SAVE_USED),
    ];

    Element content = null!, rows = null!, offer = null!;
    Dropdown DAILY_SEASON_SAVES = null!;
    TextField daily_season_games = null!;

    static JsonValue Scores => Main.myData["scores"];

    /// <summary>Elements for the seven matches that count today, and for the new match that can replace one of them.</summary>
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

    /// <summary>
    /// Sets the array "member" in the player's scores, which has a value for each of today's seven matches. "read" receives a match's row in this
    /// window and its previous value, and returns the new one.
    /// </summary>
    void SetScores(string member, Func<Element, JsonValue, int> read) =>
        Scores[member] = JsonValue.Array([.. rows.Elements.Select((game, index) => (JsonValue)read(game, Scores[member][index]))]);

    void OnOkClick()
    {
        ApplySettings();
        HideInstance();
        if (World.ActiveScene.Name != nameof(SavePointsScene)) Main.ChangeScene("SavePointsScene");
    }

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
    /// Applies the settings that decide how the player can pay for replacing one of today's seven counted matches: how often he has done so today,
    /// and whether it is free.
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
