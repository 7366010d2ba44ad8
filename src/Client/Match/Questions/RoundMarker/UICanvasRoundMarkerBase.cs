using System.Globalization;
using Vexillora.Client.Map;

namespace Vexillora.Client.Match;

/// <summary>
/// Bar that shows the stages of a match and, for the current one, who acts in each turn. Subclasses adapt it to the rules. It is
/// horizontal in narrow windows, otherwise vertical.
/// </summary>
public abstract class UICanvasRoundMarkerBase : Component
{
    /// <summary>Values of the animation that moves the names of the match's stages, and the dots for its turns, in and out of the window.</summary>
    const float
        horizontalOutY = -50, // vertical distance in layout units
        outSpeed = .5f, // duration of each move in seconds
        outDelay = .04f; // seconds from the start of one move to the start of the next

    /// <summary>Width reserved for the buttons beside a horizontal bar, in layout units.</summary>
    const float ReservedWidth = 190;
    /// <summary>Height reserved for the players' panels below a vertical bar, in layout units.</summary>
    const float ReservedHeight = 126;

    public Element background = null!, Rail = null!;
    /// <summary>
    /// The bar's content for each stage of the match: start, castles appear, free land is distributed, last free land, attacks, tie-break, and end.
    /// </summary>
    public Element startGo = null!, basesGo = null!, areasGo = null!, restGo = null!, warGo = null!, drawGo = null!, endGo = null!;

    Layout layout = null!;

    protected static GameState Game => GameEngineV2Main.gameData!;

    bool IsVertical => basesGo.Flow == Flow.Column;

