namespace Vexillora.Engine.Tests;

public class TweenTests
{
    readonly World world = new();
    float value;

    Tween Run(float from, float to, double seconds) => world.Tweens.Number(null, from, to, seconds, v => value = v);

    void Step(double seconds, float expected)
    {
        world.Step(seconds);
        Assert.Equal(expected, value, 3);
    }

    [Fact]
    public void Easing_curves_begin_at_0_and_end_at_1()
    {
        foreach (var ease in Enum.GetValues<Ease>())
        {
            Assert.Equal((0, 1), (ease.At(0), ease.At(1)));
            if (ease.ToString().StartsWith("InOut")) Assert.Equal(1, ease.At(.3f) + ease.At(.7f), 3);
        }
        Assert.Equal((.25f, .75f, .125f), (Ease.InQuad.At(.5f), Ease.OutQuad.At(.5f), Ease.InOutQuad.At(.25f)));
        Assert.True(Ease.OutBack.At(.7f) > 1 && Ease.InBack.At(.3f) < 0 && Ease.OutElastic.At(.15f) > 1);
    }

    [Fact]
    public void Tweens_support_delays_loops_and_flashes()
    {
        var ends = 0;
        Run(0, 10, 1).After(1).Then(() => ends++);
        Step(.5, 0);
        Step(1, 7.5f); // OutQuad is the default easing
        Step(.6, 10);
        Run(0, 10, 1).With(Ease.Linear).Loop(2, swinging: true).Then(() => ends++);
        Step(.7, 7);
        Step(.6, 7);
        Step(.8, 0);
        var loop = Run(0, 10, 1).With(Ease.Linear).After(2).Loop(); // each repetition begins with a pause
        Step(2.4, 4);
        Step(1, 10);
        Step(1.8, 2);
        loop.Stop();
        Run(0, 10, 1).Flash(3);
        Step(.5, 5);
        Step(.6, 10);
        Run(0, 10, 1).Flash(4);
        Step(1.1, 0);
        Assert.Equal(2, ends);
    }

    [Fact]
    public void Stopped_tweens_dont_call_back()
    {
        var owner = world.PersistentScene.Root.Add(new Node("n"));
        var ends = 0;
        Run(0, 10, 1).With(Ease.Linear).Id("x").Then(() => ends++);
        world.Tweens.Number(owner, 0, 1, 1, _ => { }).Id("y").Then(() => ends++);
        Step(.4, 4);
        world.Tweens.Stop("x");
        owner.SetActive(false); // hiding doesn't stop, destroying does
        Assert.True(world.Tweens.IsRunning("y") && !world.Tweens.IsRunning("x"));
        owner.Destroy();
        Step(2, 4);
        Assert.Equal(0, ends);
    }

    [Fact]
    public void Each_part_of_a_sequence_starts_where_the_last_one_ended()
    {
        var calls = new List<string>();
        Tween To(float target, double seconds) => new Tween(seconds, () => { var from = value; return t => value = from + (target - from) * t; }).With(Ease.Linear);
        var sequence = world.Tweens.Start(null, new Sequence());
        sequence.Add(To(10, 1)).Call(() => calls.Add("a")).Wait(1).Add(To(0, 1)).Join(new Tween(.5, () => _ => { }).Then(() => calls.Add("b"))).Loop(2);
        Step(.5, 5);
        Step(1, 10);
        Assert.Equal(["a"], calls);
        Step(.75, 7.5f);
        Step(1.25, 5);
        Assert.Equal(["a", "b"], calls);
        Step(5, 0);
        Assert.Equal(["a", "b", "a", "b"], calls);
    }

    [Fact]
    public void A_shake_returns_to_the_original_position_even_if_it_is_restarted()
    {
        var owner = world.PersistentScene.Root.Add(new Node("n"));
        value = 3;
        void Shake() => world.Tweens.Shake(owner, "place", 1, () => { var at = value; return () => value = at; }, t => value = 100 * t);
        Shake();
        world.Step(.5);
        Assert.Equal(50, value, 3);
        Shake();
        Step(2, 3);
    }
}
