namespace Vexillora.Engine.Tests;

/// <summary>Tests the life cycle of nodes and components, scenes, calls by name, timed calls, and the search for nodes.</summary>
public class WorldTests
{
    readonly World world = new();
    readonly List<string> log = [];

    class BroadcastRecorder : Component
    {
        public List<string> Log = [];
        public Action<string>? On;
        void Add(string what) { Log.Add($"{Node.Name} {what}"); On?.Invoke(what); }
        protected override void Created() => Add("created");
        protected override void Shown() => Add("shown");
        protected override void FirstFrame() => Add("first");
        protected override void Frame() => Add("frame");
        protected override void Hidden() => Add("hidden");
        protected override void Destroyed() => Add("destroyed");
        void Ring() => Add("ring");
        void OnData(string text) => Add("data " + text);
        void Fails() => throw new InvalidOperationException("as asked");
    }

    Node MakeNode(string name, params Node[] children) => MakeNode(name, null, children);

    Node MakeNode(string name, Action<string>? on, params Node[] children)
    {
        var node = new Node(name);
        node.Add<BroadcastRecorder>(w => { w.Log = log; w.On = on; });
        foreach (var child in children) node.Add(child);
        return node;
    }

    void AssertLog(params string[] lines)
    {
        Assert.Equal(lines, log);
        log.Clear();
    }

    void Load(string name, params Node[] objects)
    {
        world.SceneMaker = _ => objects;
        world.Load(name);
        world.Step(.03);
        log.Clear();
    }

    [Fact]
    public void The_life_cycle_methods_of_components_run_in_a_fixed_order()
    {
        var child = MakeNode("child");
        var sleeper = MakeNode("sleeper");
        sleeper.SetActive(false);
        world.SceneMaker = _ => [MakeNode("top", child, sleeper)];
        world.SceneLoaded += _ => log.Add("loaded");
        world.Load("a");
        Assert.Empty(log); // nothing is created within Load itself
        world.Step(.03);
        AssertLog("top created", "child created", "top shown", "child shown", "loaded", "top first", "child first", "top frame", "child frame");

        sleeper.SetActive(true);
        AssertLog("sleeper created", "sleeper shown"); // created at once, so that the caller can use it
        child.Parent!.SetActive(false);
        AssertLog("top hidden", "child hidden", "sleeper hidden");
        world.Step(.03);
        AssertLog();
        child.Parent!.SetActive(true);
        AssertLog("top shown", "child shown", "sleeper shown");
        world.Step(.03);
        AssertLog("sleeper first", "top frame", "child frame", "sleeper frame");
        child.Parent!.Destroy();
        AssertLog("top hidden", "child hidden", "sleeper hidden", "top destroyed", "child destroyed", "sleeper destroyed");
        Assert.True(child == null && world.Find("child") == null);
    }

    [Fact]
    public void A_scene_replaces_the_current_one_or_opens_on_top()
    {
        world.SceneMaker = name => [MakeNode(name)];
        var keeper = world.PersistentScene.Root.Add(MakeNode("keeper"));
        world.Load("a");
        world.Load("b");
        world.Step(.03);
        AssertLog("keeper created", "keeper shown", "a created", "a shown", "a hidden", "a destroyed", "b created", "b shown", "keeper first", "b first", "keeper frame", "b frame");

        world.Load("menu", SceneMode.OnTop);
        world.Step(.03);
        log.Clear();
        Assert.Equal("b", world.ActiveScene.Name);
        Assert.Equal("b", keeper.Copy().Scene!.Name);
        world.Find("b")!.Get<BroadcastRecorder>()!.CallLater("Ring", 1);
        world.ActiveScene.IsShown = false;
        Assert.False(world.IsOpen("b"));
        Assert.NotNull(world.Find("b"));
        log.Clear();
        world.Step(1.1);
        Assert.Contains("b ring", log); // timed calls continue in hidden scenes
        world.Unload("menu");
        world.ActiveScene.IsShown = true;
        world.Step(.03);
        Assert.True(world.IsOpen("b") && !world.IsOpen("menu") && world.IsOpen("keeper"));
    }

