using Vexillora.Server.Questions;

namespace Vexillora.Server.Matches;

/// <summary>What is settled before a match begins.</summary>
public sealed record MatchPlan(int GameType)
{
    /// <summary>The people, in any order; bots take the other seats.</summary>
    public IReadOnlyList<int> People { get; init; } = [];

    /// <summary>A map by its id; empty for one by lot.</summary>
    public string Map { get; init; } = "";

    /// <summary>The address of a picture that takes the map's place; usually empty.</summary>
    public string MapUrl { get; init; } = "";

    /// <summary>The seat of the first of the people; 0 for seats by lot.</summary>
    public int Seat { get; init; }

    /// <summary>In coop the last of the people sits in the dark lord's seat.</summary>
    public bool HasHumanLord { get; init; }

    /// <summary>What is asked; without a choice everything that the game knows.</summary>
    public QuestionSource Source { get; init; } = new();

    /// <summary>Strength of the bots, 1 to 5; 0 takes what fits the people.</summary>
    public int Bots { get; init; }

    /// <summary>Rare things to happen on purpose; see <see cref="Script"/>.</summary>
    public string Script { get; init; } = "";

    public Kind Kind => Rules.KindOf(GameType);

    /// <summary>Nothing is at stake: boosters are free, bots are easy, an advisor may speak.</summary>
    public bool IsPractice => GameTypes.IsPractice(GameType) || GameType == GameTypes.Onboarding;
}
