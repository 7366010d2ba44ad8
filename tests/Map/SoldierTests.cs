using System.Numerics;
using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Tests.Map;

public sealed class SoldierTests : SceneTest
{
    [Theory]
    [InlineData(0, "male", 1, "level-01-m"), InlineData(26, "female", 25, "level-25-f"), InlineData(100, "male", 25, "level-25-m")]
    public void The_level_determines_the_soldiers_appearance(int level, string gender, int clamped, string look)
    {
        var soldier = AddSoldier(s => (s.lvl, s.gender) = (level, gender));
        Assert.Equal((clamped, look), (soldier.lvl, soldier.currentInstance!.Name));
    }

    [Theory]
    [InlineData("DUNG0300", true, "templar", "DUNG"), InlineData("DUNG0300", false, "level-07-m", "")]
    [InlineData("DARK0000", true, "dark-lord", "DARK")]
    [InlineData("HEIS9000", true, "level-07-m", "HEIS")] // unknown skin: the soldier keeps his look
    [InlineData("DUNG", true, "level-07-m", ""), InlineData("DUNGxx00", true, "level-07-m", ""), InlineData("", true, "level-07-m", "")]
    public void Only_members_of_the_Dragon_Order_can_wear_skins(string skin, bool vip, string look, string set)
    {
        var soldier = AddSoldier(s => (s.lvl, s.isVip) = (7, vip));
        soldier.DrawId(skin);
        Assert.Equal((look, set), (soldier.currentInstance!.Name, soldier.skinSet));
        Assert.Equal(set == "", soldier.vipskin == "" && soldier.characterIndex == -1);
    }

    [Fact]
    public void An_unknown_skin_on_a_new_soldier_shows_the_first_level()
    {
        var soldier = Add(new Node3D("VxSoldier")).Add<VxSoldier>(s => (s.lvl, s.isVip) = (9, true));
        soldier.DrawId("HEIS9000");
        Assert.Equal(("level-01-m", "", -1), (soldier.currentInstance!.Name, soldier.vipskin, soldier.characterIndex));
    }

    [Fact]
    public void After_the_event_only_other_players_keep_the_football_shirt()
    {
        var (mine, other) = (AddSoldier(s => (s.isVip, s.userid, s.lvl) = (true, 2001, 4)), AddSoldier(s => (s.isVip, s.userid) = (true, 2002)));
        mine.DrawId("SOCC0200");
        other.DrawId("SOCC0200");
        Assert.Equal(("level-04-m", "footballer-3"), (mine.currentInstance!.Name, other.currentInstance!.Name));
        ConnectionManager.connectionConfigJson = JsonValue.Parse("""{"event_vip_skins":"SOCCERS"}""");
        mine.DrawId("SOCC0200");
        Assert.Equal("footballer-3", mine.currentInstance!.Name);
    }

    [Fact]
    public void The_glow_of_a_members_sword_is_added_only_once()
    {
        var soldier = AddSoldier(s => (s.lvl, s.isVip, s.type) = (20, true, 1));
        soldier.Draw();
        int Glows() => soldier.currentInstance!.Sword.Children.Count(c => c.Name == "VipSwordVfx");
        Assert.Equal(1, Glows());
        soldier.isVip = false;
        soldier.Draw();
        Assert.Equal(0, Glows());
    }

    /// <summary>
    /// A soldier wears the colour of his player. A soldier with a skin (a special costume) keeps the costume's colours, and carries a
    /// flag in that of his player.
    /// </summary>
    [Theory]
    [InlineData(1, ""), InlineData(3, ""), InlineData(5, ""), InlineData(9, ""), InlineData(13, ""), InlineData(20, ""), InlineData(23, ""), InlineData(9, "VIKI0000")]
    public async Task In_a_match_a_soldier_wears_the_colour_of_his_player(int level, string skin)
    {
        GamePlayerColorsManager.SetDefaultColors();
        var soldier = AddSoldier(s => (s.lvl, s.isVip, s.cloth) = (level, true, GameEngineV2Main.greenUI));
        if (skin != "") soldier.DrawId(skin);
        var worn = await soldier.currentInstance!.Model;
        var own = await SoldierModel.Get(worn.Look.Id);
        var green = GameEngineV2Main.greenUI;
        Assert.Equal(skin == "", worn.Body != own.Body && worn.Body.Vertices.Count(IsGreen) > own.Body.Vertices.Count(IsGreen) + 50);
        Assert.Equal(skin != "", worn.Standard is { } standard && standard.Vertices.Any(IsGreen));
        soldier.cloth = null;
        soldier.Draw();
        Assert.Same(own, await soldier.currentInstance!.Model);

        // the same hue, somewhat darker or brighter
        bool IsGreen(FigureVertex corner)
        {
            float Part(int i) => corner.Colour >> i * 8 & 255;
            var share = Part(1) / green.Green;
            return share > .3f && MathF.Abs(Part(0) - green.Red * share) < 3 && MathF.Abs(Part(2) - green.Blue * share) < 3;
        }
    }

