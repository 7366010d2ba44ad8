using Vexillora.Client.Map;

namespace Vexillora.Client.Match;

/// <summary>Shows who attacks whom, and what the attacker can win. The local player is on the left if he is one of them.</summary>
public sealed class UICanvasAttackerDefenderArea : Component
{
    /// <summary>What the attacker can win, and the players on the left ("p1") and on the right ("p3").</summary>
    public Element area = null!, p1 = null!, p3 = null!;

    /// <summary>The player who is shown on the left.</summary>
    public GamePlayer? p1Data;
    /// <summary>The player who is shown on the right.</summary>
    public GamePlayer? p3Data;

    public void Draw()
    {
        if (GameEngineV2Main.gameData is not { attacker: { } attacker, defender: { } defender } game) return;
        var isMine = defender.userid == Main.myData["userid"].Int && attacker.userid != defender.userid;
        (p1Data, p3Data) = isMine ? (defender, attacker) : (attacker, defender);
        DrawSide(p1, p1Data);
        if (attacker == defender) DrawTowerBuilding(attacker);
        else DrawSide(p3, p3Data);
        DrawTarget(MapAreaData.Of(game.areas, attacker.selection));
    }

    static void DrawSide(Element side, GamePlayer player)
    {
        GameEngineV2Main.SetUIPlayerColor(side, player.color);
        side.SetText("Text", player.name);
        side.Show("Attacker", player.attacker);
        side.Show("Defender", player.defender);
    }

    /// <summary>Shows that a player rebuilds a tower of his own castle, for which he has no opponent.</summary>
    void DrawTowerBuilding(GamePlayer builder)
    {
        foreach (var sign in (string[])["Attacker", "Defender"])
        {
            p1.Show(sign, false);
            p3.Show(sign, false);
        }
        GameEngineV2Main.SetUIPlayerColor(p3, builder.color);
        p3.SetText("Text", Lang.Get("question_builds_tower"));
    }

    /// <summary>Shows what is attacked: a castle with its remaining towers, a ruin, or land with its value.</summary>
    void DrawTarget(MapAreaData land)
    {
        area.Show("Castle", land.is_base);
        area.Show("Ruin", land.is_ruin);
        area.Show("Points", !land.is_base && !land.is_ruin);
        area.SetText("Points/Value", land.value.ToString());
        for (var tower = 1; tower <= 3; tower++) area.Show($"Castle/{tower}", tower <= land.towers);
    }
}
