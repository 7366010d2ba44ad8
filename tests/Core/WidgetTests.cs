using System.Globalization;
using SkiaSharp;

namespace Vexillora.Core.Tests;

/// <summary>Tests small controls that many screens share, such as shields, stars and countdowns.</summary>
public class WidgetTests : ClientTest
{
    Element row = null!;

    protected override string Configuration => "{}";

    T Make<T>(string template, Dictionary<string, string>? values = null) where T : Component
    {
        if (row == null)
        {
            var sheet = World.ActiveScene.Root.Add(new Element { Style = "sheet" });
            row = sheet.Add(new Element { Flow = Flow.Grid, Columns = 10, Gap = 20, Width = 1200 });
        }
        var made = GameClient.Layouts.Get("Widgets").Make(template, values);
        row.Add(made);
        return made.Get<T>()!;
    }

    [Fact]
    public void Shields_stars_and_badges_show_their_numbers()
    {
        foreach (var level in new[] { 0, 5, 6, 13, 18, 25, 30 }) Make<ShieldLvL>("levelshield").DrawLvL(level);
        var shield = Make<ShieldLvL>("levelshield");
        shield.Draw(54000);
        shield.LvlMinus();
        Assert.Equal(9, shield.lvl);
        foreach (var score in new[] { 0, 3, 7, -2 }) Make<StarsForBox>("stars").DrawStars(score);
        Make<ShieldLvLStars>("levelstars").DrawStars(2);

        var places = new[] { 0, 1, 2, 3, 4, 10, 11, 50, 51, 100, 101, 450, 1000, 1001 }.Select(p => (p, Make<TopBadge>("topbadge").Draw(p)));
        Assert.Equal([(0, 0), (1, 1), (2, 2), (3, 3), (4, 10), (10, 10), (11, 50), (50, 50), (51, 100), (100, 100), (101, 200), (450, 500), (1000, 1000), (1001, 0)], places);
        foreach (var (position, icon) in new[] { (2, "places/2"), (7, "places/10") }) // the second clan has its own medal, but the reward of the third
        {
            var medal = Make<TopBadge>("topbadge");
            medal.DrawClan(position);
            Assert.Equal(icon, medal.Node.Need<Icon>("img").IconName);
        }

        Assert.Equal(5, Make<HallOfFameBadge>("halloffame").Draw(5, 1500));
        var badge = Make<HallOfFameBadge>("halloffame");
        badge.Draw(3, 0);
        Assert.Equal(7, badge.Draw(-1, 7));
        Assert.Equal(0, Make<HallOfFameBadge>("halloffame").Draw(0, 0));

        Make<Flags>("flag").Draw("hu");
        Make<Flags>("flag").Draw2("xe", false);
        Make<TimeCoundown>("timecountdown").targetTime = Clock.GetUtcNow().UtcDateTime.AddHours(26);
        var untilMidnight = Make<TimeCoundown>("timecountdown");
        untilMidnight.bgRed.SetActive(true);
        Wait(.2);
        Assert.Equal("11º59'", untilMidnight.label.Value); // counts to midnight in UTC, in every time zone
        SaveScreenshot("widgets");
    }

    [Theory]
    [InlineData("1.02:05:00", "1☼2º")]
    [InlineData("02:05:09", "2º5'")]
    [InlineData("00:05:09", "5'9\"")]
    [InlineData("00:00:59", "0'59\"")]
    [InlineData("-00:00:10", "--:--")]
    public void A_countdown_shows_two_units(string left, string text) => Assert.Equal(text, TimeCoundown.Format(TimeSpan.Parse(left, CultureInfo.InvariantCulture)));

    [Fact]
    public void An_image_from_the_network_replaces_its_placeholder()
    {
        using var bitmap = new SKBitmap(32, 18);
        var png = bitmap.Encode(SKEncodedImageFormat.Png, 100).ToArray();
        var asked = new List<string>();
        var (fetch, whole) = (WebPictures.Fetch, Task.FromResult(png));
        WebPictures.Fetch = address =>
        {
            asked.Add(address);
            return address.Contains("late") && asked.Count < 3 ? Task.FromException<byte[]>(new HttpRequestException("not yet")) : address.Contains("text") ? Task.FromResult("<html>"u8.ToArray()) : whole;
        };
        var ends = new List<bool>();
        var picture = new NetPicture { Url = "http://a.example/late.png", Done = ends.Add };
        var scroll = picture.Add(new Element("scroll"));
        World.ActiveScene.Root.Add(picture);
        WaitUntil(() => ends.Count == 1);
        Assert.Equal((3, 32, false), (asked.Count, picture.Image?.Width, scroll.ActiveSelf));

        picture.Url = "http://a.example/text";
        Assert.True(picture.Image is null && scroll.ActiveSelf);
        WaitUntil(() => ends.Count == 2);
        picture.Url = "file:///secret.png"; // never requested
        WaitUntil(() => ends.Count == 3);
        Assert.Equal([true, false, false], ends);
        Assert.Equal((4, true), (asked.Count, scroll.ActiveSelf));
        picture.Destroy();
        WebPictures.Fetch = fetch;
    }

    [Fact]
    public void A_panel_can_burn_away_and_return()
    {
        Main.ChangeScene("RateScene");
        Wait(1);
        var panel = World.Find<Element>("Panel")!;
        var done = 0;
        UIVFXDissolve.DissolveOut(panel, 1, 0, () => done++, World.Find<Element>("SendButton"));
        Wait(.4);
        SaveScreenshot("burning");
        Wait(.7);
        Assert.Equal((1, false), (done, panel.Active));
        UIVFXDissolve.DissolveIn(panel, 1);
        Wait(1.2);
        Assert.True(panel.Active && panel.GetAll<Element>().All(e => e.Effect is null && e.Opacity == 1));

        UniversalFader.FadeIn(panel, .3f, .1f, () => done = -9);
        UniversalFader.FadeOut(panel, 0, 0, true, () => done++);
        Assert.Equal((2, false), (done, panel.ActiveSelf));
        Wait(1);
        Assert.Equal(2, done);
    }
}
