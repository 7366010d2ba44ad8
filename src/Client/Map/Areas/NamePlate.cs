using System.Numerics;
using Vexillora.Client.Miniatures.Land;

namespace Vexillora.Client.Map.Areas;

/// <summary>Plate in front of an opponent's castle while he is choosing an area. It shows his name, underlined in his colour.</summary>
sealed class NamePlate : Node3D
{
    readonly Model3D line;
    readonly Text3D name;

    public NamePlate(string name, Vector3 at) : base(name)
    {
        Add(MapLabels.CreatePlate(1.7f, .42f, at));
        this.name = Add(MapLabels.CreateText("", .27f, 1.45f, at + MapView.Up * .025f));
        line = Add(MapLabels.CreateBar(1.4f, .045f, at - MapView.Up * .125f));
    }

    public void Draw(GamePlayer player)
    {
        name.Text = player.name;
        line.Uniforms.Set("tint", new Vector4(MapArea.ToVector(GameEngineV2Main.SeatColor(player.color) ?? SkiaSharp.SKColors.White), 1));
    }
}
