using System.Numerics;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>Message to all screens that a soldier's animation has reached a certain point, such as its end.</summary>
public sealed class VxSoldierAnimationClipEvent
{
    /// <summary>Name of the point that the animation has reached, such as "archer_idle_end".</summary>
    public string id = "";
    /// <summary>The soldier that plays the animation.</summary>
    public VxSoldier? control;
}

/// <summary>Part of VxSoldier: animations.</summary>
public sealed partial class VxSoldier
{
    static readonly string[] Emotes =
        ["Annoyed Head Shake", "Clapping", "Waving", "Fist Pump", "Shake Fist", "Salute",
        "Arm Stretching", "Thankful", "Neck Stretching", "Shoulder Rubbing", "victory leap"];

    static readonly string[] VipEmotes = ["guitar", "Yelling", "Waving 0", "Quick Formal Bow", "Yawn", "Excited"];

    /// <summary>
    /// Animation events that raise <see cref="Reached"/>, such as "hit" when a blow lands. Other events are broadcast to the screens.
    /// </summary>
    static readonly string[] ReportedClipEvents = ["hit", "fall", "clap", "step", "stamp", "knock", "loose"];

    /// <summary>Names of all emotes. A chat message that is one of these names is played as an animation instead of being shown.</summary>
    public static readonly string[] emotionAnimationsStatic = [.. Emotes, .. VipEmotes];

    /// <summary>Names of the soldier's animations, grouped by their purpose, such as emotes or attacks.</summary>
    public string[] emotionAnimations = [], deathAnimations = [], attackSwordAndShieldAnimations = [], attackArcherAnimations = [],
        blockSwordAndShieldAnimations = [], idleSwordAndShieldAnimations = [], idleArcherAnimations = [], idleUnarmedAnimations = [];

    /// <summary>Name of the animation that was started last.</summary>
    public string currentAnimnation = "";

    bool playsGuitar;

    /// <summary>Weapon and state that the soldier had before it played the guitar, and gets back afterwards.</summary>
    (int Type, int State) beforeGuitar;

    /// <summary>Raised when the current animation reaches an event such as "hit" or "step".</summary>
    public event Action<string>? Reached;

    Random Random => currentInstance?.Animator.Random ?? Random.Shared;

    /// <summary>Fills the lists of animations at once, because a fight can begin before the soldier is first shown.</summary>
    public VxSoldier() => SetAnimations();

    /// <summary>Fills the lists of animations. Members of the Dragon Order (paying players) have more emotes.</summary>
    public void SetAnimations()
    {
        emotionAnimations = isVip ? emotionAnimationsStatic : Emotes;
        deathAnimations = ["sword and shield death", "sword and shield death (2)"];
        attackSwordAndShieldAnimations =
        [
            "sword and shield slash", "sword and shield slash (3)", "sword and shield slash (2)", "sword and shield attack (2)",
            "sword and shield attack (3)", "sword and shield attack (4)", "sword and shield slash (4)", "sword and shield slash (5)",
        ];
        attackArcherAnimations = ["standing aim recoil"];
        blockSwordAndShieldAnimations = ["sword and shield block"];
        idleSwordAndShieldAnimations = ["sword and shield idle (4)", "sword and shield idle (1)", "sword and shield idle (2)", "sword and shield idle (3)"];
        idleArcherAnimations = ["archer_idle_1", "archer_idle_2", "archer_idle_3"];
        idleUnarmedAnimations = ["idle_1", "idle_2", "idle_3", "idle_4", "idle_5", "idle_6", "idle_7"];
    }

    /// <summary>Starts an animation from clips.json, such as "Victory", without a transition, sounds or effects.</summary>
    public void PlayAnimation(string id)
    {
        if (currentInstance?.Animator is not { IsShown: true } animator) return;
        currentAnimnation = id;
        if (animator.Clips.Has(id)) animator.Play(id);
        else Log.Warn($"clips.json has no animation \"{id}\".");
    }

    /// <summary>Starts an animation from clips.json, such as "Victory", with a smooth transition, sounds and effects.</summary>
    public void CrossFadeAnimation(string id)
    {
        if (currentInstance?.Animator is not { IsShown: true }) return;
        if (id == "guitar") TakeGuitar();
        if (id == "victory leap") TurnAround();
        currentAnimnation = id;
        var animator = currentInstance!.Animator; // taking the guitar may have replaced the figure
        if (animator.Clips.Has(id)) animator.CrossFade(id);
        else Log.Warn($"clips.json has no animation \"{id}\".");
        ShowFx(id);
    }

