using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;
using SkiaSharp;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine.Tests.Graphics;

[Collection(GraphicsTests.Name)]
public sealed class SkiaContextTests(TestWindow window)
{
    [Fact]
    public void Drawing_with_Skia_doesnt_change_3D_scenes() => window.Run(() =>
    {
        using var skia = new SkiaContext();
        using var scene = new Scene();
        var (ours, raylibs) = (scene.Ours(), scene.Raylibs());
        Assert.True(ours.Distinct().Count() > 20, "The picture to compare is empty.");
        Assert.True(raylibs.Distinct().Count() > 20, "The picture to compare is empty.");
        using var layer = skia.CreateLayer(200, 100);
        for (var frame = 0; frame < 4; frame++)
        {
            Raylib.BeginDrawing();
            Raylib.ClearBackground(Color.Black);
            Paint(layer.Canvas, frame);
            skia.DrawOnWindow(layer, [new(0, 0, TestWindow.Width, TestWindow.Height)], canvas =>
            {
                using var picture = skia.WrapTexture(scene.Picture.Texture);
                canvas.DrawImage(picture, new SKRect(200, 20, 300, 90), new SKSamplingOptions(SKFilterMode.Linear));
                Paint(canvas, frame);
            });
            // The 3D images must stay the same, both within the frame and after its end.
            Assert.Equal(ours, scene.Ours());
            Assert.Equal(raylibs, scene.Raylibs());
            Raylib.EndDrawing();
            Assert.Equal(raylibs, scene.Raylibs());
            Assert.Equal(ours, scene.Ours());
        }
    });

    [Theory]
    [InlineData(false), InlineData(true)]
    public void The_interface_covers_the_window_and_shows_3D_images_upright(bool inMemory) => window.Run(() =>
    {
        using ISkia skia = inMemory ? new SkiaInMemory() : new SkiaContext();
        using var layer = skia.CreateLayer(TestWindow.Width, TestWindow.Height);
        using var half = new TextureTarget(8, 8);
        using var canvas = new MultisampledTarget();
        canvas.Prepare(8, 8);
        canvas.Begin();
        canvas.Clear(new Vector4(0, 0, 1, 1));
        canvas.LimitTo(new(0, 0, 8, 4)); // the lower half
        canvas.Clear(new Vector4(1, 1, 0, 1));
        canvas.LimitTo(new(0, 0, 8, 8));
        canvas.CopyTo(half);
        Raylib.BeginDrawing();
        Raylib.ClearBackground(Color.Red);
        using var paint = new SKPaint { Color = SKColors.Lime };
        skia.Use(() =>
        {
            layer.Canvas.Clear();
            layer.Canvas.DrawRect(0, 0, 10, 30, paint);
        });
        skia.DrawOnWindow(layer, [new(0, 0, 40, 10), new(0, 20, 40, 30)], page =>
        {
            using var picture = skia.WrapTexture(half.Texture);
            page.DrawImage(picture, new SKPoint(20, 0), SKSamplingOptions.Default);
        });
        var shot = Raylib.LoadImageFromScreen();
        Raylib.EndDrawing();
        Color At(int x, int y) => Raylib.GetImageColor(shot, x, y);
        var (green, blue, yellow) = (new Color(0, 255, 0, 255), new Color(0, 0, 255, 255), new Color(255, 255, 0, 255));
        Assert.Equal([green, Color.Red, green, Color.Red, blue, yellow], [At(5, 5), At(5, 15), At(5, 25), At(15, 5), At(24, 2), At(24, 6)]);
        Raylib.UnloadImage(shot);
    });

    /// <summary>Draws with many of Skia's features: blur, gradient, clipping, opacity, paths and text.</summary>
    static void Paint(SKCanvas canvas, int frame)
    {
        canvas.Save();
        canvas.ClipRoundRect(new SKRoundRect(new SKRect(5, 5, 190, 95), 12), antialias: true);
        canvas.SaveLayer(new SKPaint { Color = SKColors.White.WithAlpha(180) });
        using var paint = new SKPaint { IsAntialias = true, ImageFilter = SKImageFilter.CreateBlur(3, 3) };
        paint.Shader = SKShader.CreateRadialGradient(new SKPoint(60, 50), 60 + frame, [SKColors.Gold, SKColors.Navy], SKShaderTileMode.Repeat);
        canvas.DrawCircle(60 + frame * 5, 50, 40, paint);
        paint.ImageFilter = null;
        paint.BlendMode = SKBlendMode.Multiply;
        using var star = SKPath.ParseSvgPathData("M100 10L120 80L60 35H140L80 80Z");
        canvas.DrawPath(star, paint);
        using var font = new SKFont(SKTypeface.Default, 20 + frame);
        canvas.DrawText("Vexillora", 30, 60, SKTextAlign.Left, font, paint);
        canvas.Restore();
        canvas.Restore();
    }

