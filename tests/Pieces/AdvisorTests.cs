/*
 * Drives the static TutorialV2 pages inside a loaded scene: a test shows a page, moves the clock
 * with Wait, then reads the page's elements, the node tree or the Trace of sent messages.
 * TutorialV2 and Main hold static state, so the constructor prepares the scene, a listener and an
 * empty reward before each test. The waits are chosen to fall between animation steps, so a
 * changed duration in TutorialV2 can break a test although the end result is right.
 */
namespace Vexillora.Pieces.Tests;

public class AdvisorTests : ClientTest
{
    protected override string Configuration => "{}";

    /// <summary>
    /// Receives the listener's words in order of arrival, so tests can compare the sequence and not
    /// only the number of messages.
    /// </summary>
    readonly List<string> heard = [];

    public AdvisorTests()
    {
        World.Load("Gallery");
        Wait(.1);
        // The listener sits in the persistent scene, outside the active scene where the pop-ups
        // are counted. The callback swaps its own list for the test's, otherwise the messages
        // would never reach heard.
        World.PersistentScene.Root.Add(new Node("listener")).Add<Listener>(l => l.Heard = heard);
        // A static field keeps its value between tests, and a reward left there would be picked up
        // by the next Show.
        Main.rewardData = JsonValue.Missing;
    }

    /// <summary>
    /// The handlers are private and have no direct caller here: they are reached by their names, so
    /// a renamed handler would silently hear nothing.
    /// </summary>
    sealed class Listener : Component
    {
        public List<string> Heard = [];
        void ON_VXSOLDIER_ROTATE_DISABLE() => Heard.Add("still");
        void ON_VXSOLDIER_ROTATE_ENABLE() => Heard.Add("turn");
        void LangSelectContentClosed() => Heard.Add("language");
    }

    static TutorialV2DefaultData Data(string id = "wolforder_alert", string character = "ADVISOR_TALK", string extra = "{}") =>
        new() { id = id, character = character, message = "Good evening!", extraData = JsonValue.Parse(extra) };

    /// <summary>
    /// Looks at direct children of the active scene's root only; a value of 2 means that a new page
    /// was stacked on an old one instead of replacing it.
    /// </summary>
    int PopUps => World.ActiveScene.Root.Children.Count(node => node.Name == "AdvisorPopup");

    string Bubble => TutorialV2.actMsg!.Value;
    /// <summary>
    /// Joins the names of the active poses, so two poses shown at once give "A B" and fail the
    /// comparison with a single name.
    /// </summary>
    string Pose => string.Join(' ', TutorialV2.actCharacter!.Elements.Where(pose => pose.ActiveSelf).Select(pose => pose.Name));
    string Arrow => string.Join(' ', TutorialV2.messageBubble!.Elements.OfType<Icon>().Where(arrow => arrow.ActiveSelf).Select(arrow => arrow.Name));
    bool HasNo => TutorialV2.content!.Find("NoButton")!.ActiveSelf;

    /// <summary>
    /// The quotes make the word match as a whole JSON string. Trace keeps growing during a test, so
    /// the count is a running total, not the number since the last check.
    /// </summary>
    int Sent(string word) => Trace.Count(line => line.Contains("Send") && line.Contains($"\"{word}\""));

    /// <summary>Checks that no part of the advisor's page still covers the screen, which would block the game.</summary>
    void AssertNothingIsLeft()
    {
        Assert.Equal(0, PopUps);
        // An empty frame brings the interface up to date before the hit test. An invisible cover
        // left over the screen would be hit at this point instead of tabMotion.
        Ui.Handle(new InputFrame());
        Assert.Equal("tabMotion", Ui.Hit(new(640, 20))!.Name);
    }

    [Fact]
    public void The_advisors_page_appears_in_steps()
    {
        TutorialV2.Show(Data(), false);
        // Before any time has passed the background is transparent, and bubble and content are
        // shifted by 50 in opposite directions.
        Assert.Equal((0, -50, 50), (TutorialV2.bg!.Opacity, TutorialV2.messageBubble!.ShiftY, TutorialV2.dynamicContent!.ShiftY));
        // At .13 seconds only the background has begun to fade in, at .33 the bubble is half way,
        // and at .73 each part is opaque and in its place.
        Wait(.13);
        Assert.True(TutorialV2.bg.Opacity > 0 && TutorialV2.messageBubble.Opacity == 0);
        Wait(.2);
        Assert.True(TutorialV2.messageBubble.Opacity is > 0 and < 1);
        Wait(.4);
        Assert.All([TutorialV2.bg, TutorialV2.actCharacter!, TutorialV2.messageBubble, TutorialV2.dynamicContent], part => Assert.Equal((1, 0), (part.Opacity, part.ShiftY)));
        // Show sends "turn" before "still", so the last word after it is "still". Showing a page
        // again repeats the pair.
        Assert.Equal(["turn", "still"], heard);

        // With true as second argument the final state is reached without a Wait, and the open
        // page is replaced.
        TutorialV2.Show(Data(), true);
        Assert.All([TutorialV2.bg, TutorialV2.actCharacter!, TutorialV2.messageBubble, TutorialV2.dynamicContent], part => Assert.Equal((1, 0), (part.Opacity, part.ShiftY)));
        Assert.Equal(["turn", "still", "turn", "still"], heard);
        Assert.Equal(1, PopUps);
    }

