using System.Diagnostics;
using Vexillora.Engine;

namespace Vexillora.Bench;

/// <summary>Measures how much longer a broadcast to 2,000 objects takes than direct calls to the 20 objects that receive it.</summary>
sealed class CallBench : IBench
{
    class Quiet : Component
    {
        void OnSomethingElse() { }
    }

    class Listener : Component
    {
        public readonly Dictionary<string, int> Seen = [];

        // Does about as much as the simplest real receiver.
        public void OnData(string text) => Seen[text] = Seen.GetValueOrDefault(text) + text.Length;
    }

    public IEnumerable<Measurement> Run()
    {
        var world = new World();
        var listeners = new List<Listener>();
        for (var i = 0; i < 2000; i++)
        {
            var node = world.PersistentScene.Root.Add(new Node("n"));
            if (i % 100 == 0) listeners.Add(node.Add<Listener>());
            else node.Add<Quiet>();
        }
        world.Step(.03);
        var (direct, named) = (double.MaxValue, double.MaxValue);
        for (var round = 0; round < 40; round++)
        {
            direct = Math.Min(direct, Time(() => { foreach (var l in listeners) l.OnData("gold"); }));
            named = Math.Min(named, Time(() => world.Broadcast("OnData", "gold")));
        }
        yield return new("call by name, 20 of 2,000 objects listen, against direct calls", named / direct, 3);
    }

    static double Time(Action action)
    {
        var clock = Stopwatch.StartNew();
        for (var i = 0; i < 2000; i++) action();
        return clock.Elapsed.TotalSeconds;
    }
}