    /// <summary>Only the area that a soldier reaches is redrawn. If it were unknown at first, the tip of his sword would be missing until he moves.</summary>
    [Fact]
    public async Task The_extent_of_a_soldier_is_known_before_he_moves()
    {
        await SoldierModel.Get("level-25-f");
        var figure = Add(new SoldierFigure("level-25-f"));
        Assert.True(figure.IsBuilt);
        Assert.All(figure.Children.OfType<Model3D>().Where(part => part.Mesh is { VertexCount: > 0 }), part => Assert.NotNull(part.LocalBounds));
    }

    [Fact]
    public void Weapons_and_idle_animation_depend_on_the_soldiers_type()
    {
        var soldier = AddSoldier();
        (int, int, Weapons, string)[] cases =
        [
            (1, 0, Weapons.SwordAndShield, "sword and shield idle (4)"), (2, 0, Weapons.Bow, "archer_idle_1"), (2, 1, Weapons.Bow, "Standing Aim Idle 01"),
            (3, 1, Weapons.Flag, "idle_1"), (2, 5, Weapons.Bow, "idle_1"), (9, 0, Weapons.Bow, "idle_1"),
        ];
        foreach (var (type, state, weapons, stance) in cases)
        {
            soldier.SetState(state);
            soldier.SetType(type, true);
            Assert.Equal((type, weapons, stance), (soldier.type, soldier.currentInstance!.Armed, soldier.currentAnimnation));
        }
    }

    [Fact]
    public void An_idle_soldier_sometimes_changes_his_idle_animation()
    {
        var soldier = AddSoldier(s => s.type = 1);
        soldier.currentInstance!.Animator.Random = new Random(4);
        soldier.state = 1;
        soldier.VxSoldierAnimationClipEvents("sas_idle_end");
        Assert.Empty(AnimationEvents);
        soldier.state = 0;
        var stances = Enumerable.Range(0, 300).Select(_ =>
        {
            soldier.VxSoldierAnimationClipEvents("sas_idle_end");
            return soldier.currentAnimnation;
        }).CountBy(s => s).ToDictionary();
        Assert.Equal(4, stances.Count);
        Assert.InRange(stances["sword and shield idle (4)"], 250, 285);
        Assert.Equal(300, AnimationEvents.Count);
    }

    [Theory]
    [InlineData(0, "unarmed_idle_end"), InlineData(1, "sas_idle_end"), InlineData(2, "archer_idle_end")]
    public void A_slower_idle_animation_reports_its_end_later(int type, string end)
    {
        var soldier = AddSoldier(s => s.type = type);
        soldier.SetSpeed(.5f);
        Advance(3.8);
        Assert.Empty(AnimationEvents);
        Advance(4);
        Assert.Contains(end, AnimationEvents);
    }

    [Theory]
    [InlineData("Falling Down 0"), InlineData("Flair"), InlineData("Breakdance Footwork To Idle")]
    public void A_dizzy_soldier_returns_to_normal_after_every_way_to_get_up(string way)
    {
        var soldier = AddSoldier(s => s.type = 1);
        soldier.Node.Add<VxSoldierRotator>();
        (soldier.type, soldier.state) = (0, 1);
        soldier.CrossFadeAnimation(way);
        Advance(5.5);
        Assert.Equal((0, Weapons.SwordAndShield), (soldier.state, soldier.currentInstance!.Armed));
    }

    [Fact]
    public void A_soldier_plays_the_guitar_for_four_seconds_and_takes_his_bow_again()
    {
        var soldier = AddSoldier(s => (s.type, s.state) = (2, 1));
        soldier.CrossFadeAnimation("guitar");
        Advance(2);
        soldier.CrossFadeAnimation("guitar");
        Assert.Equal((0, 0, Weapons.Guitar), (soldier.type, soldier.state, soldier.currentInstance!.Armed));
        Advance(3.8);
        Assert.Equal(0, soldier.type);
        Advance(.4);
        Assert.Equal((2, 1, Weapons.Bow), (soldier.type, soldier.state, soldier.currentInstance!.Armed));
    }

    [Fact]
    public void A_soldier_who_is_redrawn_without_a_change_finishes_his_salute()
    {
        var soldier = AddSoldier(s => (s.type, s.lvl) = (1, 5));
        soldier.CrossFadeAnimation("Salute");
        soldier.Draw();
        Assert.Equal("Salute", soldier.currentInstance!.Animator.ClipName);
        soldier.lvl = 6;
        soldier.Draw();
        Assert.Equal("sword and shield idle (4)", soldier.currentInstance.Animator.ClipName);
        soldier.CrossFadeAnimation("sword and shield death");
        soldier.Draw();
        Assert.Equal("sword and shield idle (4)", soldier.currentInstance.Animator.ClipName);
    }

