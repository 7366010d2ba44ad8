using System.Text.Json.Nodes;

namespace Vexillora.Server.Matches;

/// <summary>A move as it came in. <paramref name="Order"/> tells which of two came first, down to the same millisecond.</summary>
public readonly record struct Move(int Value, int Milliseconds, long Order);

/// <summary>Somebody who plays for a seat: a person or a bot. Only in a mass duel are there several.</summary>
public sealed class Member(Portrait player, BotLevel? bot = null)
{
    public Portrait Player => player;
    public int UserId => player.UserId;

    /// <summary>Its strength; null for a person.</summary>
    public BotLevel? Bot => bot;

    public bool IsPerson => bot is null;

    /// <summary>How the match went for him; from then on he sees only that.</summary>
    public MatchResult? Result { get; set; }

    /// <summary>Gone for good.</summary>
    public bool HasLeft { get; set; }

    /// <summary>Since when the connection is lost; null while it stands.</summary>
    public DateTimeOffset? LostAt { get; set; }

    /// <summary>When a bot or a steward moves for him in this phase; null when nobody will.</summary>
    public DateTimeOffset? MovesAt { get; set; }

    /// <summary>What he did in the phase that runs.</summary>
    public Move? Move { get; set; }

    /// <summary>The choice questions that he answered himself.</summary>
    public List<(int Topic, bool IsRight)> Answers { get; } = [];

    /// <summary>Boosters used in this match.</summary>
    public HashSet<string> Used { get; } = [];

    /// <summary>What a booster has told him, and about which question.</summary>
    public (PosedQuestion? Question, JsonObject Reply)? Help { get; set; }

    /// <summary>The last question he had a say on, so that nobody does twice.</summary>
    public Questions.Question? Judged { get; set; }

    public int Teamplayer { get; set; }
    public int Mastermind { get; set; }
    public int Sharpshooter { get; set; }
}

/// <summary>One side of the map: a player, or in a mass duel a team.</summary>
public sealed class Seat(int number, Portrait face, IEnumerable<Member> members)
{
    public Seat(int number, Member holder) : this(number, holder.Player, [holder]) { }

    public int Number => number;

    /// <summary>Whom the others see here: the player, or the team with its name and its soldier.</summary>
    public Portrait Face => face;

    public List<Member> Members { get; } = [.. members];

    /// <summary>Who sits here, in every match but a mass duel.</summary>
    public Member Holder => Members[0];

    /// <summary>Attacks held off.</summary>
    public int Held { get; set; }

    /// <summary>Castles of others that fell to it.</summary>
    public int CastlesTaken { get; set; }

    /// <summary>When the castle fell, counted from 1; 0 while it stands.</summary>
    public int Fallen { get; set; }

    /// <summary>The area chosen in this turn, 0 for none.</summary>
    public int Selection { get; set; }

    /// <summary>The last answer: 1 to 4 or 0, or a guess or -1.</summary>
    public int Answer { get; set; }

    /// <summary>Place, accuracy and milliseconds of the last guess.</summary>
    public int Rank { get; set; }
    public int Accuracy { get; set; }
    public int AnswerTime { get; set; }

    /// <summary>The final place, 1 for the best.</summary>
    public int Place { get; set; }

    /// <summary>Choice questions: asked, answered, answered right.</summary>
    public int ChoicesAsked { get; set; }
    public int ChoicesAnswered { get; set; }
    public int ChoicesRight { get; set; }

    /// <summary>Guess questions: asked, answered, hit exactly, won; and the sum of all accuracies.</summary>
    public int GuessesAsked { get; set; }
    public int GuessesAnswered { get; set; }
    public int GuessesHit { get; set; }
    public int GuessesWon { get; set; }
    public int AccuracySum { get; set; }
}
