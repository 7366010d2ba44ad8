using System.Globalization;
using System.Numerics;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>Part of VxSoldier: sounds and visual effects.</summary>
public sealed partial class VxSoldier
{
    static readonly Lazy<Dictionary<string, Emitter[]>> AllEffects = new(() => Emitter.LoadAll(Assets3D.File("Soldiers", "effects.json")));

    static Dictionary<string, Emitter[]> Effects => AllEffects.Value;

    /// <summary>
    /// Sounds and visual effects of each animation or event. "0.4 +levelUpFX clash; 2 -levelUpFX" shows an effect and plays the sound "clash" after
    /// 0.4 seconds, and hides the effect after 2 seconds. "~" toggles an effect.
    /// </summary>
    static readonly Dictionary<string, string> AnimationEffects = new()
    {
        ["Clapping"] = "0.2 clapping",
        ["Victory_archer"] = "0.6 cheer",
        ["sword and shield slash"] = "0 swing; 0.4 +swordSlashFX clash; 2.4 -swordSlashFX",
        ["sword and shield slash (2)"] = "0 swing; 0.4 +swordSlashFX2 clash; 1.0 +swordSlashFX2_2 clash; 1.7 +swordSlashFX2_3 clash; 3.7 -swordSlashFX2 -swordSlashFX2_2 -swordSlashFX2_3",
        ["sword and shield slash (3)"] = "0 swing; 0.6 +swordSlashFX3 clash; 2.6 -swordSlashFX3",
        ["sword and shield slash (4)"] = "0 swing; 0.9 +swordSlashFX4 clash; 2.9 -swordSlashFX4",
        ["sword and shield slash (5)"] = "0 swing; 0.4 +swordSlashFX2 clash; 2.4 -swordSlashFX2",
        ["sword and shield attack"] = "0 swing; 0.8 +swordAttackFX clash; 2.8 -swordAttackFX",
        ["sword and shield attack (2)"] = "0 swing; 0.4 +swordAttackFX2 clash; 2.4 -swordAttackFX2",
        ["sword and shield attack (3)"] = "0 swing; 0.4 +swordAttackFX3 clash; 1.7 +swordAttackFX3_1 clash; 3.7 -swordAttackFX3 -swordAttackFX3_1",
        ["sword and shield attack (4)"] = "0 swing; 0.3 +swordAttackFX4 clash; 2.3 -swordAttackFX4",
        ["sword and shield death"] = "0 +bloodSplatFX hurt; 1 -bloodSplatFX fall",
        ["sword and shield death (2)"] = "0 +bloodSplatFX hurt; 1 -bloodSplatFX fall",
        ["sword and shield power up"] = "0 cheer",
        ["levelup"] = "0 +levelUpFX; 2.7 -levelUpFX",
        ["lightning strike"] = "0 +lightningStrikeFX; 1 -lightningStrikeFX",
        ["fireworks"] = "0 +fireworksFX; 30 -fireworksFX",
        ["confetti falling"] = "0 ~confettiFallingFX",
        ["magicBlast01Fx"] = "0 +magicBlast01Fx; 2 -magicBlast01Fx",
        ["magicBlast02Fx"] = "0 +magicBlast02Fx; 2 -magicBlast02Fx",
        ["heal01Fx"] = "0 +heal01Fx; 2 -heal01Fx",
        ["heal01Fx_var"] = "0 +heal01Fx_var; 2 -heal01Fx_var",
        ["FX_RainbowGlow_01"] = "0 +FX_RainbowGlow_01; 3 -FX_RainbowGlow_01",
    };

    /// <summary>Names of all visual effects; the nodes that show them have these names too.</summary>
    public static IEnumerable<string> EffectNames =>
        AnimationEffects.Values.SelectMany(s => s.Split(' ', ';')).Where(w => w.Length > 1 && w[0] is '+' or '~').Select(w => w[1..]).Distinct();

