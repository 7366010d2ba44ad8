using Vexillora.Client.Map;

namespace Vexillora.Client.Match;

/// <summary>Part of UICanvas that shows notices over the map, such as that it is the player's turn, or that a castle has fallen.</summary>
public sealed partial class UICanvas
{
    public UICanvasCallout callout = null!;

    /// <summary>
    /// Stage and turn of the match at the last update. When they change, a notice can appear, such as that it is the player's turn.
    /// </summary>
    (string State, string Phase, int Round, int Turn, bool IsMine) last = ("", "", 0, 0, false);

    /// <summary>State of all areas after the previous message, to notice which castles have fallen.</summary>
    string previousAreas = "";

    /// <summary>Seat number of the player who has won the land on which a gift (a booster card) lay; 0 if nobody has.</summary>
    int giftFinder;

    /// <summary>Whether the client already knows that a gift (a booster card) lies on the map.</summary>
    bool giftIsKnown;
    /// <summary>Whether the player has chosen an area in this turn.</summary>
    bool hasChosen;

    /// <summary>Whether the local player can choose an area now. In a mass duel, he can't when he has voted for one.</summary>
    internal static bool CanChoose(GameState game)
    {
        if (game.phase != "SELECTION") return false;
        if (IsMassGame) return Mass is { action: true };
        return GameEngineV2Main.myPlayer is { } me && me == GameEngineV2Main.actActionPlayer;
    }

    void DrawNotices(GameState game)
    {
        var isMine = CanChoose(game);
        var before = last;
        var now = (game.state, game.phase, game.round, game.turn, isMine);
        // The open menu to report the last question would apply to the next one, and cover areas that the player can choose.
        if (!questionMarkingButton.ActiveSelf || isMine && now != before) CloseReportMenu();
        if (now != before)
        {
            last = now;
            var isTurnLost = before.IsMine && !hasChosen && game.phase != "BUILDING" && !IsMassGame;
            if (game.IsQuestion || game.state == "END" || game.phase is "STATECHANGE" or "TUTORIAL") callout.Clear();
            else
            {
                callout.EndTask();
                if (isTurnLost) callout.ShowNews("hourglass", Lang.Get("turn_over"));
            }
            hasChosen = false;
            if (isMine) callout.ShowTask(TaskIcon(game.state), Lang.Get("turn_" + game.state));
            if (IsMassGame && !IsHost && game.phase is "MCQREAD" or "GQREAD") callout.ShowState("book", Lang.Get("mass_host_reads"));
        }
        ShowFallenCastles(game);
        ShowGift(game);
    }

    /// <summary>Returns the icon for what the player has to do in a stage of the match, such as swords for an attack.</summary>
    static string TaskIcon(string state) => state switch
    {
        "WAR" => "swords",
        "BASES" => "castle",
        _ => "banner",
    };

    void ShowFallenCastles(GameState game)
    {
        var before = previousAreas;
        previousAreas = game.areas;
        for (var area = 1; area <= Math.Min(before.Length, game.areas.Length) / 2; area++)
        {
            var castle = MapAreaData.Of(before, area);
            var ruin = MapAreaData.Of(game.areas, area);
            if (!castle.is_base || !ruin.is_ruin) continue;
            if (GameEngineV2Main.GetPlayerFromOwner(castle.owner) is not { } loser) continue;
            if (GameEngineV2Main.GetPlayerFromOwner(ruin.owner) is not { } winner) continue;
            if (winner != loser) callout.ShowNews("ruin", TextAbout("castle_falls", winner, loser));
        }
    }

    void ShowGift(GameState game)
    {
        var gift = game.mapevent;
        if (gift.area <= 0 || !giftIsKnown && game.phase != "SELECTION") return;
        var isNew = !giftIsKnown;
        var wasLyingThere = giftIsKnown && giftFinder == 0;
        giftIsKnown = true;
        giftFinder = gift.pnum;
        if (isNew && gift.pnum == 0) callout.ShowNews("gift", Lang.Get("gift_lies_there"));
        if (wasLyingThere && GameEngineV2Main.GetPlayerFromOwner(gift.pnum) is { } finder) callout.ShowNews("gift", TextAbout("gift_is_found", finder, null));
    }

    /// <summary>
    /// Returns a text about what one player has done to another. If the local player is one of them, the text's key gets a suffix: "_me" if he
    /// has done it, "_you" if it was done to him.
    /// </summary>
    static string TextAbout(string key, GamePlayer actor, GamePlayer? affected)
    {
        var me = GameEngineV2Main.myPlayer;
        if (actor == me) key += "_me";
        else if (affected is not null && affected == me) key += "_you";
        return Lang.Get(key).With("#WHOM", affected?.name).With("#WHO", actor.name);
    }

    /// <summary>Remembers that the player has chosen an area in time, so that no notice tells him that his time is up.</summary>
    void RememberChoice(Info info) => hasChosen |= info is { info: "action", action: "select" } && info.userid == GameEngineV2Main.myPlayer?.userid;
}
