using System.Globalization;

namespace Vexillora.Client.Economy;

/// <summary>Developer window that changes today's matches, for testing how one is replaced. The changes aren't sent to the server.</summary>
[DeveloperScreen(IsWindow = true)]
public sealed class SetSavePointsDatas : Component
{
    const int Year2030 = 1911038514;

    static readonly (string Switch, Main.MyDataFlags64 Flag)[] used =
    [
        ("DAILY_FREE_VIP_SAVE_USED", Main.MyDataFlags64.DAILY_FREE_VIP_SAVE_USED),
        ("DAILY_FREE_CLAN_SAVE_USED", Main.MyDataFlags64.DAILY_FREE_CLAN_SAVE_USED),
    ];

    Element content = null!, rows = null!, offer = null!;
    Dropdown DAILY_SEASON_SAVES = null!;
    TextField daily_season_games = null!;

    static JsonValue Scores => Main.myData["scores"];

    IEnumerable<Element> Games => rows.Elements.Append(offer);

    protected override void FirstFrame()
    {
        foreach (var list in Node.GetAll<Dropdown>()) list.SelectedIndex = 0;
        foreach (var field in Node.GetAll<TextField>()) field.Value = "0";
        OnDropdownChanged();
        ApplySettings();
    }

    /// <summary>Shows the name of each selected game type, because the lists contain only numbers.</summary>
    void OnDropdownChanged()
    {
        foreach (var game in Games) game.SetText("Text", ((Main.GAMETYPES)Chosen(game, "type")).ToString().Replace('_', ' '));
    }

    static int Chosen(Element game, string list) => int.Parse(game.Need<Dropdown>(list).Value, CultureInfo.InvariantCulture);

    /// <summary>Returns the number in a text field, or the previous value if the text isn't a number.</summary>
    static int Number(TextField field, JsonValue before) => int.TryParse(field.Value, CultureInfo.InvariantCulture, out var number) ? number : before.Int;

    bool IsOn(string name) => Node.Need<Toggle>(name).On;

    /// <summary>Sets a field of the player's scores to an array with one value for each of the seven matches.</summary>
    void Set(string member, Func<Element, JsonValue, int> read) =>
        Scores[member] = JsonValue.Array([.. rows.Elements.Select((game, place) => (JsonValue)read(game, Scores[member][place]))]);

    void OnOkClick()
    {
        ApplySettings();
        HideInstance();
        if (World.ActiveScene.Name != nameof(SavePointsScene)) Main.ChangeScene("SavePointsScene");
    }

    void ApplySettings()
    {
        Set("daily_season_history", (game, before) => Number(game.Need<TextField>("points"), before));
        Set("daily_season_gtypes", (game, _) => Chosen(game, "type"));
        Set("daily_season_scores", (game, _) => Chosen(game, "result"));
        Scores["daily_season_offer"] = Number(offer.Need<TextField>("points"), Scores["daily_season_offer"]);
        Scores["daily_season_offer_type"] = Chosen(offer, "type");
        Scores["daily_season_offer_score"] = Chosen(offer, "result");
        Scores["daily_season_games"] = Number(daily_season_games, Scores["daily_season_games"]);
        WritePayers();
        Main.BroadcastToAll("SetSavePointsDatas_updated_test", "");
    }

    /// <summary>Applies the settings that decide how a replacement can be paid: past replacements, memberships, cards and gold.</summary>
    void WritePayers()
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
