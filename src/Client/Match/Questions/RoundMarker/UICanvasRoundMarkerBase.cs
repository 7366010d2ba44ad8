using System.Globalization;
using Vexillora.Client.Map;

namespace Vexillora.Client.Match;

/// <summary>
/// Tells where the match stands: its stages, and in the present one a chip for each turn in the colour of who acts. The rules
/// differ in what stages they have and how turns make rounds. It lies at the top of narrow windows and at the right of others.
/// </summary>
public abstract class UICanvasRoundMarkerBase : Component
{
    const float horizontalOutY = -50, outSpeed = .5f, outDelay = .04f;

    /// <summary>What else stands at the edges: buttons on both sides, or the players below.</summary>
    const float KeptWidth = 190, KeptHeight = 126;

    public Element background = null!, Rail = null!;
    public Element startGo = null!, basesGo = null!, areasGo = null!, restGo = null!, warGo = null!, drawGo = null!, endGo = null!;

    Layout layout = null!;

    protected static GameState Game => GameEngineV2Main.gameData!;

    bool IsVertical => basesGo.Flow == Flow.Column;

    /// <summary>The strip for a rule, in the form that fits the window.</summary>
    public static Element? Make(GameState game)
    {
        UICanvasRoundMarkerBase? marker = game.gamerule switch
        {
            "short" => new UICanvasRoundMarkerShort(),
            "long" => new UICanvasRoundMarkerLong(),
            "coop" => new UICanvasRoundMarkerCoop(),
            "duel" => new UICanvasRoundMarkerDuel(),
            "duel_massgame" => new UICanvasRoundMarkerMassDuel(),
            _ => null,
        };
        if (marker is null) return null;
        marker.layout = GameClient.Layouts.Get(game.roundMarkerOrientation == "vertical" ? "RoundMarkerVertical" : "RoundMarker");
        var strip = marker.layout.Build();
        Binding.Fill(marker, strip);
        strip.Attach(marker);
        return strip;
    }

    protected override void Frame() => SizeBackground();

    void SizeBackground()
    {
        if (!IsVertical) return;
        // It is a lying band that was turned.
        var window = GameClient.Interface.Units;
        var width = GameEngineV2Main.GetWholeAspectName() is "18:9" or "21:9" ? 200 : 70;
        (background.Width, background.Height, background.X) = (window.Height, width, (window.Height - width) / 2);
    }

    protected virtual string[] Stages => ["BASES", "AREAS", "WAR", "END"];
    protected virtual int Seats => 3;

    public virtual void DrawStart() => Draw("START", []);

    /// <summary>The seats light up as their castles rise; "pid" is the last one's place on the screen.</summary>
    public virtual void DrawBases(int pid) =>
        Draw("BASES", Enumerable.Range(1, Seats).Select(slot => slot <= pid ? GameEngineV2Main.GetPlayerFromPid(slot)?.color ?? "none" : "none"));

    public abstract void DrawAreas();
    public virtual void DrawRest() => restGo.SetActive(true);
    public virtual void DrawWar() => Draw("WAR", Turns, 3 * (Game.round - 1), 3, needed: 2);
    public virtual void DrawDraw() => drawGo.SetActive(true);
    public virtual void DrawEnd() => endGo.SetActive(true);

    /// <summary>Who acts in each turn of the stage, as colours.</summary>
    protected static IEnumerable<string> Turns =>
        Game.order.Where(seat => seat is >= '0' and <= '3').Select(seat => GameEngineV2Main.GetPlayerFromOwner(seat - '0')?.color ?? "none");

    /// <summary>A place for each piece of land that is shared out, filled as far as it has been picked.</summary>
    protected IEnumerable<string> Picks
    {
        get
        {
            var places = Game.areas.Length / 2 - Seats;
            return places < 1 ? [] : Turns.Concat(Enumerable.Repeat("none", places)).Take(places);
        }
    }

    protected static int GetEmptyAreasCount() => Enumerable.Range(1, Game.areas.Length / 2).Count(area => MapAreaData.Of(Game.areas, area).owner == 0);

    public void SwitchFromState()
    {
        SizeBackground();
        HideAllState();
        if (Game.phase == "STATECHANGE" && Game.state is not ("START" or "END")) GoOut();
        switch (Game.state)
        {
            case "BASES": DrawBases(0); break;
            case "AREAS": DrawAreas(); break;
            case "REST": DrawRest(); break;
            case "WAR": DrawWar(); break;
            case "DRAW": DrawDraw(); break;
            case "END": DrawEnd(); break;
        }
        Rail.SetActive(Groups.Any(group => group.ActiveSelf && group.Children.Count > 0));
    }

