using System.Numerics;
using Vexillora.Client.Map.Battlegrounds;
using Vexillora.Client.Map.Castles;
using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Client.Miniatures.Soldiers;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.DevTools;

/// <summary>Developer screen that shows soldiers, castles and other 3D objects in tables, for comparing them at a glance.</summary>
[DeveloperScreen]
public sealed class WorldSheets : Component
{
    static readonly (string Title, Action<WorldSheets> Fill)[] Sheets =
    [
        ("Soldiers: men by level", s => s.Soldiers(Levels(female: false))),
        ("Soldiers: women by level", s => s.Soldiers(Levels(female: true))),
        ("Soldiers: skins", s => s.Soldiers([.. Costumes.Take(24)])),
        ("Soldiers: more skins", s => s.Soldiers([.. Costumes.Skip(24)])),
        .. Enumerable.Range(0, 7).Select(i => ($"Animations {i + 1}: a quarter, half and three quarters through", (Action<WorldSheets>)(s => s.Poses(i)))),
        ("Soldiers: effects", s => s.Effects()),
        ("Arrows: the better the guess, the nearer to the middle", s => s.Arrows()),
        ("Castles 1 to 9 with 3 to 0 towers", s => s.Castles(1, 9)),
        ("Castles 10 to 18 with 3 to 0 towers", s => s.Castles(10, 9)),
        ("Castles 19 to 25 and the dark lord's", s => s.Castles(19, 7, "dark")),
        ("Fallen castles 1 to 12", s => s.Ruins(1, 12)),
        ("Fallen castles 13 to 25 and the dark lord's", s => s.Ruins(13, 13, "dark")),
    ];

    readonly Camera3D camera = new() { Background = new(.36f, .43f, .45f, 1), FieldOfView = 20 };
    Node3D stage = new("sheet");
    Text title = null!;
    int sheet;

    public static int Count => Sheets.Length;

    /// <summary>Whether all 3D objects on the current page are loaded.</summary>
    public bool Ready => stage.Children.All(IsLoaded);

    static bool IsLoaded(Node thing)
    {
        if (thing is SoldierFigure { IsBuilt: false } or Castle { IsBuilt: false } or Ruin { IsBuilt: false }) return false;
        return thing.Get<VxSoldier>() is null or { IsReady: true };
    }

    static IEnumerable<string> Costumes => SoldierModel.Wardrobe.All.Select(l => l.Id).Where(id => !id.StartsWith("level-", StringComparison.Ordinal));

    static string[] Levels(bool female) => [.. Enumerable.Range(1, 25).Select(level => LookNames.Level(level, female))];

    protected override void Created()
    {
        Node.Add(new Light3D { Mood = Assets3D.Moods["studio"] });
        Node.Add(camera);
        Show(0);
    }

    void Next() => Show(sheet + 1);
    void Back() => Show(sheet - 1);

    void Show(int number)
    {
        sheet = (number + Sheets.Length) % Sheets.Length;
        stage.Destroy();
        stage = Node.Add(new Node3D("sheet"));
        title.Value = Sheets[sheet].Title;
        Sheets[sheet].Fill(this);
    }

    void Soldiers(string[] looks) => Table(looks, 9, 1.45f, 2.55f, (look, place) =>
    {
        var figure = Stand(look, place);
        figure.Arm(Weapons.SwordAndShield);
        figure.Animator.Play("sword and shield idle (4)");
        return look;
    });

    void Poses(int page)
    {
        var clips = SoldierFigure.AllClips.Names.Chunk(10).ElementAtOrDefault(page) ?? [];
        Table([.. from part in new[] { .25f, .5f, .75f } from clip in clips select (clip, part)], clips.Length, 1.5f, 2.6f, (pose, place) =>
        {
            var figure = Stand("level-06-m", place);
            figure.Arm(WeaponsFor(pose.clip));
            figure.Animator.Play(pose.clip, pose.part);
            figure.Animator.Speed = 0;
            return pose.clip;
        });
    }

    static Weapons WeaponsFor(string clip)
    {
        if (clip.Contains("archer") || clip.Contains("aim")) return Weapons.Bow;
        return clip.StartsWith("sword", StringComparison.Ordinal) ? Weapons.SwordAndShield : Weapons.None;
    }