    /// <summary>
    /// The delays hit different stages: nothing visible yet, only the background fading, the bubble
    /// partly visible, and the page complete.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(.1)]
    [InlineData(.35)]
    [InlineData(2)]
    public void The_advisor_can_be_closed_at_any_time(double after)
    {
        TutorialV2.Show(Data(), false);
        Wait(after);
        // Hide must also stop a fade-in that is still running; otherwise the opacity would rise
        // above this value after the call.
        var seen = TutorialV2.messageBubble!.Opacity;
        TutorialV2.Hide(false);
        Wait(.03);
        Assert.True(TutorialV2.messageBubble.Opacity <= seen, "nothing flashes up while it goes");
        TutorialV2.Hide(false); // an impatient second call
        Wait(.8);
        AssertNothingIsLeft();
        // With no page open, these calls must neither fail nor bring a page back.
        TutorialV2.Hide(false);
        TutorialV2.SetMessage("Anybody there?", true);
        TutorialV2.SetCharacter("ELF_OK", true);
        AssertNothingIsLeft();
    }

    [Fact]
    public void A_page_that_opens_while_another_one_closes_stays_open()
    {
        TutorialV2.Show(Data(), false);
        Wait(1);
        TutorialV2.Hide(false);
        Wait(.5);
        // Opens two pages in a row half a second after Hide. The long wait that follows gives a
        // late clean-up of the first page time to remove the new one by mistake, and the second
        // Show must win over the first.
        TutorialV2.Show(Data("nobody's page", "PIRATE_TALK_1"), false);
        TutorialV2.Show(Data("nobody's page", "QUEEN_TALK_1"), false);
        Wait(2);
        Assert.Equal((1, "QUEEN_TALK_1"), (PopUps, Pose));
        Assert.Equal(1, TutorialV2.bg!.Opacity);
        // The button is there because an unknown page id gets one. The check follows without a
        // Wait, so this click has to remove the page at once.
        Click("NoButton");
        AssertNothingIsLeft();
    }

    /// <summary>
    /// A known page has the "no" button only if its extra data asks for it. An unknown id has it
    /// even with empty data, as nothing else is certain to close such a page.
    /// </summary>
    [Theory]
    [InlineData("wolforder_alert", "{}", false)]
    [InlineData("wolforder_alert", """{"no":false}""", false)]
    [InlineData("wolforder_alert", """{"no":true}""", true)]
    [InlineData("nobody's page", "{}", true)]
    public void Every_page_can_be_closed(string id, string extra, bool no)
    {
        TutorialV2.Show(Data(id, extra: extra), true);
        Assert.Equal(no, HasNo);
    }

    [Fact]
    public void Page_and_speech_bubble_are_beside_the_character()
    {
        TutorialV2.Show(Data(character: "MERCHANT_TALK_1"), true);
        // Layout, arrow and content position belong together: "right" goes with arrow_right and a
        // negative X, "left" with arrow_left and a positive X. A new character on an open page has
        // to switch all three.
        Assert.Equal(("right", "arrow_right"), (TutorialV2.layout, Arrow));
        Assert.True(TutorialV2.dynamicContent!.X < 0);
        Wait(.5);
        TutorialV2.SetCharacter("DRAGONMASTER_TALK_1", true);
        TutorialV2.SetMessage("My turn.", true);
        Wait(.5);
        Assert.Equal(("left", "arrow_left", "DRAGONMASTER_TALK_1", "My turn."), (TutorialV2.layout, Arrow, Pose, Bubble));
        Assert.True(TutorialV2.dynamicContent!.X > 0);
        // The second unknown name matters: then "default" is both the old and the new pose, and
        // hiding the old one last would leave none active.
        foreach (var stranger in (string[])["somebody new", "somebody else"])
        {
            TutorialV2.SetCharacter(stranger, true);
            Wait(.5);
            Assert.Equal("default", Pose);
        }
    }

