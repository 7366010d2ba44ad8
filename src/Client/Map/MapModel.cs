using Vexillora.Client.Map.Areas;
using Vexillora.Client.Map.Land;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Map;

/// <summary>A map on its table. All its areas are there at once; it is seen when everything has been shaped.</summary>
public sealed class MapModel : Node3D
{
    readonly List<AreaParts> objects = [];
    readonly Model3D parchment, sea, external;

    /// <param name="id">As the server names it.</param>
    /// <param name="onParchment">Which of the two tables it lies on.</param>
    public MapModel(string id, bool onParchment) : base(id)
    {
        File = MapFile.Get(id);
        parchment = Add(new Model3D("MAP1") { Still = true, CatchesShadows = true });
        sea = Add(new Model3D("MAP2") { Still = true, CatchesShadows = true });
        (onParchment ? sea : parchment).SetActive(false);
        external = Add(new Model3D("EXTERNAL_MAP") { Still = true, Position = new(0, .002f, 0) });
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
        Add<Finisher>();
    }

    public MapFile File { get; }
    public MapAreasManager Areas { get; }

    /// <summary>Called once, when it can be seen.</summary>
    public Action? Finished { get; set; }

    /// <summary>It can be seen now.</summary>
    public bool Built => sea.Mesh is not null;

    /// <summary>Lays a picture from the network on the table.</summary>
    public void ShowPicture()
    {
        parchment.SetActive(false);
        sea.SetActive(false);
        external.SetActive(true);
        external.Get<ExternalMapLoader>()!.StartLoading();
    }

    /// <summary>Waits for the shapes, without holding up anybody.</summary>
    sealed class Finisher : Component
    {
        Task<MapLand> land = null!;

        protected override void Created()
        {
            land = MapLand.Get(((MapModel)Node).File);
            Frame();
        }

        protected override void Frame()
        {
            if (Gone || !land.IsCompleted || !Pieces.Ready.IsCompleted) return;
            var map = (MapModel)Node;
            if (land.IsFaulted || Pieces.Ready.IsFaulted) Log.Error($"the map {map.Name}", land.Exception ?? Pieces.Ready.Exception);
            else map.Finish(land.Result, Pieces.Ready.Result);
            Remove();
            map.Finished?.Invoke();
        }
    }

    void Finish(MapLand land, Pieces pieces)
    {
        (parchment.Mesh, parchment.Material) = (MapLand.Table, land.ParchmentPaint);
        (sea.Mesh, sea.Material) = (MapLand.Table, land.SeaPaint);
        foreach (var area in objects) area.Finish(land, pieces);
    }
}
