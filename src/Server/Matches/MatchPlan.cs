using Vexillora.Server.Questions;

namespace Vexillora.Server.Matches;

/// <summary>Settings of a new match.</summary>
/// <param name="GameType">Type of the match, such as 31 for a short ranked match; see <see cref="GameTypes"/>.</param>
public sealed record MatchPlan(int GameType)
{
    /// <summary>Ids of the players who take part. Bots take the other seats.</summary>
    public IReadOnlyList<int> People { get; init; } = [];

    /// <summary>Id of the map; empty for a random one.</summary>
    public string Map { get; init; } = "";

    /// <summary>Address of a 2D image that is shown instead of the 3D map; usually empty.</summary>
    public string MapUrl { get; init; } = "";

    /// <summary>Number of the seat that the first player in <see cref="People"/> gets; 0 for a random one.</summary>
    public int Seat { get; init; }

    /// <summary>Whether the last player in <see cref="People"/> plays the dark lord, the common opponent of the other two in a coop match.</summary>
    public bool HasHumanLord { get; init; }

    /// <summary>Where the questions come from; by default, from all topics that no player has excluded.</summary>
    public QuestionSource Source { get; init; } = new();

    /// <summary>Strength of the bots, from 1 to 5; 0 for the usual strength in this type of match.</summary>
    public int Bots { get; init; }

    /// <summary>Words that make rare events happen in the match, for tests, such as "WAR/RUIN". RULES.md lists them all.</summary>
    public string Script { get; init; } = "";

    public MatchKind Kind => Rules.KindOf(GameType);

    /// <summary>Whether this is a practice match: boosters cost no cards, bots are weak, and the rules are explained to new players.</summary>
    public bool IsPractice => GameTypes.IsPractice(GameType) || GameType == GameTypes.Onboarding;
}
