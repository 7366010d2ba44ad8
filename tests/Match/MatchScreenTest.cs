namespace Vexillora.Match.Tests;

/// <summary>Base class for tests of the match screen without a server. The test sends the server's messages.</summary>
public abstract class MatchScreenTest : ClientTest
{
    protected const int Me = 2001;

    protected MatchScreenTest()
    {
        Main.myData = JsonValue.Parse(
            $$$"""{"userid":{{{Me}}},"name":"Rowena Ashdown","soldier":9,"clanid":4,"question_marking":0,"flags64":0,"scores":{"daily_short_score":3,"daily_season_history":[740,490,0,0,0,0,0],"daily_season_gtypes":[31,11,0,0,0,0,0],"daily_season_scores":[102,101,0,0,0,0,0],"daily_season_points":1230,"season_bonus":20} }""");
        GameEngineV2Main.myPlayer = null;
    }

    /// <summary>Returns the first message of a match, with default values. The JSON in "more" is added to it.</summary>
    /// <param name="gametype">Type of the match, such as 31 (short) or 41 (duel); see <see cref="Main.GAMETYPES"/>.</param>
    /// <param name="state">Stage of the match, such as "WAR"; see <see cref="GameState.state"/>.</param>
    /// <param name="phase">Step of a turn, such as "SELECTION" (an area is chosen).</param>
    protected static string MakeFirstMessage(int gametype, string state, string phase, string more = "") => $$$"""
        {"type":"game","gametype":{{{gametype}}},"gamerule":"short","gameid":501,"mapid":"CZ","state":"{{{state}}}","phase":"{{{phase}}}","round":2,"turn":1,"duration":9000,
        "order":"123231312123","areas":"C3F94343C3C34379838343434383B9","available":25377,"boosters":"","question":{"question":"?","theme":4,"flags":0},
        "p1":{"userid":{{{Me}}},"name":"Rowena Ashdown","langid":1,"soldier":9,"clanid":4,"clanname":"Order of the Heron","clanshield":"0102030040100","clanbest":700000,"points":3400,"boosters":"111111","vip_expire":2000000000,"season_best":41000,"season_points":9000,"mcq_asked":7,"mcq_good":5,"gq_asked":6,"gq_hit":1,"gq_win":3,"action":true,"place":1},
        "p2":{"userid":2002,"name":"Baldwin the Bold","langid":3,"soldier":12,"clanid":5,"clanname":"Night Watch","clanshield":"0304020120300","points":2900,"boosters":"111120","season_best":88000,"place":2},
        "p3":{"userid":93,"name":"","langid":2,"soldier":3,"points":1800,"boosters":"000000","place":3}{{{more}}}}
        """;

    protected void ReceiveAndWait(string message, double wait = .3)
    {
        ReceiveMessage(message);
        Wait(wait);
    }
}
