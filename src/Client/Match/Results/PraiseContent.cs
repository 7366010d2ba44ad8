namespace Vexillora.Client.Match;

/// <summary>Page of the advisor pop-up with a trophy, shown while the advisor congratulates the player on his first victory.</summary>
[AdvisorPage("praise")]
public sealed class PraiseContent : Component
{
    Element Prize = null!;

    protected override void FirstFrame() => World.Tweens.Start(Prize, new Sequence().Wait(.6).Call(() => Particles.Play(Prize, "sparks")));
    void OnOkClick() => TutorialV2.Hide(false);
}
