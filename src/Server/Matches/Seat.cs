using System.Text.Json.Nodes;

namespace Vexillora.Server.Matches;

/// <summary>A player's move, and how long it took. <paramref name="Order"/> is higher for later moves, also within the same millisecond.</summary>
public readonly record struct Move(int Value, int Milliseconds, long Order);

/// <summary>A person or a bot who takes part in a match. In a mass duel, several members play together as a team.</summary>
public sealed class Member(PlayerInfo player, BotLevel? bot = null)
{
    public PlayerInfo Player => player;
    public int UserId => player.UserId;

    /// <summary>Strength of the bot; null for a person.</summary>
    public BotLevel? Bot => bot;

    public bool IsPerson => bot is null;

    /// <summary>The player's result; null while he is playing. After that, his client shows only the result.</summary>
    public MatchResult? Result { get; set; }

    /// <summary>Whether the player has left the match for good.</summary>
    public bool HasLeft { get; set; }

    /// <summary>When the player lost the connection; null while he is connected.</summary>
    public DateTimeOffset? LostAt { get; set; }

    /// <summary>When the next automatic move is made for this player; null for none.</summary>
    public DateTimeOffset? MovesAt { get; set; }

    /// <summary>The player's latest move. It is reset to null when he is asked for the next one.</summary>
    public Move? Move { get; set; }

    /// <summary>
    /// Topic of each multiple-choice question that the player answered, and whether he was right. Answers by a stand-in for him aren't included.
    /// </summary>
    public List<(int Topic, bool IsRight)> Answers { get; } = [];

    /// <summary>Boosters that the player has used in this match.</summary>
    public HashSet<string> Used { get; } = [];

    /// <summary>Question for which the player last used a booster, and the reply that he got. He gets it again if he reconnects.</summary>
    public (PosedQuestion? Question, JsonObject Reply)? LastBoosterReply { get; set; }

    /// <summary>Questions that the player has reported ("qmark") or rated ("qrate"). He can do each of them once per question.</summary>
    public HashSet<(Questions.Question Question, string Action)> Judged { get; } = [];

    /// <summary>
    /// Number of the player's votes with the majority of his team in a mass duel (a match between two teams), for the title "team player".
    /// </summary>
    public int Teamplayer { get; set; }

    /// <summary>Number of the player's right answers in a mass duel (a match between two teams), for the title "mastermind".</summary>
    public int Mastermind { get; set; }

    /// <summary>Number of the player's good guesses in a mass duel (a match between two teams), for the title "sharpshooter".</summary>
    public int Sharpshooter { get; set; }
}

/// <summary>One side of a match: a player, or a team in a mass duel.</summary>
public sealed class Seat(int number, PlayerInfo face, IEnumerable<Member> members)
{
    /// <summary>Creates a seat for a single player, not for a team.</summary>
    public Seat(int number, Member holder) : this(number, holder.Player, [holder]) { }

    public int Number => number;

    /// <summary>Name and looks that are shown for this seat: those of the player or of the team.</summary>
    public PlayerInfo DisplayedInfo => face;

    public List<Member> Members { get; } = [.. members];

    /// <summary>The player on this seat. In a match between two teams, it is the team's first member.</summary>
    public Member Holder => Members[0];

    /// <summary>Number of attacks that the seat has repelled.</summary>
    public int AttacksRepelled { get; set; }

    /// <summary>Number of castles that the seat has conquered.</summary>
    public int CastlesTaken { get; set; }

    /// <summary>Position in the order in which castles fell, from 1; 0 while the seat's castle stands.</summary>
    public int FallPosition { get; set; }

    /// <summary>Area that was chosen in this turn; 0 for none.</summary>
    public int Selection { get; set; }

    /// <summary>Most recent answer: 1 to 4 for a multiple-choice question (0 for none), or the guessed number (-1 for none).</summary>
    public int Answer { get; set; }

    /// <summary>Rank of the seat's most recent guess among all guesses for the same question, 1 for the best; 0 when it is no longer shown.</summary>
    public int Rank { get; set; }

    /// <summary>Accuracy of the most recent guess, from 0 to 100.</summary>
    public int Accuracy { get; set; }

    /// <summary>Time that the most recent guess took, in milliseconds.</summary>
    public int AnswerTime { get; set; }

    /// <summary>Final place, 1 for the best; 0 until the match ends.</summary>
    public int Place { get; set; }

    /// <summary>Number of multiple-choice questions that the seat was asked.</summary>
    public int ChoicesAsked { get; set; }

    /// <summary>Number of multiple-choice questions that the seat answered, whether rightly or wrongly.</summary>
    public int ChoicesAnswered { get; set; }

    /// <summary>Number of multiple-choice questions that the seat answered correctly.</summary>
    public int ChoicesRight { get; set; }

    /// <summary>Number of estimation questions that the seat was asked.</summary>
    public int GuessesAsked { get; set; }
    public int GuessesAnswered { get; set; }

    /// <summary>Number of exact guesses.</summary>
    public int GuessesHit { get; set; }

    /// <summary>Number of estimation questions for which the seat's guess was the best.</summary>
    public int GuessesWon { get; set; }

    /// <summary>Sum of the accuracies of all guesses, to calculate the average.</summary>
    public int AccuracySum { get; set; }
}