    /// <summary>Sets the speed of the animations; 1 is normal.</summary>
    public void SetSpeed(float speed)
    {
        if (currentInstance is { } figure) figure.Animator.Speed = speed;
    }

    void TakeGuitar()
    {
        if (!playsGuitar) beforeGuitar = (type, state);
        playsGuitar = true;
        type = 0;
        state = 0;
        Draw();
        CancelCall(nameof(PutGuitarAway));
        CallLater(nameof(PutGuitarAway), 4);
    }

    void PutGuitarAway()
    {
        playsGuitar = false;
        (type, state) = beforeGuitar;
        Draw();
    }

    /// <summary>Turns the soldier once around itself.</summary>
    void TurnAround()
    {
        SetResting(false);
        var turned = 0f;
        World.Tweens.Number(Node, 0, 360, .6, now =>
        {
            Place.Rotate(new Vector3(0, now - turned, 0));
            turned = now;
        }).With(Ease.Linear);
    }

    /// <summary>Handles an event of the current animation, such as its end or a blow that lands.</summary>
    void OnClipEvent(string id)
    {
        if (ReportedClipEvents.Contains(id)) Reached?.Invoke(id);
        else VxSoldierAnimationClipEvents(id);
    }

    /// <summary>
    /// Tells all screens that the current animation has reached an event. At the end of an idle animation, it also starts the next one, or does
    /// nothing if the soldier is busy.
    /// </summary>
    /// <param name="id">Name of the event, such as "archer_idle_end" or "sas_idle_end" for the end of an idle animation.</param>
    public void VxSoldierAnimationClipEvents(string id)
    {
        if (id is "archer_idle_end" or "sas_idle_end")
        {
            var (stances, first) = id == "archer_idle_end" ? (idleArcherAnimations, 0) : (idleSwordAndShieldAnimations, 1);
            if (state != 0 || stances.Length == 0) return;
            CrossFadeAnimation(Random.Next(10) == 9 ? stances[Random.Next(first, stances.Length)] : stances[0]);
        }
        broadcastAnimationEvents = true;
        Main.BroadcastToAll("OnCharacterAnimationClipEvent", new VxSoldierAnimationClipEvent { id = id, control = this });
    }

    /// <summary>
    /// Plays the animation and effects for reaching a new level. Half a second later the soldier is drawn in its new look, unless "newLevel" is -1.
    /// </summary>
    public void DrawLevelUp(int newLevel)
    {
        state = 1;
        CrossFadeAnimation("sword and shield power up");
        ShowFx("levelup");
        World.Tweens.Start(Node, new Sequence().Wait(.5).Call(() =>
        {
            if (newLevel == -1) return;
            type = 1;
            Draw();
            currentInstance!.Animator.Play("sword and shield power up", .3f);
        }).Wait(.2).Call(() => ShowFx("lightning strike")).Wait(2).Call(() => state = 0));
    }

    /// <summary>Lets the soldier disappear with magic effects, because its player leaves the match.</summary>
    public void DrawLeaveGame()
    {
        if (currentInstance is not { ActiveSelf: true }) return;
        SetState(1);
        SoundManager.Play(SoundManager.instance.teleport_fx);
        World.Tweens.Start(Node, new Sequence().Wait(.2).Call(() => ShowFx("magicBlast01Fx")).Wait(.1).Call(() => ShowFx("magicBlast02Fx"))
            .Wait(.5).Call(() => ShowFx("heal01Fx")).Wait(.5).Call(() =>
            {
                currentInstance?.SetActive(false);
                ShowFx("FX_RainbowGlow_01");
            }));
    }

    /// <summary>
    /// Shows the soldier again after <see cref="DrawLeaveGame"/>. "type" is its weapon: 0 for none, 1 for sword and shield, 2 for a bow, 3 for a
    /// flag.
    /// </summary>
    public void DrawLeaveGameReset(int type)
    {
        currentInstance?.SetActive(true);
        SetState(0);
        SetType(type, true);
    }
}