    /// <summary>Small 3D scene that looks different if Skia has left any OpenGL state changed: texture filters, depth test, culling or blending.</summary>
    sealed unsafe class Scene : IDisposable
    {
        readonly ShaderProgram shader = new(File("test.vert"), File("test.frag"));
        readonly GpuTexture stripes = GpuTexture.From<uint>([0xFF2040FF, 0xFF20C0FF, 0xFFFFFFFF, 0xFF804020], 2, 2, TextureKind.Colour, TextureUse.Smooth | TextureUse.Repeat | TextureUse.Mipmaps);
        readonly GpuMesh crossed = GpuMesh.From<Corner>(
            [new(new(-1, -1, -.5f)), new(new(1, -1, .5f)), new(new(1, 1, .5f)), new(new(-1, 1, -.5f)), new(new(-1, -.6f, .5f)), new(new(1, -.6f, -.5f)), new(new(0, .9f, 0))],
            [0, 1, 2, 0, 2, 3, 4, 5, 6, 4, 6, 5]);
        readonly RenderTexture2D raylibTarget = Raylib.LoadRenderTexture(64, 64);
        readonly Texture2D raylibTexture;

        readonly MultisampledTarget canvas = new();

        public readonly TextureTarget Picture = new(64, 64);

        public Scene()
        {
            var checks = Raylib.GenImageChecked(8, 8, 4, 4, Color.Orange, Color.DarkBlue);
            raylibTexture = Raylib.LoadTextureFromImage(checks);
            Raylib.SetTextureFilter(raylibTexture, TextureFilter.Bilinear);
            Raylib.UnloadImage(checks);
        }

        static string File(string name) => Path.Combine(AppContext.BaseDirectory, "Graphics", "Shaders", name);

        public byte[] Ours()
        {
            canvas.Prepare(64, 64);
            canvas.Begin();
            canvas.Clear(new Vector4(.1f, .2f, .3f, 1));
            shader.Use();
            shader.Set("stripes", stripes);
            crossed.Draw();
            GpuState.UseTransparent(Blending.Add);
            shader.Set("shift", new Vector3(.3f, .2f, 0));
            crossed.Draw();
            shader.Set("shift", Vector3.Zero);
            canvas.CopyTo(Picture);
            GpuState.Restore();
            return Picture.Read();
        }

        public byte[] Raylibs()
        {
            Raylib.BeginTextureMode(raylibTarget);
            Raylib.ClearBackground(Color.DarkGray);
            Raylib.BeginMode3D(new Raylib_cs.Camera3D(new(2, 2, 2), Vector3.Zero, Vector3.UnitY, 45, CameraProjection.Perspective));
            Raylib.DrawCube(Vector3.Zero, 1, 1, 1, new Color(200, 80, 40, 160));
            Raylib.DrawSphere(new(.4f, .4f, 0), .5f, Color.Green);
            Raylib.EndMode3D();
            Raylib.DrawTexturePro(raylibTexture, new(0, 0, 20, 20), new(0, 0, 30, 30), Vector2.Zero, 10, new Color(255, 255, 255, 200));
            Raylib.EndTextureMode();
            var picture = Raylib.LoadImageFromTexture(raylibTarget.Texture);
            var bytes = new Span<byte>(picture.Data, picture.Width * picture.Height * 4).ToArray();
            Raylib.UnloadImage(picture);
            return bytes;
        }

        public void Dispose()
        {
            shader.Dispose();
            stripes.Dispose();
            crossed.Dispose();
            canvas.Dispose();
            Picture.Dispose();
            Raylib.UnloadRenderTexture(raylibTarget);
            Raylib.UnloadTexture(raylibTexture);
        }
    }

    [StructLayout(LayoutKind.Sequential)]
    readonly record struct Corner(Vector3 At) : IVertex
    {
        public static IReadOnlyList<VertexAttribute> Attributes => [new(3, ComponentType.Float)];
        public Vector3 Position => At;
    }
}
