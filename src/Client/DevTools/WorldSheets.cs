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
    static readonly (string Title, Action<WorldSheets> Fill)[] Pages =
    [
        ("Soldiers: men by level", s => s.Soldiers(Levels(female: false))),
        ("Soldiers: women by level", s => s.Soldiers(Levels(female: true))),
        ("Soldiers: skins", s => s.Soldiers([.. Costumes.Take(24)])),
        ("Soldiers: more skins", s => s.Soldiers([.. Costumes.Skip(24)])),
        .. Enumerable.Range(0, 7).Select(i => ($"Animations {i + 1}: a quarter, half and three quarters through", (Action<WorldSheets>)(s => s.Animations(i)))),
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
    int page;

    public static int Count => Pages.Length;

    /// <summary>Whether all 3D objects on the current page are loaded.</summary>
    public bool Ready => stage.Children.All(IsLoaded);

    static bool IsLoaded(Node node)
    {
        if (node is SoldierFigure { IsBuilt: false } or Castle { IsBuilt: false } or Ruin { IsBuilt: false }) return false;
        return node.Get<VxSoldier>() is null or { IsReady: true };
    }

    static IEnumerable<string> Costumes => SoldierModel.Wardrobe.All.Select(l => l.Id).Where(id => !id.StartsWith("level-", StringComparison.Ordinal));

    static string[] Levels(bool female) => [.. Enumerable.Range(1, 25).Select(level => LookNames.Level(level, female))];

    protected override void Created()
    {
        Node.Add(new Light3D { Lighting = Assets3D.Lightings["studio"] });
        Node.Add(camera);
        Show(0);
    }

    void Next() => Show(page + 1);
    void Back() => Show(page - 1);

    void Show(int number)
    {
        page = (number + Pages.Length) % Pages.Length;
        stage.Destroy();
        stage = Node.Add(new Node3D("sheet"));
        title.Value = Pages[page].Title;
        Pages[page].Fill(this);
    }

    void Soldiers(string[] looks) => ShowInTable(looks, 9, 1.45f, 2.55f, (look, position) =>
    {
        var figure = AddSoldier(look, position);
        figure.Arm(Weapons.SwordAndShield);
        figure.Animator.Play("sword and shield idle (4)");
        return look;
    });

    /// <summary>
    /// Shows ten animations of a soldier, each frozen at three moments. "page" 0 shows the first ten, "page" 1 the next ten, and so on.
    /// </summary>
    void Animations(int page)
    {
        var clips = SoldierFigure.AllClips.Names.Chunk(10).ElementAtOrDefault(page) ?? [];
        ShowInTable([.. from part in new[] { .25f, .5f, .75f } from clip in clips select (clip, part)], clips.Length, 1.5f, 2.6f, (pose, position) =>
        {
            var figure = AddSoldier("level-06-m", position);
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

    SoldierFigure AddSoldier(string look, Vector3 position) => stage.Add(new SoldierFigure(look) { Position = position, Yaw = -16 });

    void Effects() => ShowInTable([.. VxSoldier.EffectNames], 7, 2.3f, 3.5f, (effect, position) =>
    {
        var soldier = stage.Add(new Node3D("VxSoldier") { Position = position, Yaw = -16 }).Add<VxSoldier>(s => (s.lvl, s.type) = (6, 1));
        soldier.Draw();
        soldier.Node.Add<EffectRepeater>(repeater => repeater.Effect = effect);
        return effect;
    });

    /// <summary>Repeats a visual effect on a soldier.</summary>
    sealed class EffectRepeater : Component
    {
        public string Effect = "";

        bool hasStarted;

        /// <summary>Starts to repeat the effect as soon as the soldier has loaded.</summary>
        protected override void Frame()
        {
            if (hasStarted || !Node.Get<VxSoldier>()!.IsReady) return;
            hasStarted = true;
            CallEvery(nameof(Play), 0, Effect == "fireworksFX" ? 30 : .5);
        }

        void Play() => Node.Get<VxSoldier>()!.ShowEffect(Effect, true);
    }

    void Arrows() => ShowInTable([100, 75, 50, 25, 1, 0], 3, 3.4f, 3.2f, (accuracy, position) =>
    {
        var target = stage.Add(ArcheryTarget.Make());
        target.Position = position + new Vector3(0, 1.3f, 0);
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

    /// <summary>Shows castles in four rows: with three, two, one and no towers.</summary>
    /// <param name="first">Number of the first castle, from 1 to 25.</param>
    /// <param name="count">How many castles to show from this number on.</param>
    /// <param name="otherNames">Castles without a number to show as well, such as "dark" (the dark lord's).</param>
    void Castles(int first, int count, params string[] otherNames)
    {
        string[] names = [.. Enumerable.Range(first, count).Select(level => $"{level}"), .. otherNames];
        var paint = Materials.Solid(.74f);
        string[] owners = ["#B5362B", "#4F8A35", "#2F62B5"];
        ShowInTable([.. from towers in new[] { 3, 2, 1, 0 } from name in names select (name, towers)], names.Length, 2.3f, 2.6f, (castle, position) =>
        {
            var node = stage.Add(new Castle(castle.name, paint) { Position = position });
            node.Tint = SurfaceFinish.Hex(owners[Array.IndexOf(names, castle.name) % 3]);
            node.SetTowers(castle.towers);
            return castle.name;
        });
    }

    /// <summary>
    /// Shows the ruins of "count" castles from number "first" on, and of the castles in "otherNames", such as "dark" (the dark lord's).
    /// </summary>
    void Ruins(int first, int count, params string[] otherNames)
    {
        string[] names = [.. Enumerable.Range(first, count).Select(level => $"{level}"), .. otherNames];
        ShowInTable(names, 5, 1.6f, 1.3f, (castle, position) =>
        {
            stage.Add(new Ruin(castle, isForMap: false) { Position = position }).Tint = SurfaceFinish.Hex("#B5362B");
            return castle;
        });
    }

    /// <summary>
    /// Shows objects in a table, and moves the camera back until all are visible. "addItem" adds an object at a position and returns the name to show
    /// below it.
    /// </summary>
    void ShowInTable<T>(T[] items, int columns, float cellWidth, float cellHeight, Func<T, Vector3, string> addItem)
    {
        var rows = (items.Length + columns - 1) / columns;
        for (var i = 0; i < items.Length; i++)
        {
            var position = new Vector3((i % columns - (columns - 1) / 2f) * cellWidth, (rows - 1 - i / columns) * cellHeight, 0);
            var name = addItem(items[i], position);
            stage.Add(new Text3D
            {
                LineHeight = cellHeight * .085f,
                MaxWidth = cellWidth * .95f,
                Position = position + new Vector3(0, -cellHeight * .08f, cellWidth * .35f),
                Text = name,
            });
        }
        float width = columns * cellWidth, height = rows * cellHeight;
        var distance = MathF.Max(height * 1.12f, width * 9 / 16) / 2 / MathF.Tan(camera.FieldOfView * MathF.PI / 360) + cellWidth;
        camera.Position = new(0, height / 2 - cellHeight * .17f + distance * .09f, distance);
        camera.LookAt(new(0, height / 2 - cellHeight * .17f, 0));
    }
}
