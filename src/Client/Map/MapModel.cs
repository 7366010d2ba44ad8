using System.Numerics;
using Vexillora.Client.Map.Areas;
using Vexillora.Client.Miniatures.Land;

namespace Vexillora.Client.Map;

/// <summary>3D model of a conquest map. All areas are created immediately, but stay invisible until every mesh is built.</summary>
public sealed class MapModel : Node3D
{
    /// <summary>Layer that no camera shows.</summary>
    const uint HiddenLayer = 0;

    readonly List<AreaParts> areaParts = [];
    /// <summary>The three backgrounds, of which one is shown: parchment, the sea, or a downloaded image.</summary>
    readonly Model3D parchment, sea, external;
    readonly Task<MapLand> land;

    /// <summary>
    /// Creates the map with this id, on a background of parchment or sea. It stays invisible until its own meshes and the task "castles", which
    /// loads the castles of the match, are complete.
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
            var parts = new AreaParts(area, File.PieceSize);
            areaParts.Add(parts);
            Areas.Add(parts.Root.Add<MapAreaElement>(element => element.Parts = parts));
            parts.ClickArea.Add<MapAreaElementClickArea>();
            Add(parts.Root);
        }
        Attach(new RunWhenDone { Task = MeshTask, Then = Finish });
    }

    public MapFile File { get; }
    public MapAreasManager Areas { get; }

    /// <summary>
    /// The part of the map that the camera must show in windows with an aspect ratio of at least 1.65: its centre, and half its height.
    /// </summary>
    public (Vector3 Middle, float HalfHeight) View { get; private set; }

    /// <summary>The part of the map that the camera must show in windows with an aspect ratio below 1.65: its centre, and half its height.</summary>
    public (Vector3 Middle, float HalfHeight) NarrowView { get; private set; }

    /// <summary>Called once, when the map has loaded or failed to load.</summary>
    public Action? Finished { get; set; }

    /// <summary>Task that builds all meshes of the map on other threads.</summary>
    public Task MeshTask { get; }

    /// <summary>Whether the map is complete and visible.</summary>
    public bool IsBuilt => Layer != HiddenLayer;

    /// <summary>Hides the normal background of the map, and starts to download the image that replaces it in this match.</summary>
    public void ShowPicture()
    {
        parchment.SetActive(false);
        sea.SetActive(false);
        external.SetActive(true);
        View = NarrowView = (MapView.MiddleInMatch, MapView.HalfHeightNear); // the image fills this view
        external.Get<ExternalMapLoader>()!.StartLoading();
    }

    /// <summary>Shows the map if all its meshes were built without errors, and reports that loading has ended.</summary>
    void Finish()
    {
        if (land.IsCompletedSuccessfully && MapMeshes.Ready.IsCompletedSuccessfully) Show();
        Finished?.Invoke();
    }

    void Show()
    {
        parchment.Mesh = MapLand.Table;
        parchment.Material = land.Result.ParchmentPaint;
        sea.Mesh = MapLand.Table;
        sea.Material = land.Result.SeaPaint;
        foreach (var area in areaParts) area.SetMeshes(land.Result, MapMeshes.Ready.Result);
        Layer = Layers.Default;
    }
}
