/*
 * Tests reward cards from the text to the screen: RewardText splits a description such as
 * "gold:5,ruby:1", AllCardsLayout deals a Card for each entry, and HorizontalCardScroller moves a
 * row of them. Cards are created in the active scene and watched at chosen moments with Wait, so
 * the expected faces depend on the animation times. Sounds go to a recording device that the
 * constructor puts into the shared SoundManager.
 */
using Vexillora.Engine.Tests;

namespace Vexillora.Pieces.Tests;

public class CardTests : ClientTest
{
    protected override string Configuration => "{}";

    readonly RecordingSoundDevice loudspeakers = new();

    /// <summary>
    /// The mixer belongs to a singleton and must be replaced before a card makes a sound. The fixed
    /// seed makes its random choices the same in each run.
    /// </summary>
    public CardTests() => SoundManager.instance.Mixer = new SoundMixer(loudspeakers, new Random(1));

    Card Make(string type, string value)
    {
        var node = World.ActiveScene.Root.Add(GameClient.Layouts.Make(nameof(Card)));
        return node.Get<Card>()!.SetType(type).SetValue(value);
    }

    AllCardsLayout Table() => World.ActiveScene.Root.Add(new Element("table") { Width = 700, Height = 300 }).Add<AllCardsLayout>();

    /// <summary>
    /// Leaves out inactive cards, so an emptied table gives an empty list whether its cards were
    /// removed or only hidden.
    /// </summary>
    static List<Card> Dealt(AllCardsLayout table) => [.. table.Node.GetAll<Card>().Where(card => card.Node.Active)];

    /// <summary>Returns what each card shows: the colour of its front, "back", or "turning".</summary>
    static string Faces(AllCardsLayout table) => string.Join(' ', Dealt(table).Select(card => (card.front.ScaleX, card.back.ScaleX) switch
    {
        (1, 0) => card.frontBg.Tint,
        (0, 1) => "back",
        _ => "turning",
    }));

    /// <summary>
    /// The gold rows sit on the limits: 19999 is common, 20000 bronze, 99999 still bronze, 100000
    /// silver. Types are compared without regard to case, zero gold turns to "danger" while ruby
    /// keeps its own colour, and the largest 64-bit value must stay in the top tier instead of
    /// overflowing to a negative worth.
    /// </summary>
    [Theory]
    [InlineData("gold", "1000", "bag 1000 common")]
    [InlineData("gold", "19999", "bag 19999 common")]
    [InlineData("gold", "20000", "bag 20000 bronze")]
    [InlineData("GOLD", "99999", "bag 99999 bronze")]
    [InlineData("gold", "100000", "bag 100000 silver")]
    [InlineData("gold", "500000", "bag 500000 goldtier")]
    [InlineData("gold", "-500000", "bag -500000 common")]
    [InlineData("Gold", "500000", "bag 500000 goldtier")]
    [InlineData("half", "9", "half 9 common")]
    [InlineData("HALF", "10", "half 10 bronze")]
    [InlineData("save1", "1", "save1 1 bronze")]
    [InlineData("save3", "5", "save3 5 goldtier")]
    [InlineData("save5", "100000", "save5 100000 goldtier")] // worth more than 32 bits hold
    [InlineData("gold", "9223372036854775807", "bag 9223372036854775807 goldtier")]
    [InlineData("build", "9223372036854775807", "build 9223372036854775807 goldtier")]
    [InlineData("gold", "?", "bag ? common")]
    [InlineData("gold", "0", "bag 0 danger")]
    [InlineData("days", "free", "days  success")]
    [InlineData("ruby", "0", "- 0 ruby")]
    [InlineData("emerald", "5", "- 5 emerald")]
    public void Image_and_colour_of_a_card_depend_on_its_type_and_value(string type, string value, string look)
    {
        var card = Make(type, value);
        Assert.Equal(look, $"{(card.frontIcon.ActiveSelf ? card.frontIcon.IconName : "-")} {card.value.Value} {card.frontBg.Tint}");
        // The type comes back as it was written, "GOLD" included, but "free" is stored as an empty
        // value.
        Assert.Equal((type, value == "free" ? "" : value), (card.GetType(), card.GetValue()));
        if (value == "?") Assert.Equal("legend", card.backBg.Tint);
    }

