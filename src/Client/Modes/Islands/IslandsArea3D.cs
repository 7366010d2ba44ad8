using System.Numerics;
using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Modes.Islands;

/// <summary>
/// The 3D scene of the islands game (a quiz for one player). The player's soldier runs on the spot while the ground moves, and defeats a skeleton for
/// each right answer.
/// </summary>
public sealed class IslandsArea3D : Component
{
    const string soldierMoveXId = "soldierMoveXId", soldierMoveYId = "soldierMoveYId", enemyMoveXId = "enemyMoveXId";
    const string ToRun = "A_Idle_ToRun90L_Masc", Sprint = "A_Sprint_F_Masc", ToIdle = "A_Run_ToIdleF_LFootExtend_Masc";
    const string WindUp = "A_Attack_LightLeaping01_WindUp_Sword", Hit = "A_Attack_LightLeaping01_Hit_Sword";

    /// <summary>Distance after which <see cref="ground"/> jumps back to x = 0, so that it can move endlessly. One unit is about 0.1 metres.</summary>
    const float GroundPeriod = 20;

    public static IslandsArea3D instance = null!;

    /// <summary>Distance that the ground moves in each frame of the game logic (30 a second) while the soldier runs at full speed.</summary>
    public float maxSpeed = 2.5f;
    /// <summary>
    /// Acceleration of the ground: how much its speed (<see cref="actSpeed"/>) changes in each frame while the soldier starts or stops.
    /// </summary>
    public float speedControl = .15f;
    /// <summary>Distance that the ground currently moves in each frame.</summary>
    public float actSpeed;

    /// <summary>Whether the soldier runs. The ground then moves faster and faster up to full speed; otherwise it slows down.</summary>
    public bool run;

    readonly IslandsScenery islands = new();
    /// <summary>Whether the soldier's first animation has been chosen.</summary>
    bool isSet;

    /// <summary>The player's soldier, with sword and shield (weapon type 1).</summary>
    public VxSoldier character { get; } = new() { type = 1 };
    /// <summary>The skeleton that the player's soldier fights, with sword and shield (weapon type 1).</summary>
    public VxSoldier enemy { get; } = new() { type = 1 };
    public Node3D ground => islands.Ground;

    /// <summary>Whether all models are loaded: the islands, the player's soldier, and the skeleton that he fights.</summary>
    public bool IsReady => islands.IsReady && character.IsReady && enemy.IsReady;

    static string State => GameEngineIslandsMain.gameData?.state ?? "";

    /// <summary>Whether the player has chosen to continue the game after a wrong answer.</summary>
    static bool WasSaved => GameEngineIslandsMain.instance?.lastState == "BROKEN";

    protected override void Created()
    {
        instance = this;
        Node.Add(new Node3D("islands")).Attach(islands);
        islands.Soldier.Attach(character);
        islands.Enemy.Attach(enemy);
        DrawCharacter();
        DrawEnemyCharacter("SKEL0100");
    }

    protected override void Frame()
    {
        if (!isSet && character.IsReady)
        {
            // after a new connection, the soldier must do what fits the state of the game
            isSet = true;
            if (run) character.CrossFadeAnimation(ToRun);
            else if (State is "BROKEN" or "STAGE" or "END") character.CrossFadeAnimation(ToIdle);
        }
        actSpeed = run ? Math.Min(actSpeed + speedControl, maxSpeed) : Math.Max(actSpeed - speedControl, 0);
        if (actSpeed <= 0) return;
        var x = ground.Position.X - actSpeed;
        ground.Position = ground.Position with { X = x <= -GroundPeriod ? 0 : x };
    }

    public void DrawCharacter()
    {
        var me = Main.myData;
        character.color = "none";
        character.lvl = me["soldier"].Int;
        character.gender = CoopUtil.GetSexNameFromId(me["sex"].Int);
        character.isVip = CoopUtil.GetTimeDiff(me["vip_expire"].Long) > 0;
        if (me["vipskin"].Text is "")
        {
            character.skinSet = "";
            character.Draw();
        }
        else character.DrawId(me["vipskin"].Text);
        character.CrossFadeAnimation(ToRun);
    }

    /// <summary>
    /// Draws the enemy of the player's soldier, with a skin such as "SKEL0100" (a skeleton), and places it outside the view on the right.
    /// </summary>
    public void DrawEnemyCharacter(string skin)
    {
        enemy.isVip = true;
        enemy.DrawId(skin);
        EnemyMoveToRight();
    }

    public void DrawGameSateChange()
    {
        switch (State)
        {
            case "START":
                islands.ShowDay();
                character.CrossFadeAnimation(ToRun);
                break;
            case "ANSWER":
                islands.ShowDay();
                run = true;
                break;
            case "BROKEN" or "END" or "STAGE":
                character.CrossFadeAnimation(ToIdle);
                run = false;
                ToMiddleSoldier();
                if (State == "BROKEN") islands.BreakBridge();
                if (State == "STAGE") islands.ShowHarbour();
                if (State == "END") islands.ShowSunset();
                break;
        }
    }

