using System.Globalization;
using SkiaSharp;
using Files = System.IO.Path;

namespace Vexillora.Client.Match;

/// <summary>The map drawn flat, to choose land on where there is no 3D world.</summary>
public sealed class FlatMap : Element, IPointer
{
    const float PixelsAUnit = 84, MiddleY = -34;
    const string Ink = "wood.deep";

    sealed record Area(int Id, SKPath Shape, SKPoint Middle);

    string mapid = "";
    List<Area> areas = [];
    SKPath abroad = Shapes.Path(_ => { });

    public FlatMap() : base("FlatMap") => (Width, Height) = (Length.Rest, Length.Rest);

    static GameState? Game => GameEngineV2Main.gameData;
    static bool MayChoose => Game is { phase: "SELECTION" } && (GameEngineV2Main.massGameData?.action ?? GameEngineV2Main.myPlayer is { action: true });
    static bool IsAvailable(int area) => Game is { } game && (game.available >> (area - 1) & 1) == 1;

    /// <summary>Follows the match; the server waits until the first map is there.</summary>
    public void DrawGameSateChange()
    {
        if (Game is { mapid: not "" } game && game.mapid != mapid)
        {
            mapid = game.mapid;
            Load(mapid.ToLowerInvariant());
            ConnectionManager.SendGameReady();
        }
        Redraw();
    }

    void Load(string id)
    {
        var folder = Files.Combine(GameClient.Options.Home, "data", "maps");
        var file = Files.Combine(folder, id + ".json");
        var map = JsonValue.Parse(File.ReadAllBytes(File.Exists(file) ? file : Files.Combine(folder, "wd.json")));
        var scale = map["unit"].Float * PixelsAUnit;
        var borders = map["borders"].Select(border => border["points"].Select(n => n.Float * scale).Chunk(2).Select(p => new SKPoint(p[0], p[1])).ToArray()).ToArray();
        abroad = Shape(map["foreign"].SelectMany(land => land));
        areas = [.. map["areas"].Select(area => new Area(area["id"].Int, Shape(area["outlines"]), new(area["anchor"][0].Float * scale, area["anchor"][1].Float * scale)))];

        // A ring names its borders in order; a negative number means one that runs backwards.
        SKPath Shape(IEnumerable<JsonValue> rings) => Shapes.Path(path =>
        {
            foreach (var ring in rings) path.AddPoly([.. ring.SelectMany(n => n.Int >= 0 ? borders[n.Int] : borders[~n.Int].Reverse())], true);
        });
    }

    SKPoint OnMap(SKPoint at) => new(at.X - Bounds.MidX, at.Y - Bounds.MidY - MiddleY);

    protected override bool Blocks => MayChoose;

    void IPointer.PointerUp(SKPoint at, bool inside)
    {
        if (!inside || !MayChoose || areas.Find(area => area.Shape.Contains(OnMap(at).X, OnMap(at).Y)) is not { } area || !IsAvailable(area.Id)) return;
        SoundManager.Play(SoundManager.instance.mySelection);
        GameLagLogger.UserActionSelectArea(area.Id);
        ConnectionManager.SelectVXGameArea(area.Id);
        ConnectionManager.ShowNetworkTresholdAlert();
    }

    protected override void Draw(SKCanvas canvas, Painter painter, Surroundings around)
    {
        if (Game is not { } game) return;
        using var fill = new SKPaint { IsAntialias = true, Color = new SKColor(0x5F, 0xA9, 0xA8) };
        using var line = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 3, StrokeJoin = SKStrokeJoin.Round, Color = painter.Theme.Color(Ink) };
        canvas.DrawRect(Bounds, fill);
        canvas.Save();
        canvas.Translate(Bounds.MidX, Bounds.MidY + MiddleY);
        fill.Color = painter.Theme.Color("paper.lo");
        canvas.DrawPath(abroad, fill);
        foreach (var area in areas)
        {
            fill.Color = ColorOf(Land.Of(game.areas, area.Id).Owner);
            canvas.DrawPath(area.Shape, fill);
            canvas.DrawPath(area.Shape, line);
        }
        (line.Color, line.StrokeWidth) = (painter.Theme.Color("gold.hi"), 5);
        foreach (var area in areas.Where(area => IsAvailable(area.Id) || game.Seats.Any(player => player.selection == area.Id))) canvas.DrawPath(area.Shape, line);
        foreach (var area in areas) DrawTown(canvas, painter, game, area);
        canvas.Restore();
    }

    static void DrawTown(SKCanvas canvas, Painter painter, GameState game, Area area)
    {
        var land = Land.Of(game.areas, area.Id);
        var place = SKRect.Create(area.Middle.X - 26, area.Middle.Y - 40, 52, 52);
        var sign = land.HasCastle ? "castle" : land.IsRuin ? "ruin" : land.Towers > 0 ? "tower" : game.mapevent is { pnum: 0 } gift && gift.area == area.Id ? "gift" : "";
        painter.Icons.Draw(canvas, sign, place);
        if (land.Value == 0) return;
        var text = land.HasCastle ? $"{land.Value} · {land.Towers}" : land.Value.ToString(CultureInfo.InvariantCulture);
        var set = painter.Type.Set(text, painter.Theme.Text("number") with { Size = 17 }, 120, 1, painter.Theme.Color("cream"), Topten.RichTextKit.TextAlignment.Center, shade => painter.Theme.Color(shade));
        set.Paint(canvas, area.Middle.X - 60, area.Middle.Y + 8);
    }

    static SKColor ColorOf(int owner) => GameEngineV2Main.GetPlayerFromOwner(owner)?.color switch
    {
        "red" => GameEngineV2Main.red,
        "green" => GameEngineV2Main.green,
        "blue" => GameEngineV2Main.blue,
        "black" => GameEngineV2Main.black,
        _ => GameEngineV2Main.defaultArea,
    };
}
