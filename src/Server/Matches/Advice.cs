using Vexillora.Server.Players;

namespace Vexillora.Server.Matches;

/// <summary>An explanation that the advisor, a character in the game, gives to new players during a practice match.</summary>
/// <param name="Step">Moment at which the explanation is given, such as "ATTACK" when the player first chooses an area to attack.</param>
/// <param name="Pose">Name of the image of the speaking character, such as "ADVISOR_TALK".</param>
/// <param name="Picture">
/// Name of the illustration beside the text, such as "castle", or "lord" for the dark lord (the opponent in a coop match).
/// </param>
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

    /// <summary>
    /// Finds the explanation for a moment of the match, such as "ATTACK" (a player chooses an area to attack); null if there is none.
    /// </summary>
    public static Advice? At(string step) => Array.Find(all, advice => advice.Step == step);

    public string TextFor(int langId) => Sentences.In(langId, "advice " + Step);
}