    /// <summary>
    /// Plays the sounds and effects that <see cref="AnimationEffects"/> lists for an animation or event, such as "levelup"; none for other names.
    /// </summary>
    public void ShowFx(string id)
    {
        if (!AnimationEffects.TryGetValue(id, out var steps)) return;
        var show = new Sequence();
        var now = 0.0;
        foreach (var step in steps.Split("; "))
        {
            var words = step.Split(' ');
            var time = double.Parse(words[0], CultureInfo.InvariantCulture);
            if (time == 0)
            {
                RunEffect(words[1..]);
                continue;
            }
            show.Wait(time - now).Call(() => RunEffect(words[1..]));
            now = time;
        }
        if (now > 0) World.Tweens.Start(Node, show);
    }

    /// <summary>Plays sounds, and shows or hides visual effects.</summary>
    /// <param name="words">
    /// Name of each sound, such as "clash", or of each effect with a sign: "+levelUpFX" shows it, "-levelUpFX" hides it, "~levelUpFX" toggles it.
    /// </param>
    void RunEffect(string[] words)
    {
        var sounds = SoundManager.instance;
        foreach (var word in words)
            switch (word)
            {
                case "swing": SoundManager.Play(sounds.kard_suhintas_fx); break;
                case "clash": SoundManager.Play(sounds.kard_csattan_fx); break;
                case "clapping": SoundManager.Play(sounds.dontetlen_katona_tapsol_fx); break;
                case "cheer": SoundManager.SoldierPlay(sounds.gyoztes_katona_orul_fx, gender); break;
                case "hurt": SoundManager.SoldierPlay(sounds.eltalalt_katona_fx, gender); break;
                case "fall": SoundManager.SoldierPlay(sounds.katona_foldre_esik_fx, gender); break;
                default:
                    var effect = word[1..];
                    var isOn = word[0] switch { '+' => true, '~' => !EffectNode(effect).ActiveSelf, _ => false };
                    ShowEffect(effect, isOn);
                    break;
            }
    }

    /// <summary>Starts or restarts a visual effect, or hides it if "on" is false.</summary>
    /// <param name="name">Name of the effect, such as "levelUpFX"; see <see cref="EffectNames"/>.</param>
    public void ShowEffect(string name, bool on)
    {
        var effect = EffectNode(name);
        effect.SetActive(false);
        effect.SetActive(on);
    }

    /// <summary>
    /// Returns the node of a visual effect, which is created at first use. Effects of the sword start at its blade, fireworks above the soldier, all
    /// others around the body.
    /// </summary>
    Node EffectNode(string name)
    {
        if (Node.Children.FirstOrDefault(c => c.Name == name) is { } made) return made;
        var node = new Node3D(name);
        node.SetActive(false);
        if (name == "fireworksFX")
        {
            node.Add<Fireworks>();
            return Node.Add(node);
        }
        var isSlash = name.StartsWith("swordSlash", StringComparison.Ordinal);
        var isAttack = name.StartsWith("swordAttack", StringComparison.Ordinal);
        var recipe = name;
        if (isSlash) recipe = "slash";
        if (isAttack) recipe = "attack";
        node.Add<ParticleEffect>(effect =>
        {
            effect.Emitters = Effects[recipe];
            effect.Path = isSlash || isAttack ? OnBlade : OnBody;
        });
        return Node.Add(node);

        Vector3 OnBlade(float along) => currentInstance!.OnBlade(along);
        Vector3 OnBody(float along) => Place.ToWorld(new(0, 2.3f * along, 0));
    }

    /// <summary>Bursts a firework rocket above the soldier every half second.</summary>
    sealed class Fireworks : Component
    {
        static readonly Vector4[] Colours = [new(1, .82f, .3f, 1), new(1, .42f, .36f, 1), new(.42f, .72f, 1, 1), new(.55f, .9f, .5f, 1), new(.85f, .6f, 1, 1)];

        protected override void Shown() => CallEvery(nameof(Burst), 0, .5);
        protected override void Hidden() => CancelCalls();

        void Burst()
        {
            var random = Random.Shared;
            var at = new Vector3(random.NextSingle() * 3.2f - 1.6f, 2.2f + random.NextSingle() * 1.1f, -.4f - random.NextSingle());
            ParticleEffect.Play(Node, Effects["rocket"], at, tint: Colours[random.Next(Colours.Length)]);
        }
    }
}
