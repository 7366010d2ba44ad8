using SkiaSharp;

namespace Vexillora.Client.Home;

/// <summary>Fades out the upper and lower edge of a scrollable list, each only if there is more to see in that direction.</summary>
public sealed class FadingEnd : Component
{
    /// <summary>Height of the gradient with which the list fades out at an edge, in layout units.</summary>
    const float Reach = 58;

    protected override void Created() => ((Element)Node).Effect = new Fade((ScrollArea)Node);

    sealed class Fade(ScrollArea list) : LayerEffect
    {
        bool above, below;

        public override void Begin(SKCanvas canvas, SKRect bounds)
        {
            above = list.Position > 1;
            below = list.Position < list.MaxPosition - 1;
            if (above || below) canvas.SaveLayer(bounds, null);
        }

        public override void End(SKCanvas canvas, SKRect bounds)
        {
            if (!above && !below) return;
            using var paint = new SKPaint { BlendMode = SKBlendMode.DstIn };
            var reach = Reach / bounds.Height;
            var topColor = above ? SKColors.Transparent : SKColors.White;
            var bottomColor = below ? SKColors.Transparent : SKColors.White;
            SKColor[] colors = [topColor, SKColors.White, SKColors.White, bottomColor];
            float[] stops = [0, above ? reach : 0, below ? 1 - reach : 1, 1];
            using (paint.Shader = SKShader.CreateLinearGradient(new(0, bounds.Top), new(0, bounds.Bottom), colors, stops, SKShaderTileMode.Clamp))
                canvas.DrawRect(bounds, paint);
            canvas.Restore();
        }
    }
}
