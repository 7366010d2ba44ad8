using System.Numerics;

namespace Vexillora.Engine.Tests.Animation;

public sealed class AnimatorTests : IDisposable
{
    const string Data = """
        {
          "stances": { "low": { "hand": [0, 0, 0], "foot": [1, 0, 0] }, "high": { "from": "low", "hand": [0, 4, 0] } },
          "clips": {
            "wave": { "stance": "low", "length": 2, "loop": 1, "events": { "ping": 1.5, "start": 0.5 }, "keys": [ { "t": 1, "ease": "linear", "hand": [0, 2, 0] }, { "t": 2, "ease": "linear", "hand": [0, 0, 0] } ] },
            "rise": { "stance": "high", "length": 10, "keys": [] },
            "jump": { "stance": "low", "length": 1, "next": "idle", "events": { "landed": 1 }, "keys": [] },
            "rest": { "stance": "low", "length": 4, "loop": 0, "keys": [] }
          }
        }
        """;

    sealed class ArmRig : Rig
    {
        public override IReadOnlyList<string> Handles { get; } = ["Hand", "Foot"];
    }

    readonly string file = Path.GetTempFileName();
    readonly World world = new();
    readonly List<string> raisedEvents = [];
    readonly Node node;
    readonly Animator animator;

    public AnimatorTests()
    {
        File.WriteAllText(file, Data);
        node = new Node("arm");
        animator = node.Add<Animator>(a => (a.Clips, a.IdleClip) = (new ClipLibrary(file, new ArmRig()), "rest"));
        animator.EventReached += raisedEvents.Add;
        world.PersistentScene.Root.Add(node);
    }

    public void Dispose() => File.Delete(file);

    void Run(double seconds)
    {
        for (var left = seconds; left > 1e-6; left -= .1) world.Step(.1);
    }

    /// <summary>
    /// Each new pose of a character costs a frame, which is slow without a graphics card. So idle animations first run with fewer poses,
    /// and then stop.
    /// </summary>
    [Fact]
    public void Idle_animations_slow_down_and_stop_without_a_graphics_card()
    {
        var quality = Quality.Current;
        var poses = 0;
        animator.PoseChanged += _ => poses++;
        animator.Play("rest");
        try
        {
            Quality.Current = Quality.Low;
            Assert.InRange(Poses(10), 57, 61);
            Poses(25);
            Assert.Equal(0, Poses(5));
            animator.Play("wave"); // only the idle animation slows down and stops
            Assert.InRange(Poses(1), 29, 31);
            animator.Play("rest"); // returns to the idle pose, then stops again
            Assert.Equal(1, Poses(5));
            Quality.Current = Quality.High;
            Assert.InRange(Poses(1), 29, 31);
        }
        finally
        {
            Quality.Current = quality;
        }

        int Poses(int seconds)
        {
            poses = 0;
            for (var i = 0; i < seconds * 30; i++) world.Step(1 / 30.0);
            return poses;
        }
    }

    [Fact]
    public void Animation_events_follow_the_clips_time_in_each_loop()
    {
        animator.Play("wave");
        Run(4);                                    // the clip's second half (1 s to 2 s) repeats, so "ping" comes at 1.5, 2.5 and 3.5 s
        Assert.Equal(["start", "ping", "ping", "ping"], raisedEvents);
        raisedEvents.Clear();
        animator.Speed = .5f;
        Run(2);
        Assert.Equal(["ping"], raisedEvents);
        raisedEvents.Clear();
        node.SetActive(false); // hidden animations stand still
        Run(4);
        Assert.Empty(raisedEvents);
    }

    [Fact]
    public void A_crossfade_lasts_a_fraction_of_the_new_clip_and_clips_can_start_anywhere()
    {
        animator.Play("wave", .25f);
        Run(.1);
        Assert.Equal(1.2f, animator.Pose[0].Y, .01f);
        animator.CrossFade("rise");                // fades for 1 s, a tenth of the clip's length
        Run(.5);
        Assert.Equal((1.2f + 4) / 2, animator.Pose[0].Y, .01f);
        Run(.5);
        Assert.Equal(new Vector3(0, 4, 0), animator.Pose[0]);
        animator.Play("rise"); // is playing already, so it continues
        Assert.Equal(1, animator.Time, .01f);
    }

    [Fact]
    public void The_next_clip_follows_unless_an_event_handler_has_started_another()
    {
        animator.Play("jump");
        Run(1.2);
        Assert.Equal("rest", animator.ClipName);
        animator.EventReached += id => { if (id == "landed") animator.CrossFade("rise"); };
        animator.Play("jump");
        Run(1.2);
        Assert.Equal("rise", animator.ClipName);
    }

    [Theory]
    [InlineData("\"rest\"", "\"gone\"", "")]
    [InlineData("\"next\": \"idle\"", "\"next\" \"idle\"", ", line ")]
    [InlineData("\"next\": \"idle\"", "\"next\": \"sleep\"", "\"sleep\"")]
    [InlineData("\"hand\": [0, 2, 0]", "\"hend\": [0, 2, 0]", "hend")]
    [InlineData("\"stance\": \"high\"", "\"stance\": \"hihg\"", "rise")]
    public void An_error_in_the_file_names_its_position(string right, string wrong, string named)
    {
        File.WriteAllText(file, Data.Replace(right, wrong));
        if (named == "") Assert.Throws<KeyNotFoundException>(() => new ClipLibrary(file, new ArmRig())["rest"]);
        else Assert.Contains(named, Assert.Throws<InvalidDataException>(() => new ClipLibrary(file, new ArmRig())).Message);
    }
}