    [Fact]
    public void Every_emote_ends_by_itself()
    {
        var soldier = AddSoldier(s => (s.type, s.state) = (1, 1));
        foreach (var emote in VxSoldier.emotionAnimationsStatic)
        {
            soldier.CrossFadeAnimation(emote);
            Advance(4.5);
            Assert.Equal((emote, "sword and shield idle (4)"), (emote, soldier.currentInstance!.Animator.ClipName));
        }
    }

    [Fact]
    public void A_new_level_changes_the_soldier_after_half_a_second()
    {
        var soldier = AddSoldier(s => s.lvl = 11);
        soldier.lvl = 12;
        soldier.DrawLevelUp(12);
        Advance(.4);
        Assert.Equal(("level-11-m", 0, 1, true), (soldier.currentInstance!.Name, soldier.type, soldier.state, IsSeen("levelUpFX")));
        Advance(.4);
        Assert.Equal(("level-12-m", 1, true), (soldier.currentInstance!.Name, soldier.type, IsSeen("lightningStrikeFX")));
        Advance(2.1);
        Assert.Equal((0, false), (soldier.state, IsSeen("levelUpFX")));

        bool IsSeen(string effect) => soldier.Node.Find(effect)!.ActiveSelf;
    }

    [Theory]
    [InlineData(0, 0, 0), InlineData(1, 1, 1), InlineData(3, 3, 3), InlineData(4, 4, 10), InlineData(10, 4, 10), InlineData(11, 5, 20), InlineData(21, 6, 50), InlineData(51, 7, 100)]
    [InlineData(101, 8, 200), InlineData(201, 9, 500), InlineData(501, 10, 1000), InlineData(1000, 10, 1000), InlineData(1001, 0, 0)]
    public void The_ring_below_a_soldier_shows_his_players_rank(int position, int tier, int bracket)
    {
        var soldier = AddSoldier(s => (s.color, s.alltime_global_pos) = ("black", position));
        Assert.Equal((tier, bracket), (VxSoldier.GetColorFxLevel(position), VxSoldier.GetAlltimeGlobalPos(position)));
        var ring = soldier.FX_Player_Color;
        Text3D Line(string name) => ring.Need<Text3D>(name);
        Assert.Equal((true, bracket > 0, bracket > 0), (ring.ActiveSelf, ring.Find("FX_Ring")!.ActiveSelf, Line("text1").ActiveSelf));
        if (bracket > 0) Assert.Equal(($"{position}.", $"Top{bracket}"), (Line("text1").Text, Line("text2").Text));
        soldier.color = "none";
        soldier.Draw();
        Assert.False(ring.ActiveSelf);
    }

    [Fact]
    public void Every_animation_and_effect_that_the_code_uses_exists()
    {
        var soldier = AddSoldier(s => s.isVip = true);
        string[] more = ["Standing Aim Idle 01", "Victory", "Victory_archer", "Silly dancing", "drunk idle", "drunk idle variation (2)", "Angry", "Defeated", "Victory idle", "pointing", "standing turn 90 right"];
        Assert.All([
            .. VxSoldier.emotionAnimationsStatic, .. soldier.deathAnimations, .. soldier.attackSwordAndShieldAnimations, .. soldier.attackArcherAnimations, .. soldier.blockSwordAndShieldAnimations,
            .. soldier.idleSwordAndShieldAnimations, .. soldier.idleArcherAnimations, .. soldier.idleUnarmedAnimations, .. more,
        ], id => Assert.True(SoldierFigure.AllClips.Has(id), id));
        Assert.Equal((17, 11), (soldier.emotionAnimations.Length, AddSoldier().emotionAnimations.Length));
        Assert.Equal(21, VxSoldier.EffectNames.Count());
        foreach (var id in more.Concat(soldier.attackSwordAndShieldAnimations).Append("fireworks")) soldier.ShowFx(id);
        soldier.ShowFx("confetti falling");
        Assert.True(soldier.Node.Find("confettiFallingFX")!.ActiveSelf);
        soldier.ShowFx("confetti falling");
        Assert.False(soldier.Node.Find("confettiFallingFX")!.ActiveSelf);
        Advance(4); // all requested effects start without an exception
    }

