using System.Numerics;

namespace Vexillora.Engine.Tests.Space;

public sealed class EffectTests
{
    readonly World world = new();

    static Emitter[] Load(string emitter)
    {
        var file = Path.GetTempFileName();
        File.WriteAllText(file, $$"""{ "it": [ {{emitter}} ] }""");
        try
        {
            return Emitter.LoadAll(file)["it"];
        }
        finally
        {
            File.Delete(file);
        }
    }

    int Particles => world.All<Model3D>().Sum(m => (m.Mesh?.VertexCount ?? 0) / 4);

    void Run(double seconds)
    {
        for (var left = seconds; left > 1e-6; left -= .05) world.Step(.05);
    }

    [Fact]
    public void A_one_time_effect_removes_itself()
    {
        ParticleEffect.Play(world.PersistentScene.Root, Load("""{ "sprite": "spark", "count": 7, "after": 0.2, "life": [1, 1] }"""), Vector3.Zero);
        Run(.15);
        Assert.Equal(0, Particles);
        Run(.5);
        Assert.Equal(7, Particles);
        Run(1);
        Assert.Null(world.Find("effect"));
    }

    /// <summary>The 3D scene behind a question is hidden afterwards and shown again for the next question. Old effects must not appear again.</summary>
    [Theory]
    [InlineData(true, 7)]
    [InlineData(false, 0)]
    public void A_one_time_effect_doesnt_restart_when_its_scene_is_shown_again(bool isSeen, int seen)
    {
        var place = new Node3D("place");
        world.PersistentScene.Root.Add(place).SetActive(isSeen);
        ParticleEffect.Play(place, Load("""{ "sprite": "paper", "count": 7, "life": [9, 9] }"""), Vector3.Zero);
        Run(.5);
        Assert.Equal(seen, Particles);
        place.SetActive(false);
        place.SetActive(true);
        Run(.5);
        Assert.Equal(0, Particles);
        Assert.Null(world.Find("effect"));
    }

    [Fact]
    public void A_permanent_effect_restarts_when_its_node_is_shown()
    {
        var torch = new Node3D("torch");
        torch.Add<ParticleEffect>(e => e.Emitters = Load("""{ "rate": 20, "life": [9, 9] }"""));
        world.PersistentScene.Root.Add(torch);
        Run(1);
        Assert.InRange(Particles, 18, 21);
        torch.SetActive(false);
        Run(1);
        Assert.Equal(0, Particles);
        torch.SetActive(true);
        Run(.5);
        Assert.InRange(Particles, 8, 11);
    }

    [Theory]
    [InlineData("""{ "sprit": "spark" }""", "sprit")]
    [InlineData("""{ "sprite": "sparkle" }""", "sparkle")]
    public void An_unknown_name_in_the_effects_data_is_an_error(string emitter, string named) => Assert.Contains(named, Assert.ThrowsAny<Exception>(() => Load(emitter)).Message);
}