    SoldierFigure Stand(string look, Vector3 place) => stage.Add(new SoldierFigure(look) { Position = place, Yaw = -16 });

    void Effects() => Table([.. VxSoldier.EffectNames], 7, 2.3f, 3.5f, (effect, place) =>
    {
        var soldier = stage.Add(new Node3D("VxSoldier") { Position = place, Yaw = -16 }).Add<VxSoldier>(s => (s.lvl, s.type) = (6, 1));
        soldier.Draw();
        soldier.Node.Add<Again>(again => again.Effect = effect);
        return effect;
    });

    /// <summary>Repeats a visual effect on a soldier.</summary>
    sealed class Again : Component
    {
        public string Effect = "";

        bool begun;

        /// <summary>Starts the repetition when the soldier has loaded.</summary>
        protected override void Frame()
        {
            if (begun || !Node.Get<VxSoldier>()!.IsReady) return;
            begun = true;
            CallEvery(nameof(Play), 0, Effect == "fireworksFX" ? 30 : .5);
        }

        void Play() => Node.Get<VxSoldier>()!.ShowEffect(Effect, true);
    }

    void Arrows() => Table([100, 75, 50, 25, 1, 0], 3, 3.4f, 3.2f, (accuracy, place) =>
    {
        var target = stage.Add(ArcheryTarget.Make());
        target.Position = place + new Vector3(0, 1.3f, 0);
        foreach (var (side, colour) in new[] { ("left", "blue"), ("middle", "red"), ("right", "green") })
        {
            var hit = target.Get<ArcheryTarget>()!.GetTarget(accuracy, side);
            var node = stage.Add(new Node3D("arrow") { Position = hit + new Vector3(0, 0, .3f) });
            var arrow = node.Add<ArrowController>(arrow =>
            {
                arrow.target = hit;
                arrow.color = colour;
                arrow.destroyTime = double.MaxValue;
            });
            arrow.Viewer = camera;
            arrow.SetLabel(true, $"{accuracy} %", side == "left" ? "left" : "right");
            arrow.FireArrowNormal();
        }
        return $"{accuracy} %";
    });

    void Castles(int first, int count, params string[] more)
    {
        string[] names = [.. Enumerable.Range(first, count).Select(level => $"{level}"), .. more];
        var paint = Materials.Solid(.74f);
        string[] owners = ["#B5362B", "#4F8A35", "#2F62B5"];
        Table([.. from towers in new[] { 3, 2, 1, 0 } from name in names select (name, towers)], names.Length, 2.3f, 2.6f, (castle, place) =>
        {
            var node = stage.Add(new Castle(castle.name, paint) { Position = place });
            node.Tint = SurfaceFinish.Hex(owners[Array.IndexOf(names, castle.name) % 3]);
            node.SetTowers(castle.towers);
            return castle.name;
        });
    }

    void Ruins(int first, int count, params string[] more)
    {
        string[] names = [.. Enumerable.Range(first, count).Select(level => $"{level}"), .. more];
        Table(names, 5, 1.6f, 1.3f, (castle, place) =>
        {
            stage.Add(new Ruin(castle, piece: false) { Position = place }).Tint = SurfaceFinish.Hex("#B5362B");
            return castle;
        });
    }

    /// <summary>Arranges objects in a table, each with its name below, and moves the camera back until all are visible.</summary>
    void Table<T>(T[] things, int columns, float wide, float high, Func<T, Vector3, string> put)
    {
        var rows = (things.Length + columns - 1) / columns;
        for (var i = 0; i < things.Length; i++)
        {
            var place = new Vector3((i % columns - (columns - 1) / 2f) * wide, (rows - 1 - i / columns) * high, 0);
            var name = put(things[i], place);
            stage.Add(new Text3D
            {
                LineHeight = high * .085f,
                MaxWidth = wide * .95f,
                Position = place + new Vector3(0, -high * .08f, wide * .35f),
                Text = name,
            });
        }
        float width = columns * wide, height = rows * high;
        var away = MathF.Max(height * 1.12f, width * 9 / 16) / 2 / MathF.Tan(camera.FieldOfView * MathF.PI / 360) + wide;
        camera.Position = new(0, height / 2 - high * .17f + away * .09f, away);
        camera.LookAt(new(0, height / 2 - high * .17f, 0));
    }
}