    [Fact]
    public async Task Every_pose_has_an_image_and_every_page_a_layout()
    {
        TutorialV2.Show(Data(), true);
        var poses = TutorialV2.actCharacter!.Elements.Select(pose => pose.Name).ToList();
        // Keeps the loop from passing on an empty list; the number has to be adapted when a pose
        // is added or removed.
        Assert.Equal(19, poses.Count);
        foreach (var pose in poses)
        {
            TutorialV2.SetCharacter(pose, false);
            // Images load asynchronously, so the check has to wait for the task and not just for
            // game time.
            await TutorialV2.ImageLoading;
            Wait(.1);
            Assert.NotNull(TutorialV2.actCharacter!.Need<Picture>(pose).Image);
        }
        // Takes the ids from the dictionary, so a newly registered page is tested without a change
        // here.
        foreach (var page in TutorialV2.dynamicContents.Keys)
        {
            TutorialV2.Show(Data(page), true);
            Wait(.1);
            Assert.NotNull(TutorialV2.dynamicContent);
        }
    }

    [Fact]
    public void Only_the_reward_that_was_shown_is_confirmed()
    {
        Main.rewardData = JsonValue.Parse("""{"id":7,"description":"gold:100,boosters:half:1"}""");
        TutorialV2.Show(Data(), true);
        var newer = Main.rewardData = JsonValue.Parse("""{"id":8}"""); // arrives while the player reads
        // The first call sends id 7, the reward present at Show, although Main already holds id 8.
        // The second call sends nothing, and the newer reward stays for its own page.
        TutorialV2.SendReward();
        TutorialV2.SendReward();
        Assert.Equal(1, Sent("reward"));
        Assert.Contains(Trace, line => line.Contains("\"reward\"") && line.Contains("\"id\":7"));
        Assert.Same(newer, Main.rewardData);

        TutorialV2.Show(Data(), true);
        // A different object with the same id counts as the shown reward: it is sent, bringing the
        // total to 2, and then cleared. The comparison must therefore use the id, not the
        // reference.
        Main.rewardData = JsonValue.Parse("""{"id":8}"""); // the same reward again, after a reconnect
        TutorialV2.SendReward();
        Assert.Equal((2, false), (Sent("reward"), Main.rewardData.Exists));
    }

    [Fact]
    public void Delayed_steps_end_when_their_page_closes()
    {
        var steps = new List<string>();
        TutorialV2.Show(Data(), true);
        // "replaced" is due at 1 second, but the next Show at .5 cancels it. "in time" runs .5
        // seconds after that Show, before Hide at .7; "leaving" would be due .3 seconds after Hide
        // and must be dropped.
        TutorialV2.RunAfter(1, () => steps.Add("replaced"));
        Wait(.5);
        TutorialV2.Show(Data(), true);
        TutorialV2.RunAfter(.5, () => steps.Add("in time"));
        TutorialV2.RunAfter(1, () => steps.Add("leaving"));
        Wait(.7);
        TutorialV2.Hide(false);
        Wait(2);
        Assert.Equal(["in time"], steps);
    }

    [Fact]
    public void A_page_can_show_and_remove_cards()
    {
        TutorialV2.Show(Data(), true);
        Wait(.1);
        var table = TutorialV2.dynamicContent!.Add(new Element("cards") { Width = 500, Height = 200 }).Add<AllCardsLayout>();
        var (button, steps) = (TutorialV2.dynamicContent.Need<Button>("OkButton"), new List<string>());
        TutorialV2.ShowCards(table, "\"gold:2000,emerald:5,ruby:1,boosters:half:2\"", button, () => steps.Add("next"));
        // The surrounding quotes and the final summary "boosters:half:2" are removed before the
        // cards are drawn.
        Assert.Equal("gold:2000,emerald:5,ruby:1", table.currentDescription);
        Wait(2);
        button.Click();
        TutorialV2.HideCards(table, () => steps.Add("gone"));
        // The callback of HideCards waits for the cards to leave: it has not run after .7 seconds,
        // but has after .9.
        Wait(.7);
        Assert.Equal(["next"], steps);
        Wait(.2);
        Assert.Equal(["next", "gone"], steps);
    }

