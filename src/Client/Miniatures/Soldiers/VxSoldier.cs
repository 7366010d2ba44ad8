using System.Globalization;
using System.Numerics;
using SkiaSharp;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>
/// A player's soldier in 3D. Set its fields, then call <see cref="Draw"/>, or <see cref="DrawId"/> for a skin. Animations and effects can be played
/// after that.
/// </summary>
public sealed partial class VxSoldier : Component
{
    /// <summary>Render layer of soldiers. The map's camera leaves it out, so that another camera can draw soldiers over the map.</summary>
    public const uint PlayerboxCharacters = 1 << 4;

    /// <summary>Ids of skins (special outfits). Unused, and not complete.</summary>
    public static readonly string[] soldierIds =
    [
        "DUNG0300", "DUNG0400", "VIKI0000", "VIKI0100", "HEIS0000", "HEIS0100", "HEIS0200", "HEIS0300", "SAMU0000", "SAMU0100",
        "WEST0000", "WEST0100", "DUNG0000", "DUNG0100", "VEXL0000", "VEXL0100", "DUNG0200", "ELFI0100", "ELFI0200", "ELFI0300",
        "ELFI0400", "ELFI0500", "ELFI0600", "ELFI0700", "ELFI0800", "ELFI0900", "ELFI1000", "SKEL0100", "SKEL0200", "SKEL0300",
        "SKEL0400", "DARK0000", "DARK0100", "LIGH0000", "LIGH0100", "SCIF0100", "VIKI0200", "VIKI0300",
    ];

    static readonly Lazy<LookNames> Looks = new(() => new LookNames(Assets3D.File("Soldiers")));

    /// <summary>Mesh of the dark spot below the feet, which replaces the shadow if the graphics quality has none.</summary>
    static readonly Mesh Footing = Meshes.Flat(1.15f, .95f, .002f);
    static readonly Material Shade = Materials.Picture(new Texture(RingPainter.PaintShadow(), TextureUse.Smooth | TextureUse.Mipmaps));

    public string gender = "male";

    /// <summary>The player's level, 1 to 25; Draw limits it to this range.</summary>
    public int lvl;

    /// <summary>
    /// Whether the player is in the Dragon Order (paying players). Members have more emotes, and either a skin (special outfit) or a glowing sword.
    /// </summary>
    public bool isVip;

    /// <summary>Colour of the circle below the feet: "red", "green", "blue", or "none" for no circle. All other words mean white.</summary>
    public string color = "none";

    /// <summary>
    /// Colour of the soldier's clothes and circle in a match, which tells the players apart; null for the usual colours. A soldier with a skin
    /// (special outfit) keeps its clothes, and gets a flag on its back in this colour.
    /// </summary>
    public SKColor? cloth;

    /// <summary>Weapon: 0 for none, 1 for sword and shield, 2 for a bow, 3 for a flag.</summary>
    public int type;

    /// <summary>0 while the soldier is idle, 1 while it is busy. Only idle soldiers change their stance from time to time.</summary>
    public int state;

    /// <summary>The player's position in the worldwide all-time ranking, which is shown on the circle below the feet.</summary>
    public int alltime_global_pos;

    /// <summary>Id of the player to whom the soldier belongs.</summary>
    public int userid;

    /// <summary>Id of the skin (special outfit), such as "VIKI0100"; empty for none.</summary>
    public string vipskin = "";

    /// <summary>
    /// Series of the skin (special outfit): the first four letters of its id, such as "VIKI". If it is empty, the soldier wears the clothes of its
    /// level.
    /// </summary>
    public string skinSet = "";

    /// <summary>
    /// Number of the skin (special outfit) within its series: the fifth and sixth character of its id, such as 1 for "VIKI0100". -1 for none.
    /// </summary>
    public int characterIndex = -1;

    /// <summary>
    /// Whether left and right are swapped. Of two soldiers who face each other, one is mirrored, so that both show their chest to the viewer.
    /// </summary>
    public bool isMirrored;