    [Fact]
    public void Every_level_has_a_2D_image()
    {
        var picture = Add(new Picture("soldier"));
        var flat = picture.Add<SpriteSoldiers>();
        var seen = new HashSet<object>();
        foreach (var (level, gender) in Enumerable.Range(0, 32).SelectMany(level => new[] { (level, "male"), (level, "female"), (level, "other") }))
        {
            flat.Draw(level, gender);
            Assert.True(SpinWait.SpinUntil(() =>
            {
                Advance(1 / 30.0);
                return flat.IsDrawn;
            }, TimeSpan.FromMinutes(1)));
            seen.Add(picture.Image!);
        }
        Assert.Equal((50, 25), (seen.Count, flat.level));
    }

    [Fact]
    public void A_soldier_who_is_spun_fast_gets_dizzy_for_a_while()
    {
        var soldier = AddSoldier(s => s.type = 1);
        var rotator = soldier.Node.Add<VxSoldierRotator>(r => r.speedRot = 10);
        Advance(.1);
        var zone = soldier.Node.Get<TouchZone>()!;
        Drag(zone, 100);
        Assert.True(rotator.speedRot < 0);
        Advance(.2);
        Assert.Equal(1, soldier.type);
        while (soldier.currentAnimnation != "drunk idle" && World.Time < 10) Advance(.03);
        Assert.Equal((0, 1), (soldier.type, soldier.state));
        Main.BroadcastToAll("OnCharacterAnimationClipEvent", new VxSoldierAnimationClipEvent { id = "drunk idle", control = AddSoldier() });
        Assert.Equal(1, soldier.state);
        Advance(4.2);
        Assert.Equal((1, 0), (soldier.type, soldier.state));
        Assert.Contains("drunk idle", AnimationEvents);
    }

    [Fact]
    public void A_dizzy_soldier_who_changes_clothes_takes_his_weapons_again()
    {
        var soldier = AddSoldier(s => s.type = 1);
        soldier.Node.Add<VxSoldierRotator>(r => r.speedRot = 0);
        MakeDizzy();
        soldier.lvl = 5;
        soldier.Draw();
        Advance(.1);
        Assert.Equal((0, Weapons.SwordAndShield, "sword and shield idle (4)"), (soldier.state, soldier.currentInstance!.Armed, soldier.currentAnimnation));
        MakeDizzy();
        soldier.Node.SetActive(false);
        soldier.lvl = 6;
        soldier.Draw();
        soldier.Node.SetActive(true);
        Advance(.1);
        Assert.Equal(Weapons.SwordAndShield, soldier.currentInstance.Armed);
        MakeDizzy();
        soldier.CrossFadeAnimation("Salute");
        Advance(.1);
        Assert.Equal((Weapons.SwordAndShield, "Salute"), (soldier.currentInstance.Armed, soldier.currentAnimnation));

        void MakeDizzy()
        {
            Advance(.1);
            Drag(soldier.Node.Get<TouchZone>()!, 100);
            for (var end = World.Time + 10; soldier.currentAnimnation != "drunk idle" && World.Time < end;) Advance(.03);
            Assert.Equal(Weapons.None, soldier.currentInstance!.Armed);
        }
    }

    [Fact]
    public void A_soldier_who_doesnt_turn_by_himself_spins_on_after_a_drag_until_he_rests()
    {
        var soldier = AddSoldier();
        soldier.Node.Add<VxSoldierRotator>(r => r.speedRot = 0);
        var place = (Node3D)soldier.Node;
        var turn = place.Rotation;
        Advance(.1);
        Assert.Equal(turn, place.Rotation);
        Drag(soldier.Node.Get<TouchZone>()!, 20);
        turn = place.Rotation;
        Advance(1.5);
        Assert.NotEqual(turn, place.Rotation);
        turn = place.Rotation;
        Advance(1);
        Assert.Equal(turn, place.Rotation);
    }

    [Fact]
    public void Opening_a_window_over_the_soldier_stops_his_rotation()
    {
        var soldier = AddSoldier();
        soldier.Node.Add<VxSoldierRotator>(r => r.autoRotation = false);
        Advance(.1);
        var zone = soldier.Node.Get<TouchZone>()!;
        var touch = new TouchDispatcher(World);
        touch.Press(zone, new(0, 0));
        Advance(.04);
        Main.BroadcastToAll("ON_VXSOLDIER_ROTATE_DISABLE");
        var turn = ((Node3D)soldier.Node).Rotation;
        touch.Move(new(50, 0));
        Advance(.1);
        Assert.Equal(turn, ((Node3D)soldier.Node).Rotation);
    }

    void Drag(TouchZone zone, float pixels)
    {
        var touch = new TouchDispatcher(World);
        touch.Press(zone, Vector2.Zero);
        World.Step(1 / 30.0);
        touch.Move(new(pixels, 0));
        World.Step(1 / 30.0);
        touch.Release(zone, new(pixels, 0));
    }
}
