namespace Vexillora.Client.Champ;

/// <summary>Reads names, flags, maps and icons from the server's description of a tournament.</summary>
public static class Tournament
{
    public const int DuelMassgame = (int)Main.GAMETYPES.DUEL_MASSGAME;

    /// <summary>Icon of each kind of match, by the first digit of its game type.</summary>
    static readonly Dictionary<char, string> ruleIcons = new() { ['1'] = "rules/coop", ['2'] = "rules/long", ['3'] = "rules/short", ['4'] = "rules/duel" };

    /// <summary>
    /// Returns the first digit of the tournament's game type, which stands for the kind of match: 1 cooperative, 2 long, 3 short, 4 duel.
    /// </summary>
    public static char GetRuleDigit(JsonValue record) => record["gametype"].Text.FirstOrDefault('0');
    public static string GetRuleIcon(JsonValue record) => ruleIcons.GetValueOrDefault(GetRuleDigit(record), "");

    /// <summary>Returns a text from the server, or its translation if it has the form "lang:key".</summary>
    public static string Translate(string text) => text.Contains("lang:") ? Lang.Get(text.Replace("lang:", "")) : text;

    /// <summary>Returns the name of the tournament, or of its question list if it has a special one.</summary>
    public static string GetTitle(JsonValue record) => Translate(record[record["qlistid"].Int < 1 ? "name" : "qlistname"].Text);

    /// <summary>
    /// Returns the id of the language whose flag is shown, such as "hu": the tournament's language, or the player's if the tournament is for all
    /// languages.
    /// </summary>
    public static string GetFlag(JsonValue record) => record["lang"].Int == 0 ? Lang.langId : Lang.GetLangIdString(record["lang"].Int);

    /// <summary>Returns the language whose map is used: the tournament's, or the player's if the tournament is for all languages.</summary>
    public static string GetMapLanguage(JsonValue record)
    {
        var language = record["lang"].Int;
        if (language == 0) language = Main.myData["langid"].Int;
        return Lang.GetLangIdString(language).ToLowerInvariant();
    }

    /// <summary>
    /// Returns the name of the tournament's map: "random" for duels, "fantasy" for cooperative matches, otherwise a language id such as "hu".
    /// </summary>
    public static string GetMap(JsonValue record) => GetRuleDigit(record) switch { '4' => "random", '1' => "fantasy", _ => GetMapLanguage(record) };

    /// <summary>
    /// Returns the name of the picture for a map. It is the map's name, but "wd" (the world) for English ("xe") and Latin American Spanish ("xs").
    /// </summary>
    public static string GetMapArtwork(string map) => map is "xe" or "xs" ? "wd" : map;
}

/// <summary>Header of a tournament's page: map, kind of match, name and language.</summary>
public sealed class TournamentHeader : Component
{
    JsonValue record = JsonValue.Missing;

    public void Draw(JsonValue record, bool hasMap = true)
    {
        this.record = record;
        var map = Tournament.GetMap(record);
        Node.Show("BG", !record["dragon_order"].Bool);
        Node.Show("BG_VIP", record["dragon_order"].Bool);
        Node.SetText("name", Tournament.GetTitle(record));
        Node.Show("Info", record["qlistdesc"].Text != "");
        Node.Need<Flags>("Flags").Draw(Tournament.GetFlag(record));
        Node.Show("Map", hasMap);
        Node.Need<Art>("Map/Land").Data = Tournament.GetMapArtwork(map);
        Node.Show("Map/half", map is not ("fantasy" or "random"));
        Node.Need<Flags>("Map/half").Draw(map);
        Node.Show("GameType/Rule", Tournament.GetRuleIcon(record) != "");
        Node.Need<Icon>("GameType/Rule").IconName = Tournament.GetRuleIcon(record);
        Node.Show("GameType/45", record["gametype"].Int == Tournament.DuelMassgame);
    }

    void OpenDescription() => ChampDescWindow.Open(record);
}

/// <summary>Shows a tournament's number of players and rounds, allowed boosters (cards for use in matches) and question topics.</summary>
public sealed class TournamentProperties : Component
{
    const float UnavailableOpacity = .2f;

    /// <summary>Number of kinds of booster (cards for use in matches).</summary>
    const int BoosterCount = 6;

    /// <summary>Number of question topics.</summary>
    const int TopicCount = 10;

    /// <summary>Shows the properties of a tournament. "rounds" is the text for the number of rounds.</summary>
    public void Draw(JsonValue record, string rounds)
    {
        Node.SetText("members text", record["min_users"].Text + "-" + record["max_users"].Text);
        Node.SetText("turns text", rounds);
        var boosters = record["boosters"].Int;
        var topics = record["themes"].Int;
        Node.SetText("boosters text", Lang.Get(boosters == 0 ? "champ_no_boosters" : "Start_select_help_boosters"));
        Node.SetText("topics text", Lang.Get(topics == (1 << TopicCount) - 1 ? "champ_all_topics" : "champ_topics"));
        for (var k = 0; k < BoosterCount; k++) Node.Show($"c{k}/no", (boosters >> k & 1) == 0);
        for (var n = 1; n <= TopicCount; n++) Node.Need<Element>($"STAT{n}/naicon").Opacity = (topics >> n - 1 & 1) == 1 ? 1 : UnavailableOpacity;
        Node.Need<Element>("private").Opacity = record["private_questions"].Int == 0 ? UnavailableOpacity : 1;
    }
}

/// <summary>Window that describes a tournament's question list.</summary>
public sealed class ChampDescWindow : Component
{
    public JsonValue champData = JsonValue.Missing;

    Text text = null!;

    public static void Open(JsonValue record)
    {
        if (GameClient.Layouts.MakeScene(nameof(ChampDescWindow)) is not [var window]) return;
        window.Get<ChampDescWindow>()!.champData = record;
        World.Current.ActiveScene.Root.Add(window);
    }

    protected override void Created() => Draw();

    void Draw()
    {
        if (champData["qlistdesc"].Text == "") OnOkBtnClick();
        else text.Value = Tournament.Translate(champData["qlistdesc"].Text);
    }

    void OnOkBtnClick() => Node.Destroy();
}
