using Vexillora.Server.Players;

namespace Vexillora.Server.Matches;

/// <summary>A step of the advisor who explains a newcomer's match: when he speaks, who speaks, and what he shows.</summary>
/// <param name="Picture">The illustration: "castle", "guess", "land", "choice", "attack", "defend", "boosters" or "lord".</param>
public sealed record Advice(string Step, string Pose, string Picture)
{
    static readonly Advice[] all =
    [
        new("short/AREAS", "ADVISOR_TALK", "castle"),
        new("GUESS", "ADVISOR_TALK_2", "guess"),
        new("LAND", "ADVISOR_TALK", "land"),
        new("ATTACK", "ADVISOR_TALK_2", "attack"),
        new("CHOICE", "ADVISOR_TALK", "choice"),
        new("TIE", "ADVISOR_TALK", "guess"),
        new("DEFEND", "ADVISOR_TALK_2", "defend"),
        new("BOOSTERS", "MESSENGER_TALK_1", "boosters"),
        new("coop/AREAS", "ADVISOR_TALK", "lord"),
        new("coop/WAR", "ADVISOR_TALK_2", "lord"),
    ];

    /// <summary>Null at the moments at which he has nothing to say.</summary>
    public static Advice? At(string step) => Array.Find(all, advice => advice.Step == step);

    public string TextFor(int langId) => Sentences.In(langId, "advice " + Step);
}