    [Fact]
    public void Broadcasts_reach_all_active_components_in_order()
    {
        var faults = new List<string>();
        World.Fault += (where, _) => faults.Add(where);
        var hidden = MakeNode("hidden");
        hidden.SetActive(false);
        var late = MakeNode("late");
        Node first = null!;
        first = MakeNode("first", what => { if (what.StartsWith("data")) { late.Destroy(); first.Add(MakeNode("newborn")); } });
        Load("a", first, hidden, late, MakeNode("last"));
        world.PersistentScene.Root.Add(MakeNode("keeper"));
        log.Clear();
        world.Broadcast("OnData", "x");
        AssertLog("keeper data x", "first data x", "late hidden", "late destroyed", "newborn created", "newborn shown", "last data x");
        world.Broadcast("Ring", "unused");
        AssertLog("keeper ring", "first ring", "newborn ring", "last ring");
        world.Broadcast("Fails");
        world.Broadcast("OnData", 5); // a number, but the methods take a text
        world.Broadcast("NobodyHasThis");
        AssertLog();
        Assert.Equal(8, faults.Count(f => f.Contains("BroadcastRecorder")));
    }

    [Fact]
    public void An_exception_in_an_animation_doesnt_stop_others()
    {
        var (faults, moved) = (0, 0f);
        void Note(string where, Exception e) => faults++;
        World.Fault += Note;
        void Fail(float seconds) => throw new InvalidOperationException("as asked");
        world.Animating += Fail;
        world.Animating += seconds => moved += seconds;
        world.Step(.5);
        world.Animating -= Fail;
        world.Step(.5);
        World.Fault -= Note;
        Assert.Equal((1, 1), (faults, moved));
    }

    [Fact]
    public void Delayed_calls_run_on_time_and_end_with_their_node()
    {
        var node = MakeNode("n");
        Load("a", node);
        var on = node.Get<BroadcastRecorder>()!;
        on.CallLater("Ring", 0);
        node.SetActive(false); // hidden objects keep their calls
        log.Clear();
        world.Step(.03);
        AssertLog("n ring");
        on.CallEvery("Ring", 1, 2);
        on.CallLater("OnData", 1.5);
        Assert.True(on.IsCallPending("Ring"));
        for (var i = 0; i < 6; i++) world.Step(1);
        AssertLog("n ring", "n data ", "n ring", "n ring");
        on.CancelCall("Ring");
        world.Step(3);
        on.CallLater("Ring", 1);
        node.Destroy();
        log.Clear();
        world.Step(3);
        AssertLog();
        Assert.Throws<MissingMethodException>(() => MakeNode("x").Get<BroadcastRecorder>()!.CallLater("Nonsense", 1));
    }

    class Pair : Component
    {
        public Node? Other;
        public BroadcastRecorder? Told;
        public Action? Handler;
        protected override void Copied() => Handler = null;
    }

    [Fact]
    public void References_within_a_copied_node_point_to_the_copies()
    {
        var template = MakeNode("row", MakeNode("label"));
        template.Add<Pair>(p => { p.Other = template.Children[0]; p.Told = template.Get<BroadcastRecorder>(); p.Handler = () => { }; });
        template.SetActive(false);
        Load("a", template);
        var copy = template.Copy(setup: c => c.Find("label")!.Name = "renamed");
        Assert.Equal("row(Clone)", copy.Name);
        Assert.NotNull(template.Find("label"));
        var pair = copy.Get<Pair>()!;
        Assert.True(ReferenceEquals(pair.Other, copy.Children[0]) && ReferenceEquals(pair.Told, copy.Get<BroadcastRecorder>()) && pair.Handler is null);
        copy.SetActive(true);
        Assert.Equal(["row(Clone) created", "renamed created", "row(Clone) shown", "renamed shown"], log);
    }

    [Fact]
    public void The_search_by_name_also_finds_hidden_nodes()
    {
        var deep = new Node("Name");
        var tree = new Node("header");
        tree.Add(new Node("left")).Add(deep);
        tree.Add(new Node("Name"));
        tree.SetActive(false);
        Load("a", tree);
        Assert.Same(tree.Children[1], world.Find("header/Name")); // direct children are found before deeper nodes
        Assert.Same(deep, world.Find("left/Name"));
        Assert.Null(world.Find("left/header"));
        Assert.False(world.IsOpen("header"));
        Assert.Contains("'header' has no BroadcastRecorder 'left'", Assert.Throws<KeyNotFoundException>(() => tree.Need<BroadcastRecorder>("left")).Message);
    }
}