    /// <summary>Whether the results of a tournament match already show the player's real soldier, which was disguised until then.</summary>
    public bool wasDraw;

    /// <summary>Set to true when the soldier sends an animation event to the screens. Unused.</summary>
    public bool broadcastAnimationEvents;

    /// <summary>Circle below the soldier's feet, in the player's colour. For the best players of all time it also shows their rank.</summary>
    public RankRing FX_Player_Color = null!;

    /// <summary>Name of the current appearance in looks.json.</summary>
    string look = "";
    SoldierFigure? previousFigure;

    /// <summary>The soldier's 3D body; null before it is first drawn.</summary>
    public SoldierFigure? currentInstance { get; private set; }

    /// <summary>Whether the body can be seen, not only the circle below it.</summary>
    public bool IsReady => currentInstance is { IsBuilt: true };

    Node3D Place => (Node3D)Node;

    protected override void Created()
    {
        Place.Layer = PlayerboxCharacters;
        if (!Quality.Current.Shadows) Node.Add(new Model3D("Footing", Footing, Shade)); // without any shadow, the soldier would seem to float
        FX_Player_Color ??= Node.Add(new RankRing());
        if (color == "none" || currentInstance is null) HidePlayerColorFx();
        SetAnimations();
    }

    protected override void FirstFrame() => Node.Find("Placeholder")?.Destroy();

    protected override void Frame()
    {
        if (currentInstance is { Model.IsFaulted: true } broken && broken.Name != LookNames.Level(1, gender == "female"))
        {
            // if the body can't be built, show the soldier of level 1 instead of nothing
            TakeOffSkin();
            lvl = 1;
            Draw();
        }
        if (previousFigure is null || !IsReady) return;
        previousFigure.Destroy();
        previousFigure = null;
    }

    public void Draw()
    {
        Node.Find("Placeholder")?.Destroy();
        var before = (currentInstance, currentInstance?.Armed);
        lvl = Math.Clamp(lvl, 1, 25);
        if (skinSet != "" && characterIndex >= 0) SetSkin();
        else SetLevel(lvl);
        ShowPlayerColorFx();
        SetType(type, playIdle: false);
        // a screen that is redrawn without changing its soldier doesn't interrupt an animation such as a salute
        if (before != (currentInstance, currentInstance?.Armed) || !currentInstance!.Animator.IsPlayingOnce) TakeStance();
        SetAnimations();
    }

    /// <summary>Draws the soldier in a skin (special outfit), given by its id, such as "VIKI0100".</summary>
    public void DrawId(string skin)
    {
        if (skin.Length >= 8 && TryReadIndex(skin, out var index))
        {
            vipskin = skin;
            skinSet = skin[..4];
            characterIndex = index;
        }
        else TakeOffSkin();
        lvl = Math.Max(lvl, 1);
        CheckVip();
        Draw();
    }

    /// <summary>
    /// Draws the local player's own soldier. If "ringed" is true and he is among the best 999 of the all-time ranking, there is a circle below its
    /// feet.
    /// </summary>
    public void DrawMine(bool ringed = true) => DrawPlayer(Main.myData, ringed);

    /// <summary>
    /// Draws a player's soldier from his data. If "ringed" is true and he is among the best 999 of the all-time ranking, there is a circle below its
    /// feet.
    /// </summary>
    public void DrawPlayer(JsonValue player, bool ringed = true)
    {
        alltime_global_pos = player["alltime_global_pos"].Int;
        color = ringed && alltime_global_pos is >= 1 and <= 999 ? "white" : "none";
        lvl = player["soldier"].Int;
        gender = CoopUtil.GetSexNameFromId(player["sex"].Int);
        isVip = CoopUtil.GetTimeDiff(player["vip_expire"].Long) > 0;
        var skin = player["vipskin"].Text;
        if (skin != "")
        {
            DrawId(skin);
            return;
        }
        skinSet = "";
        Draw();
    }