    /// <summary>
    /// Creates the bar that shows the stages and turns of a match, in the variant for the match's rules. Returns null if the rules are unknown.
    /// </summary>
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
        // The background is a horizontal strip that was rotated by 90 degrees.
        var window = GameClient.Interface.Size;
        var width = GameEngineV2Main.GetWholeAspectName() is "18:9" or "21:9" ? 200 : 70;
        (background.Width, background.Height, background.X) = (window.Height, width, (window.Height - width) / 2);
    }

    /// <summary>Stages whose names the bar shows.</summary>
    protected virtual string[] Stages => ["BASES", "AREAS", "WAR", "END"];
    protected virtual int PlayerCount => 3;

    /// <summary>Shows the names of the match's stages before the first one begins. Unused.</summary>
    public virtual void DrawStart() => Draw("START", []);

    /// <summary>Shows the colours of the players whose castles have appeared: players 1 to "pid", counted from the left of the screen.</summary>
    public virtual void DrawBases(int pid) =>
        Draw("BASES", Enumerable.Range(1, PlayerCount).Select(slot => slot <= pid ? GameEngineV2Main.GetPlayerFromPid(slot)?.color ?? "none" : "none"));

    /// <summary>Shows who chooses the areas while free land is distributed.</summary>
    public abstract void DrawAreas();
    /// <summary>Hides the bar while the last free land is distributed. Its element for this stage ("restGo") is empty.</summary>
    public virtual void DrawRest() => restGo.SetActive(true);
    /// <summary>Shows who attacks in each turn.</summary>
    public virtual void DrawWar() => Draw("WAR", TurnColors, 3 * (Game.round - 1), 3, needed: 2);

    /// <summary>Hides the bar during a tie-break. Its element for this stage ("drawGo") is empty.</summary>
    public virtual void DrawDraw() => drawGo.SetActive(true);

    /// <summary>Hides the bar at the end of the match. Its element for this stage ("endGo") is empty.</summary>
    public virtual void DrawEnd() => endGo.SetActive(true);

    /// <summary>Colours of the players who act in the turns of this stage.</summary>
    protected static IEnumerable<string> TurnColors =>
        Game.order.Where(seat => seat is >= '0' and <= '3').Select(seat => GameEngineV2Main.GetPlayerFromOwner(seat - '0')?.color ?? "none");

    /// <summary>
    /// One colour for each area that is distributed in this stage: that of the player who chooses it, or "none" if that isn't decided yet.
    /// </summary>
    protected IEnumerable<string> PickColors
    {
        get
        {
            var places = Game.areas.Length / 2 - PlayerCount;
            return places < 1 ? [] : TurnColors.Concat(Enumerable.Repeat("none", places)).Take(places);
        }
    }

    protected static int GetEmptyAreasCount() => Enumerable.Range(1, Game.areas.Length / 2).Count(area => MapAreaData.Of(Game.areas, area).owner == 0);

    /// <summary>Shows the current stage of the match.</summary>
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
        Rail.SetActive(Game.state != "DRAW" && Groups.Any(group => group.ActiveSelf && group.Children.Count > 0));
    }

    /// <summary>Shows that another castle has appeared on the map. "pid" is its owner's number, counted from 1 at the left of the screen.</summary>
    public void Castle_created(int pid)
    {
        if (GameEngineV2Main.gameData is { state: "BASES" }) DrawBases(pid);
    }

    Element[] Groups => [startGo, basesGo, areasGo, restGo, warGo, drawGo, endGo];

    public void HideAllState()
    {
        foreach (var group in Groups) group.SetActive(false);
    }

    /// <summary>Removes the names of the match's stages and the dots for its turns from the bar, because a stage has ended.</summary>
    public void GoOut()
    {
        foreach (var group in Groups.Where(group => group != drawGo && group.Children.Count > 0)) GoOutItems(group);
    }

    /// <summary>Removes the names and dots for one stage of the match from the bar. In a horizontal bar, they move out of the window.</summary>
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

    /// <summary>Draws the names of the match's stages and a coloured dot for each turn of the current stage, and marks the current round.</summary>
    /// <param name="stage">Name of the current stage, such as "WAR".</param>
    /// <param name="colors">Colours of the dots, such as "red" for a turn of the red player, or "none" for a blank dot.</param>
    /// <param name="first">Index of the current round's first dot; -1 to mark no round.</param>
    /// <param name="length">Number of dots in the round; 0 to mark only the current turn.</param>
    /// <param name="needed">Number of dots that the round needs to be marked.</param>
    protected void Draw(string stage, IEnumerable<string> colors, int first = -1, int length = 0, int needed = 1)
    {
        var chips = colors.Select(MakeChip).ToList();
        var items = new List<Element>();
        foreach (var name in Stages)
        {
            items.Add(layout.Make("label", new() { ["stage"] = name }));
            if (name == stage) items.AddRange(chips);
            else if (name != Stages[^1]) items.Add(layout.Make("separator"));
        }
        if (first >= 0 && chips.Count >= first + needed) MarkRound(chips, first, length);

        var group = Groups.First(group => group.Name == stage.ToLowerInvariant() + "Go");
        var isFirst = group.Children.Count == 0;
        group.DestroyChildren();
        group.SetActive(true);
        foreach (var item in items) group.Add(item);
        Rail.Scale = Math.Min(1, AvailableLength / items.Sum(Length));
        if (!isFirst || IsVertical) return;
        for (var i = 0; i < items.Count; i++)
        {
            items[i].ShiftY = horizontalOutY;
            items[i].MoveTo(0, 0, outSpeed).With(Ease.InOutBack).After(outDelay * i);
        }
    }

    float Length(Element item) => (IsVertical ? item.Height : item.Width).Units;
    float AvailableLength => IsVertical ? GameClient.Interface.Size.Height - ReservedHeight : GameClient.Interface.Size.Width - ReservedWidth;

    Element MakeChip(string color)
    {
        if (color == "none") return layout.Make("blank");
        var chip = layout.Make("chip");
        GameEngineV2Main.SetUIPlayerColor(chip.Find("Bg"), color);
        return chip;
    }

    /// <summary>Marks the current turn, fades past ones, and draws a frame around the dots of the current round.</summary>
    /// <param name="chips">Dots for all turns of this stage.</param>
    /// <param name="first">Index of the round's first dot.</param>
    /// <param name="length">Number of dots in the round; 0 for no frame.</param>
    void MarkRound(List<Element> chips, int first, int length)
    {
        var now = first;
        if (length > 0)
        {
            var size = (length * Length(chips[first])).ToString(CultureInfo.InvariantCulture);
            chips[first].Add(layout.Make("round", new() { ["length"] = size }), 0);
            now += Game.turn - 1;
        }
        var icon = Game.state == "WAR" ? "swords" : "banner";
        if (now >= first && now < chips.Count) chips[now].Add(layout.Make("turn", new() { ["icon"] = icon }));
        foreach (var past in chips.Take(Math.Max(first, now))) past.Need<Element>("Bg").State = "past";
    }
}

/// <summary>Label with the name of a stage, in the bar that shows the rounds. The current stage also shows the number of the round.</summary>
public sealed class UICanvasRoundMarkerRoundDisplayForStateAssets : Component
{
    protected override void Created() => Draw();

    public void Draw()
    {
        if (GameEngineV2Main.gameData is not { } game) return;
        var isNow = Node.Name == game.state;
        ((Element)Node).State = isNow ? "selected" : "";
        Node.SetText("label", isNow && game.round > 0 ? game.round.ToString() : "");
        Node.Show("label", isNow && game.round > 0);
    }
}