    public void Castle_created(int pid)
    {
        if (GameEngineV2Main.gameData is { state: "BASES" }) DrawBases(pid);
    }

    Element[] Groups => [startGo, basesGo, areasGo, restGo, warGo, drawGo, endGo];

    public void HideAllState()
    {
        foreach (var group in Groups) group.SetActive(false);
    }

    /// <summary>The stage that is over leaves the strip upwards, one piece after another.</summary>
    public void GoOut()
    {
        foreach (var group in Groups.Where(group => group != drawGo && group.Children.Count > 0)) GoOutItems(group);
    }

    void GoOutItems(Element group)
    {
        if (IsVertical)
        {
            group.DestroyChildren();
            return;
        }
        group.SetActive(true);
        var number = 0;
        foreach (var item in group.Elements)
        {
            item.Find("ROUND")?.Destroy();
            item.Find("TURN")?.Destroy();
            item.MoveTo(0, horizontalOutY, outSpeed).With(Ease.InOutBack).After(outDelay * number++);
        }
    }

    /// <summary>
    /// All stages, and behind the present one its chips. The round begins at the chip "first" and has "length" turns; with a
    /// length of 0 only the turn is marked. Without the "needed" number of its chips a round isn't marked.
    /// </summary>
    protected void Draw(string stage, IEnumerable<string> colors, int first = -1, int length = 0, int needed = 1)
    {
        var chips = colors.Select(Chip).ToList();
        var items = new List<Element>();
        foreach (var name in Stages)
        {
            items.Add(layout.Make("label", new() { ["stage"] = name }));
            if (name == stage) items.AddRange(chips);
            else if (name != Stages[^1]) items.Add(layout.Make("separator"));
        }
        if (first >= 0 && chips.Count >= first + needed) Mark(chips, first, length);

        var group = Groups.First(group => group.Name == stage.ToLowerInvariant() + "Go");
        var isFirst = group.Children.Count == 0;
        group.DestroyChildren();
        group.SetActive(true);
        foreach (var item in items) group.Add(item);
        Rail.Scale = Math.Min(1, Room / items.Sum(Length));
        if (!isFirst || IsVertical) return;
        for (var i = 0; i < items.Count; i++)
        {
            items[i].ShiftY = horizontalOutY;
            items[i].MoveTo(0, 0, outSpeed).With(Ease.InOutBack).After(outDelay * i);
        }
    }

    float Length(Element item) => (IsVertical ? item.Height : item.Width).Units;
    float Room => IsVertical ? GameClient.Interface.Units.Height - KeptHeight : GameClient.Interface.Units.Width - KeptWidth;

    Element Chip(string color)
    {
        if (color == "none") return layout.Make("blank");
        var chip = layout.Make("chip");
        GameEngineV2Main.SetUIPlayerColor(chip.Find("Bg"), color);
        return chip;
    }

    /// <summary>A frame around the turns of the round and a sign on the present one; what is over grows pale.</summary>
    void Mark(List<Element> chips, int first, int length)
    {
        if (length > 0) chips[first].Add(layout.Make("round", new() { ["length"] = (length * Length(chips[first])).ToString(CultureInfo.InvariantCulture) }), 0);
        var now = length > 0 ? first + Game.turn - 1 : first;
        if (now >= first && now < chips.Count) chips[now].Add(layout.Make("turn", new() { ["icon"] = Game.state == "WAR" ? "swords" : "banner" }));
        foreach (var past in chips.Take(Math.Max(first, now))) past.Need<Element>("Bg").State = "past";
    }
}

/// <summary>The name of a stage; the present one tells the round too.</summary>
public sealed class UICanvasRoundMarkerRoundDisplayForStateAssets : Component
{
    protected override void Created() => Draw();

    public void Draw()
    {
        if (GameEngineV2Main.gameData is not { } game) return;
        var isNow = Node.Name == game.state;
        ((Element)Node).State = isNow ? "selected" : "";
        Node.Say("label", isNow && game.round > 0 ? game.round.ToString() : "");
        Node.Show("label", isNow && game.round > 0);
    }
}