    static void Trace(string operation) => Main.TraceLog("3d." + operation);

    /// <summary>Starts the animation between two questions: the soldier raises his sword until the server has checked the answer.</summary>
    public static void AnimateNext()
    {
        Trace(nameof(AnimateNext));
        if (WasSaved && State != "ANSWER") RestartAnimateAfterBroken();
        else
        {
            instance.character.CrossFadeAnimation(WindUp);
            instance.SlowBackSoldier();
        }
        instance.EnemyMoveToRight();
    }

    /// <summary>Shows that the player has clicked an answer: the soldier raises his sword.</summary>
    public static void DrawOnAnswerClick() => AnimateNext();

    /// <summary>
    /// Shows that the last answer was right: the soldier defeats a skeleton. If he had stopped at a broken bridge before, he only starts to run
    /// again.
    /// </summary>
    public static void GoodAnswerNextStep()
    {
        Trace(nameof(GoodAnswerNextStep));
        if (WasSaved)
        {
            RestartAnimateAfterBroken();
            return;
        }
        instance.character.CrossFadeAnimation(Hit);
        instance.ToMiddleSoldier();
        instance.EnemyMoveToMiddle();
    }

    /// <summary>Shows that the server hasn't replied yet: the soldier raises his sword and moves slowly to the left.</summary>
    public static void AnimateWaitForData()
    {
        Trace(nameof(AnimateWaitForData));
        if (WasSaved) return;
        instance.character.CrossFadeAnimation(WindUp);
        instance.SlowBackSoldier();
        instance.EnemyMoveToRight();
    }

    /// <summary>Lets the soldier run again after he has stopped at a broken bridge.</summary>
    public static void RestartAnimateAfterBroken()
    {
        Trace(nameof(RestartAnimateAfterBroken));
        if (instance.character.currentAnimnation is not (ToRun or Sprint)) instance.character.CrossFadeAnimation(ToRun);
        instance.ToMiddleSoldier();
    }

    Tween Move(Node3D who, Vector3 to, double seconds, string id)
    {
        World.Tweens.Stop(id);
        return who.MoveTo(to, seconds).Id(id);
    }

    /// <summary>Moves the soldier to the middle of the screen.</summary>
    public void ToMiddleSoldier()
    {
        Trace(nameof(ToMiddleSoldier));
        Move(islands.Soldier, islands.Soldier.Position with { X = 0 }, .3, soldierMoveXId).With(Ease.OutQuart);
    }

    /// <summary>Moves the soldier slowly to the left, as if he ran more slowly than the camera.</summary>
    public void SlowBackSoldier()
    {
        Trace(nameof(SlowBackSoldier));
        Move(islands.Soldier, islands.Soldier.Position with { X = -2.5f }, 2, soldierMoveXId);
    }

    /// <summary>Moves the soldier up, as in a jump.</summary>
    public void ToUpSoldier()
    {
        Trace(nameof(ToUpSoldier));
        Move(islands.Soldier, islands.Soldier.Position with { Y = 1 }, .3, soldierMoveYId).After(.5);
    }

    /// <summary>Moves the soldier down to the ground.</summary>
    public void ToDownSoldier()
    {
        Trace(nameof(ToDownSoldier));
        Move(islands.Soldier, islands.Soldier.Position with { Y = 0 }, .3, soldierMoveYId);
    }

    /// <summary>Places the skeleton outside the view on the right, where it waits for the fight with the player's soldier.</summary>
    public void EnemyMoveToRight()
    {
        Trace(nameof(EnemyMoveToRight));
        islands.Enemy.Position = islands.Enemy.Position with { X = 9 };
        enemy.PlayAnimation("sword and shield idle (1)");
    }

    /// <summary>Animates the skeleton's defeat: it moves to the player's soldier, falls, and leaves the view.</summary>
    public void EnemyMoveToMiddle()
    {
        Trace(nameof(EnemyMoveToMiddle));
        Move(islands.Enemy, islands.Enemy.Position with { X = 1.42f }, .2, enemyMoveXId).Then(EnemyMoveToLeft);
        DefeatEnemyCharacter();
    }

    /// <summary>Moves the defeated skeleton out of the view on the left.</summary>
    public void EnemyMoveToLeft()
    {
        Trace(nameof(EnemyMoveToLeft));
        Move(islands.Enemy, islands.Enemy.Position with { X = -9 }, 1.3, enemyMoveXId);
    }

    public void DefeatEnemyCharacter() => enemy.CrossFadeAnimation("sword and shield death");
}
