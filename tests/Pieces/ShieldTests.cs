using SkiaSharp;

namespace Vexillora.Pieces.Tests;

public class ShieldTests : ClientTest
{
    protected override string Configuration => "{}";

    ClanShield Hang(float size = 60) => World.ActiveScene.Root.Add(new Element { Width = size, Height = size }).Add<ClanShield>();

    static string Look(ClanShield shield) => string.Join(' ',
        new[] { shield.generatorPattern1, shield.generatorPattern2, shield.generatorIcon, shield.frame }.Select(layer => layer.Picture is { Length: > 0 } picture ? picture[5..] + layer.Color : "-"));

    [Theory]
    [InlineData("0102010000100", "base#CC0000 pattern-1#0066CC - -")]
    [InlineData("102010000100", "base#CC0000 pattern-1#0066CC - -")] // a code that was sent as a number has no leading zero
    [InlineData("CLANSHIELD_03_04_02_012_04_05", "base#00A308 pattern-2#000000 icon-12#FFCC00 frame-5")]
    [InlineData("0503000230300", "base#8100B4 - icon-23#BED0DB -")]
    [InlineData("", "base#CC0000 pattern-1#0066CC - -")]
    [InlineData("0", "base#CC0000 pattern-1#0066CC - -")]
    [InlineData("0000000000000", "base#CC0000 pattern-1#0066CC - -")]
    [InlineData("sword & shield", "base#CC0000 pattern-1#0066CC - -")]
    [InlineData("-102010000100", "base#CC0000 pattern-1#0066CC - -")]
    [InlineData("CLANSHIELD_102010000100", "base#CC0000 pattern-1#0066CC - -")]
    [InlineData("0103990000100", "base#CC0000 pattern-1#0066CC - -")] // there is no such pattern
    public void A_shields_code_determines_its_layers(string code, string layers)
    {
        var shield = Hang();
        shield.Draw(code);
        Assert.Equal(layers, Look(shield));
    }

    [Fact]
    public void A_shield_keeps_layers_that_a_new_code_doesnt_contain()
    {
        var shield = Hang();
        shield.Draw("0304020120400");
        shield.DrawFrameIndex(5);
        shield.Draw("0304020990400"); // an emblem that doesn't exist
        Assert.Equal("base#00A308 pattern-2#000000 icon-12#FFCC00 frame-5", Look(shield));
        shield.DrawGeneratorDefault();
        shield.DrawFrame("frame-99");
        Assert.Equal(("frame-5", "0102010000100"), (shield.fid, shield.id));
        Assert.Equal("base#CC0000 pattern-1#0066CC - frame-5", Look(shield));

        // Lists use their rows again for other clans.
        shield.DrawOfClan("0102010000100", 850000);
        Assert.Equal("base#CC0000 pattern-1#0066CC - frame-4", Look(shield));
        shield.DrawOfClan("", 0);
        Assert.Equal("base#CC0000 pattern-1#0066CC - -", Look(shield));
    }

    [Fact]
    public void A_shield_looks_the_same_in_every_size_and_in_3D()
    {
        const string Code = "0304020120405";
        SKColor[] Colours(SKBitmap bitmap) => [.. new[] { (.29f, .33f), (.72f, .27f), (.5f, .45f), (.16f, .48f) }.Select(at => bitmap.GetPixel((int)(at.Item1 * bitmap.Width), (int)(at.Item2 * bitmap.Height)))];
        var large = Colours(Photograph(Code, 480));
        Assert.True(large.Distinct().Count() == 4, "the four places must differ, else this test sees nothing");
        foreach (var colours in new[] { Colours(Photograph(Code, 48)), Colours(Hung(Code)) })
            foreach (var (a, b) in large.Zip(colours))
                Assert.True(Math.Abs(a.Red - b.Red) + Math.Abs(a.Green - b.Green) + Math.Abs(a.Blue - b.Blue) < 60, $"{a} and {b}");
    }

    SKBitmap Photograph(string code, int size)
    {
        var shield = Hang(size);
        ((Element)shield.Node).Anchor = "left top";
        shield.Draw(code);
        Wait(.1);
        using var surface = SKSurface.Create(new SKImageInfo(1280, 720));
        Ui.RedrawAll();
        Ui.Draw(surface.Canvas);
        shield.Node.Destroy();
        var wide = (int)(size * ShieldDrawing.Ratio);
        using var part = surface.Snapshot(new SKRectI((size - wide) / 2, 0, (size + wide) / 2, size));
        return SKBitmap.FromImage(part);
    }

    SKBitmap Hung(string code)
    {
        var shield = World.ActiveScene.Root.Add(new Node3D("ClanShield3D")).Add<ClanShield>();
        shield.Draw(code);
        Assert.True(shield.is_3d && shield.Node.Find<Model3D>("generator") is { Mesh: not null });
        return ShieldDrawing.Paint(shield);
    }
}