    /// <summary>Takes off the skin if the player isn't in the Dragon Order (paying players).</summary>
    public void CheckVip()
    {
        if (!isVip) TakeOffSkin();
    }

    void TakeOffSkin()
    {
        vipskin = "";
        skinSet = "";
        characterIndex = -1;
    }

    void SetLevel(int level)
    {
        look = LookNames.Level(level, gender == "female");
        DrawPrefab();
    }

    /// <summary>
    /// Draws the soldier in the chosen skin (outfit). If that is a football shirt and the football event is over, the local player's soldier wears
    /// the normal clothes of its level instead.
    /// </summary>
    void SetSkin()
    {
        if (skinSet == "SOCC" && FootballShirt.IsOver && userid == Main.myData["userid"].Int)
        {
            SetLevel(lvl);
            return;
        }
        look = Looks.Value.Skin(skinSet, characterIndex, gender == "female") ?? look; // an unknown skin changes nothing
        DrawPrefab();
    }

    /// <summary>Builds the meshes of a skin in the background before they are needed.</summary>
    public static void Prepare(string skin, bool isWoman)
    {
        if (!TryReadIndex(skin, out var index)) return;
        var look = Looks.Value.Skin(skin[..4], index, isWoman);
        if (look is not null) _ = SoldierModel.Get(look);
    }

    /// <summary>Reads the number of a skin (special outfit) from the fifth and sixth character of its id, such as 1 from "VIKI0100".</summary>
    static bool TryReadIndex(string skin, out int index) =>
        int.TryParse(skin.AsSpan(4, 2), NumberStyles.None, CultureInfo.InvariantCulture, out index);

    /// <summary>Creates the 3D body for the current look, unless the soldier already has it.</summary>
    void DrawPrefab()
    {
        if (look == "")
        {
            TakeOffSkin();
            lvl = 1;
            SetLevel(lvl);
            return;
        }
        if (currentInstance?.Name != look || currentInstance.Cloth != cloth) ReplaceFigure();
        DrawSwordVFX();
    }

    /// <summary>Creates a new body. The old one stays until the new one can be seen.</summary>
    void ReplaceFigure()
    {
        if (IsReady)
        {
            previousFigure?.Destroy();
            previousFigure = currentInstance;
            previousFigure!.Animator.EventReached -= OnClipEvent; // the new body's animation counts now
        }
        else currentInstance?.Destroy();
        currentInstance = new SoldierFigure(look, cloth) { Layer = PlayerboxCharacters, Scale = new(isMirrored ? -1 : 1, 1, 1) };
        currentInstance.Animator.EventReached += OnClipEvent;
        Node.Add(currentInstance);
        currentInstance.Sword.Add(new Node3D("crescent")).Add<SwordTrail>(arc => (arc.Figure, arc.Colour) = (currentInstance, GlowOf(color)));
    }

    /// <summary>
    /// Updates the glow of the sword, which depends on the level. Only members of the Dragon Order (paying players) without a skin (special outfit)
    /// have it.
    /// </summary>
    void DrawSwordVFX()
    {
        const string name = "VipSwordVfx";
        var sword = currentInstance!.Sword;
        var glow = lvl switch { <= 18 => 0, <= 20 => 1, 21 => 2, <= 24 => 3, _ => 4 };
        var wanted = isVip && skinSet == "" ? Effects[$"sword {glow}"] : null;
        if (sword.Find<ParticleEffect>(name) is { } old)
        {
            if (old.Emitters == wanted) return;
            old.Node.Destroy();
        }
        if (wanted is null) return;
        var figure = currentInstance;
        sword.Add(new Node3D(name)).Add<ParticleEffect>(e => (e.Emitters, e.Path) = (wanted, figure.OnBlade));
    }

