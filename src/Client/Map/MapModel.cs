using System.Numerics;
using Vexillora.Client.Map.Areas;
using Vexillora.Client.Miniatures.Land;

namespace Vexillora.Client.Map;

/// <summary>A map on its table. All its areas are there at once; it is seen when everything has been shaped.</summary>
public sealed class MapModel : Node3D
{
    /// <summary>No camera looks here.</summary>
    const uint Unseen = 0;

    readonly List<AreaParts> objects = [];
    readonly Model3D parchment, sea, external;
    readonly Task<MapLand> land;

    /// <param name="id">As the server names it.</param>
    /// <param name="onParchment">Which of the two tables it lies on.</param>
    /// <param name="castles">Is finished when the castles of the match have been shaped.</param>
    public MapModel(string id, bool onParchment, Task? castles = null) : base(id)
    {
        File = MapFile.Get(id);
        Layer = Unseen;
        land = MapLand.Get(File);
        Shapes = Task.WhenAll(land, Pieces.Ready, castles ?? Task.CompletedTask);
        parchment = Add(new Model3D("MAP1") { Still = true, CatchesShadows = true });
        sea = Add(new Model3D("MAP2") { Still = true, CatchesShadows = true });
        (onParchment ? sea : parchment).SetActive(false);
        (View, NarrowView) = (MapView.InMatch(File, isNarrow: false), MapView.InMatch(File, isNarrow: true));
        external = Add(new Model3D("EXTERNAL_MAP") { Still = true, Position = MapView.MiddleInMatch with { Y = .002f } });
        external.Add<ExternalMapLoader>();
        external.SetActive(false);
        Areas = Add<MapAreasManager>();
        foreach (var area in File.Areas)
        {
            var made = new AreaParts(area, File.PieceSize);
            objects.Add(made);
            Areas.Add(made.Root.Add<MapAreaElement>(element => element.Parts = made));
            made.ClickArea.Add<MapAreaElementClickArea>();
            Add(made.Root);
        }
        Attach(new Arrival { Shapes = Shapes, Then = Finish });
    }

    public MapFile File { get; }
    public MapAreasManager Areas { get; }

    /// <summary>Where a match looks at it, and how much it must see.</summary>
    public (Vector3 Middle, float HalfHeight) View { get; private set; }
    public (Vector3 Middle, float HalfHeight) NarrowView { get; private set; }

    /// <summary>Called once, when it can be seen.</summary>
    public Action? Finished { get; set; }

    /// <summary>Everything that is shaped beside the main thread.</summary>
    public Task Shapes { get; }

    /// <summary>It can be seen now.</summary>
    public bool Built => Layer != Unseen;

    /// <summary>Lays a picture from the network on the table.</summary>
    public void ShowPicture()
    {
        parchment.SetActive(false);
        sea.SetActive(false);
        external.SetActive(true);
        View = NarrowView = (MapView.MiddleInMatch, MapView.HalfHeightNear); // which the picture fills
        external.Get<ExternalMapLoader>()!.StartLoading();
    }

    void Finish()
    {
        if (land.IsCompletedSuccessfully && Pieces.Ready.IsCompletedSuccessfully) Show();
        Finished?.Invoke();
    }

    void Show()
    {
        (parchment.Mesh, parchment.Material) = (MapLand.Table, land.Result.ParchmentPaint);
        (sea.Mesh, sea.Material) = (MapLand.Table, land.Result.SeaPaint);
        foreach (var area in objects) area.Finish(land.Result, Pieces.Ready.Result);
        Layer = Layers.Default;
    }
}