    [Fact]
    public void A_text_instead_of_a_number_doesnt_change_the_cards_colour()
    {
        // The colour stays that of the last number, 100000; only a card that never had a number
        // falls back to "common".
        var card = Make("gold", "100000").SetValue("abc");
        Assert.Equal(("abc", "silver"), (card.value.Value, card.frontBg.Tint));
    }

    [Fact]
    public void Cards_appear_one_after_the_other_and_are_turned()
    {
        var table = Table();
        table.Draw("\"gold:20000,emerald:5,half:1\"", true, true);
        // The cards start face down and turn in a staggered way: at .5 seconds the first is
        // turning, at .9 it is done while the others turn, and at 1.4 all three are.
        Assert.Equal("back back back", Faces(table));
        Wait(.35);
        SaveScreenshot("cards-flying");
        Assert.Equal("back back back", Faces(table));
        Wait(.15);
        SaveScreenshot("cards-turning");
        Assert.Equal("turning back back", Faces(table));
        Wait(.4);
        SaveScreenshot("cards-turned");
        Assert.Equal("bronze turning turning", Faces(table));
        Wait(.5);
        Assert.Equal("bronze emerald common", Faces(table));
        // Checks that the flight leaves no offset or scale behind, which would add up when the
        // card is used again.
        Assert.All(Dealt(table), card => Assert.Equal((0, 0, 1), (((Element)card.Node).ShiftX, ((Element)card.Node).ShiftY, ((Element)card.Node).ScaleX)));
        // Reduces clip names to their kind, since several clips may serve one kind, and drops the
        // rest. The order matters: all cards appear before the magic sound, and the turns follow.
        Assert.Equal(["appears", "appears", "appears", "magic", "turn", "turn", "turn"],
            loudspeakers.Started.Select(run => run.Clip.Name).Select(name => name.Contains("appears") ? "appears" : name.Contains("magic") ? "magic" : name.Contains("turn") ? "turn" : "").Where(name => name != ""));

        table.DrawSlideOutAnim();
        Wait(.2);
        SaveScreenshot("cards-leaving");
        Wait(.6);
        Assert.Empty(Dealt(table));
        // Gives the effect four more seconds, with a frame in each, to end and clean up after the
        // cards are gone.
        for (var second = 0; second < 4; second++)
        {
            Ui.Handle(new InputFrame());
            Wait(1);
        }
        Assert.Empty(World.All<Particles>()); // the particles of the effect are removed
    }

    [Fact]
    public void New_cards_replace_those_that_are_still_moving()
    {
        var table = Table();
        table.Draw("gold:1,gold:2,gold:3", true, false);
        Wait(.5);
        // Starts the exit while cards are still being turned, then deals again .1 seconds later.
        // Neither older animation may hide or move the new cards.
        table.DrawSlideOutAnim();
        Wait(.1);
        table.Draw("half:1,ruby:2,gold:500000", true, false); // the same three cards
        Wait(2);
        Assert.Equal("common ruby goldtier", Faces(table));
        // With false as second argument the card stays face down.
        table.Draw("ruby:1", false, false);
        Wait(2);
        Assert.Equal("back", Faces(table));
        // An empty description clears the table at once, without an exit animation to wait for.
        table.Draw("", true, false);
        Assert.Empty(Dealt(table));
    }