    /// <summary>
    /// Gives the soldier a weapon: 0 for none, 1 for sword and shield, 2 for a bow, 3 for a flag. With playIdle, it also takes the stance for this
    /// weapon.
    /// </summary>
    public void SetType(int type, bool playIdle)
    {
        this.type = type;
        if (currentInstance is not { } figure || type is < 0 or > 3) return;
        figure.Arm(type switch
        {
            1 => Weapons.SwordAndShield,
            2 => Weapons.Bow,
            3 => Weapons.Flag,
            _ when playsGuitar => Weapons.Guitar,
            _ => Weapons.None,
        });
        figure.Animator.IdleClip = Stance;
        if (playIdle) TakeStance();
    }

    /// <summary>Starts the idle animation that fits the soldier's weapon.</summary>
    void TakeStance()
    {
        if (type == 2 && state is not (0 or 1)) return;
        if (currentInstance!.Animator.IsShown)
        {
            CrossFadeAnimation(Stance);
            return;
        }
        currentInstance.Animator.Play(Stance);
        currentAnimnation = Stance;
    }

    /// <summary>
    /// Sets whether the soldier is idle (0) or busy (1), for example because it fights. Idle soldiers change their stance from time to time.
    /// </summary>
    public void SetState(int state)
    {
        this.state = state;
        if (currentInstance is { } figure) figure.Animator.IdleClip = Stance;
    }

    /// <summary>Name of the idle animation that fits the soldier's weapon.</summary>
    string Stance => type switch
    {
        1 => "sword and shield idle (4)",
        2 when state == 1 => "Standing Aim Idle 01",
        2 => "archer_idle_1",
        _ => "idle_1",
    };

    /// <summary>Shows the circle below the feet in the player's colour.</summary>
    public void ShowPlayerColorFx() => ShowPlayerColorFx2(color);

    /// <summary>Shows the circle below the feet in a colour: "red", "green", "blue", or white for all other words. "none" hides it.</summary>
    public void ShowPlayerColorFx2(string color)
    {
        FX_Player_Color ??= Node.Add(new RankRing());
        HidePlayerColorFx();
        if (color == "none") return;
        FX_Player_Color.Draw(ColourOf(color), alltime_global_pos, isBroad: cloth is not null && skinSet != "");
        FX_Player_Color.SetActive(true);
    }

    /// <summary>
    /// Sets whether the soldier stays in its place. If so, the circle below its feet is drawn only once, which saves time without a graphics card.
    /// </summary>
    public void SetResting(bool on)
    {
        if (Quality.Current.Level > 0) return;
        var circle = FX_Player_Color is { } ring ? ring.GetAll<Model3D>() : []; // there is no circle before the soldier is first shown
        foreach (var model in circle.Concat(Node.Children.OfType<Model3D>())) model.IsStatic = on;
    }

    public void HidePlayerColorFx() => FX_Player_Color.SetActive(false);

    /// <summary>
    /// Returns the tier of a place in the all-time ranking: 1 for the best player to 10 for places 501 to 1000, otherwise 0. Each tier has its own
    /// decoration of the circle below the soldier's feet.
    /// </summary>
    public static int GetColorFxLevel(int position) => RankRing.Tier(position);

    /// <summary>
    /// Rounds a place in the all-time ranking up to the limit that is shown below the soldier: places 21 to 50 give 50 ("Top50"). From place 1001,
    /// the result is 0.
    /// </summary>
    public static int GetAlltimeGlobalPos(int position) => RankRing.Bracket(position);

    static Vector3 GlowOf(string color) => color switch
    {
        "red" => new(.95f, .20f, .14f),
        "green" => new(.22f, .80f, .25f),
        "blue" => new(.18f, .48f, 1),
        "black" => new(.62f, .30f, .85f),
        _ => new(.8f, .9f, 1),
    };

    Vector4 ColourOf(string color) => color switch
    {
        "red" or "green" or "blue" when cloth is { } c => new Vector4(c.Red, c.Green, c.Blue, c.Alpha) / 255,
        "red" => new(1, 0, 0, 1),
        "green" => new(0, 1, 0, 1),
        "blue" => new(0, 0, 1, 1),
        _ => Vector4.One,
    };
}
