using System.Numerics;
using Vexillora.Client.Map.Areas;
using Vexillora.Client.Miniatures.Land;

namespace Vexillora.Client.Map;

/// <summary>3D model of a map. All areas are created at once, but stay invisible until every mesh is built.</summary>
public sealed class MapModel : Node3D
{
    /// <summary>Layer that no camera shows.</summary>
    const uint HiddenLayer = 0;

    readonly List<AreaParts> objects = [];
    readonly Model3D parchment, sea, external;
    readonly Task<MapLand> land;

    /// <summary>
    /// Creates the map with this id, which lies on parchment or in the sea. It stays invisible until the task "castles", which loads the
    /// castles of the match, is complete, too.
    /// </summary>
    public MapModel(string id, bool onParchment, Task? castles = null) : base(id)
    {
        File = MapFile.Get(id);
        Layer = HiddenLayer;
        land = MapLand.Get(File);
        MeshTask = Task.WhenAll(land, MapMeshes.Ready, castles ?? Task.CompletedTask);
        parchment = Add(new Model3D("MAP1") { IsStatic = true, ReceivesShadows = true });
        sea = Add(new Model3D("MAP2") { IsStatic = true, ReceivesShadows = true });
        (onParchment ? sea : parchment).SetActive(false);
        (View, NarrowView) = (MapView.InMatch(File, isNarrow: false), MapView.InMatch(File, isNarrow: true));
        external = Add(new Model3D("EXTERNAL_MAP") { IsStatic = true, Position = MapView.MiddleInMatch with { Y = .002f } });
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
        Attach(new RunWhenDone { Task = MeshTask, Then = Finish });
    }

    public MapFile File { get; }
    public MapAreasManager Areas { get; }

    /// <summary>What the camera must show in a match: the centre, and half the height.</summary>
    public (Vector3 Middle, float HalfHeight) View { get; private set; }

    /// <summary>What the camera must show in windows with an aspect ratio near 4:3: the centre, and half the height.</summary>
    public (Vector3 Middle, float HalfHeight) NarrowView { get; private set; }

    /// <summary>Called once, when the map has loaded or failed to load.</summary>
    public Action? Finished { get; set; }

    /// <summary>Task that builds all meshes of the map on other threads.</summary>
    public Task MeshTask { get; }

    /// <summary>Whether the map is complete and visible.</summary>
    public bool IsBuilt => Layer != HiddenLayer;

    /// <summary>Replaces the background of the map with an image from the network.</summary>
    public void ShowPicture()
    {
        parchment.SetActive(false);
        sea.SetActive(false);
        external.SetActive(true);
        View = NarrowView = (MapView.MiddleInMatch, MapView.HalfHeightNear); // the image fills this view
        external.Get<ExternalMapLoader>()!.StartLoading();
    }

    void Finish()
    {
        if (land.IsCompletedSuccessfully && MapMeshes.Ready.IsCompletedSuccessfully) Show();
        Finished?.Invoke();
    }

    void Show()
    {
        (parchment.Mesh, parchment.Material) = (MapLand.Table, land.Result.ParchmentPaint);
        (sea.Mesh, sea.Material) = (MapLand.Table, land.Result.SeaPaint);
        foreach (var area in objects) area.SetMeshes(land.Result, MapMeshes.Ready.Result);
        Layer = Layers.Default;
    }
}