    [Fact]
    public void Any_number_of_cards_fits_into_the_layout()
    {
        var table = Table();
        foreach (var number in new[] { 1, 2, 7, 19, 24, 45 })
        {
            table.Draw(string.Join(',', Enumerable.Repeat("half:1", number)), true, false);
            // Up to 19 cards get .2 seconds each plus one, so 7 cards have 2.4 seconds. Larger
            // deals must be finished in 1.2 seconds whatever their number.
            Wait(number < 20 ? number * .2 + 1 : 1.2);
            Ui.Handle(new InputFrame());
            SaveScreenshot($"cards-{number}");
            var places = Dealt(table).Select(card => ((Element)card.Node).BoundsInPixels).ToList();
            Assert.Equal(number, places.Count);
            Assert.All(Dealt(table), card => Assert.Equal("front", card.state));
            var room = ((Element)table.Node).BoundsInPixels;
            // Allows two pixels on each side for rounding in the layout.
            room.Inflate(2, 2);
            Assert.All(places, place => Assert.True(room.Contains(place), $"{number} cards: {place} isn't in {room}"));
            // Neighbours may overlap only in deals of up to 5 cards. Only consecutive cards are
            // compared.
            for (var i = 1; i < places.Count; i++) Assert.False(places[i].IntersectsWith(places[i - 1]) && number > 5);
        }
    }

    /// <summary>
    /// The cut is made at the last "boosters" entry and takes everything behind it, so "wings:1"
    /// goes too, while an earlier "boosters:1" stays. Without such an entry the text is kept.
    /// </summary>
    [Theory]
    [InlineData("gold:100,boosters:half:2,wings:1", "gold:100")]
    [InlineData("\"gold:100,boosters:1,boosters:2\"", "gold:100,boosters:1")]
    [InlineData("boosters:half:2", "")]
    [InlineData("gold:100", "gold:100")]
    public void The_summary_of_boosters_is_not_shown_as_a_card(string description, string cards) => Assert.Equal(cards, RewardText.WithoutSummary(description));

    /// <summary>
    /// A third part such as ":9" is ignored, and an entry without a colon gets an empty value
    /// instead of being dropped.
    /// </summary>
    [Fact]
    public void The_parser_tolerates_incomplete_rewards() =>
        Assert.Equal([("gold", "5"), ("half", ""), ("ruby", "1")], RewardText.Parse("\"gold:5:9,half,ruby:1\""));

    [Fact]
    public void A_click_turns_only_cards_that_can_be_turned()
    {
        var card = Make("half", "1");
        card.TurnAround();
        Assert.Equal("front", card.state);
        card.turnable = true;
        card.TurnAround();
        Wait(.25);
        // Comes in the middle of the turn. If it reversed the turn or queued another, the state
        // below would be "front".
        card.TurnAround(); // an impatient second click: the turn continues
        Wait(.6);
        Assert.Equal("back", card.state);
        card.TurnAround();
        Wait(.6);
        Assert.Equal(("front", 1, 0), (card.state, card.front.ScaleX, card.back.ScaleX));
    }

    [Fact]
    public void A_track_of_cards_can_scroll_to_any_card()
    {
        var strip = World.ActiveScene.Root.Add(new ScrollArea("HorizontalCardScroller") { Flow = Flow.Row, Width = 600, Height = 220, Gap = 10 });
        var track = strip.Add<HorizontalCardScroller>();
        for (var i = 0; i < 12; i++) track.AddOne(GameClient.Layouts.Make(nameof(Card)));
        // Both lie just outside the valid range 0 to 11, and both must lead to index 10 instead of
        // an exception.
        foreach (var nowhere in new[] { -1, 12 })
        {
            track.ScrollTo(nowhere, true);
            Assert.Equal(10, track.startCardIndex);
        }
        // The cards need a layout pass before the scroller can compute where the middle of card 5
        // is.
        Ui.Handle(new InputFrame());
        track.ScrollTo(5, false);
        Assert.Equal(5, track.startCardIndex);
        Wait(1.5);
        Ui.Handle(new InputFrame());
        Assert.Equal(strip.BoundsInPixels.MidX, track.cards[5].BoundsInPixels.MidX, 2f);
        track.ScrollTo(0, true);
        Ui.Handle(new InputFrame());
        // The first card can't be centred without empty space before it, so the position stops at
        // 0.
        Assert.Equal(0, strip.Position);
        track.ClearAll();
        Assert.Empty(strip.Children);
        // Scrolling an empty track must not fail, although index 0 has no card.
        track.ScrollTo(0, true);
        Assert.Equal(0, track.startCardIndex);
    }
}