    [Fact]
    public void The_list_of_languages_begins_with_the_computers_language()
    {
        // Has to be set before Show, which builds the list from it.
        Lang.DeviceLanguage = "hu";
        TutorialV2.Show(Data("logout_lang_select"), false);
        Wait(1);
        Ui.Handle(new InputFrame());
        SaveScreenshot("advisor-language");
        var list = World.Find<VirtualList>("Scroll")!;
        var rows = list.Elements.Select(row => row.Need<Text>("Label").Value).ToList();
        Assert.Equal(["Vexillora : Magyar", "Vexillora : English", "Vexillora : Română"], rows.Take(3));
        Assert.False(World.Find<Button>("OkButton")!.Enabled);

        // Two choices in a row show that the highlight moves: Assert.Single fails if the first row
        // keeps it.
        Press("xe");
        Press("de");
        Assert.Equal("de", Assert.Single(list.Elements, row => row.Find("BG_HI")!.Active).Argument);
        Click("OkButton");
        Assert.Equal(("de", "de"), (Lang.langId, Storage.Settings.Text("langId")));
        // Counts one word only, because heard also holds the "turn" and "still" of the page.
        Assert.Equal(1, heard.Count(word => word == "language"));
        Wait(1);
        AssertNothingIsLeft();

        Element? Row(string language) => list.Elements.FirstOrDefault(row => row.Active && row.Argument == language);

        void Press(string language)
        {
            // The list has rows only around its current position, so this jumps through positions
            // 0 to 16 until the language turns up. Each jump needs a frame before the rows change;
            // a language that isn't found ends in a null reference.
            for (var i = 0; i < 17 && Row(language) is null; i++)
            {
                list.JumpTo(i);
                Ui.Handle(new InputFrame());
            }
            Row(language)!.Get<Button>()!.Click();
            Ui.Handle(new InputFrame());
        }
    }

    /// <summary>
    /// The last string has one pose per step, so it also sets the number of steps: five for the
    /// first page, four for the second.
    /// </summary>
    [Theory]
    [InlineData("wolforder_alert", "wolforder_alert_", "ADVISOR_TALK ADVISOR_TALK_2 ADVISOR_TALK ADVISOR_TALK_2 ADVISOR_TALK")]
    [InlineData("wolforder_alert_onboarding", "wolforder_onboarding_alert_", "QUEEN_TALK_1 ADVISOR_TALK ELF_OK MESSENGER_TALK_1")]
    public void The_advisors_story_leads_to_the_account_page(string page, string words, string poses)
    {
        TutorialV2.Show(Data(page), false);
        var step = 0;
        foreach (var pose in poses.Split(' '))
        {
            Wait(1);
            step++;
            // The step number forms both the text key and the node name: step 2 of the first page
            // expects wolforder_alert_2 and only phase2 active.
            Assert.Equal((pose, Lang.Get(words + step)), (Pose, Bubble));
            Assert.Equal(["phase" + step], TutorialV2.dynamicContent!.Descendants().Where(node => node.Name.StartsWith("phase") && node.Active).Select(node => node.Name));
            SaveScreenshot($"advisor-{page}-{step}");
            Click("OkButton");
            // Follows without a Wait. If it counted, the next round would find the page one step
            // too far.
            ClickAgain(); // a double click must only turn one page
        }
        Wait(1);
        Assert.Equal("AccountManagement", Screen);
    }

    [Fact]
    public void A_new_players_match_is_explained_step_by_step()
    {
        // The duration is in milliseconds. After 5 of 10 seconds the ring is at .5; the end
        // animation is still off at 6.9 seconds and on at 7.1, so it starts with about 3 seconds
        // left.
        Say("TUTORIAL", "castle", 10_000);
        Wait(.1);
        Assert.Equal(("MESSENGER_TALK_1", "Look!"), (Pose, Bubble));
        var (ring, end) = (World.Find<Gauge>("Image")!, World.Find("EndAnim")!);
        Assert.NotNull(World.Find("Illustration/thing") ?? World.Find<Element>("Illustration")!.Children.Single());
        Wait(4.9);
        Assert.Equal(.5f, ring.Value, .02f);
        Wait(1.9);
        Assert.False(end.ActiveSelf);
        Wait(.2);
        Assert.True(end.ActiveSelf);
        SaveScreenshot("advisor-match");
        // Each click counts here, even without a pause between them.
        for (var i = 0; i < 3; i++) World.Find<Button>("StepButton")!.Click();
        Assert.Equal(3, Sent("tutorial_step"));

        // An unknown picture must not prevent the page. The ring starts afresh (5.9 of 6 seconds
        // left is about .98), and a phase this short gets no end animation, even with .9 seconds
        // left.
        Say("TUTORIAL", "no such picture", 5999);
        Wait(.1);
        Assert.Equal(1, PopUps);
        Assert.True(World.Find<Gauge>("Image")!.Value > .97f);
        Wait(5);
        Assert.False(World.Find("EndAnim")!.ActiveSelf);

        heard.Clear();
        // Another phase closes the page immediately, as no Wait precedes the check. Clearing heard
        // first leaves only the "turn" of the closing.
        Say("SELECTION", "", 0);
        AssertNothingIsLeft();
        Assert.Equal(["turn"], heard);

        static void Say(string phase, string picture, float duration)
        {
            // The state must be stored before the call below, which takes no arguments and draws
            // from this static field.
            GameEngineV2Main.gameData = new GameState { phase = phase, tut_chr = "MESSENGER_TALK_1", tut_msg = "Look!", tut_img = picture, duration = duration };
            TutorialV2.DrawGameSateChange();
        }
    }
}
