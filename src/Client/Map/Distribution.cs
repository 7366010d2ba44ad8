using System.Numerics;
using Vexillora.Client.Map.Areas;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Map;

/// <summary>Progress ring that consists of dots, with the percentage in the middle. Unused.</summary>
public sealed class Distribution : Component
{
    /// <summary>Number of dots in the ring when it shows 100 %.</summary>
    const int numberOfCircles = 360;

    /// <summary>The percentage in the middle of the ring.</summary>
    Text3D? text;

    /// <summary>Parent node of the dots that form the progress ring.</summary>
    public Node3D itemsPlace = new("Items");
    /// <summary>Value that stands for 100 %, and current value.</summary>
    public float maxProgress = 100, currentProgress = 50;

    protected override void Created() => Node.Add(itemsPlace);

    /// <summary>Draws the progress ring for "current" out of "max", with the percentage in the middle.</summary>
    public void Draw(float diameter, float max, float current)
    {
        itemsPlace.DestroyChildren();
        DrawAllCircle(numberOfCircles, diameter);
        maxProgress = max;
        currentProgress = current;
        if (text is null)
        {
            text = MapLabels.CreateText("", diameter * .4f, diameter * .8f, default);
            text.Name = "Text";
            Node.Add(text);
        }
        text.Text = UICanvas.GetPercentString(current, max);
        var kept = max == 0 ? 0 : (int)MathF.Round(current / max * itemsPlace.Children.Count);
        foreach (var dot in itemsPlace.Children.Skip(Math.Max(0, kept)).ToArray()) dot.Destroy();
    }

    /// <summary>Adds the dots of a full ring, clockwise from the top. "count" is their number.</summary>
    public void DrawAllCircle(int count, float diameter)
    {
        var size = diameter * MathF.PI / count * 1.3f;
        for (var i = 0; i < count; i++)
        {
            var (sin, cos) = MathF.SinCos((90 + i * 360f / count) * MathF.PI / 180);
            itemsPlace.Add(new Model3D($"{i}", Meshes.Upright(size, size), Materials.Picture(Texture.White)) { Position = new Vector3(-cos, sin, 0) * diameter / 2, IsStatic = true });
        }
    }
}
