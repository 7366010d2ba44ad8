using System.Text.Json.Nodes;

namespace Vexillora.Server.Matches;

/// <summary>Part of Match: handles boosters. These cards help a player, for example by removing two wrong answers.</summary>
public partial class Match
{
    bool HasBoosters(Member member) =>
        member.IsPerson && Kind != Rules.MassDuel && !GameTypes.IsTournament(Plan.GameType) && SeatOf(member) is { } seat && !IsLord(seat);

    /// <summary>Whether the player can't use this booster any more, because he has used one of the same sort (for questions or for the map).</summary>
    static bool HasSpent(Member member, string booster) =>
        member.Used.Overlaps(CardKinds.QuestionBoosters.Contains(booster) ? CardKinds.QuestionBoosters : CardKinds.MapBoosters);

    bool CostsNoCard(Member member, string booster) => Plan.IsPractice || Services.CostsNoCard(member.UserId, booster);

    bool HasCard(Member member, string booster) => CostsNoCard(member, booster) || Services.CardCount(member.UserId, booster) > 0;

    /// <summary>
    /// Lists the boosters that the player can use now, such as "HALF" (removes two wrong answers), separated by commas. ":FREE" follows those that
    /// don't use up one of his booster cards, as in "HALF:FREE".
    /// </summary>
    public string BoostersFor(Member member)
    {
        var offered = CardKinds.Boosters.Where(booster => IsOffered(member, booster));
        return string.Join(',', offered.Select(booster => booster.ToUpperInvariant() + (CostsNoCard(member, booster) ? ":FREE" : "")));
    }

    /// <summary>
    /// Returns one digit for each of the <see cref="CardKinds.Boosters"/>: 0 if the player can't use it, 1 if he can, 2
    /// if he has used it. Empty if the match has no boosters for him.
    /// </summary>
    public string BoosterMarks(Seat seat)
    {
        if (Kind == Rules.MassDuel || !HasBoosters(seat.Holder)) return "";
        return string.Concat(CardKinds.Boosters.Select(booster => BoosterMark(seat.Holder, booster)));
    }

    /// <summary>Returns '0' if the booster is unavailable to the player, '1' if it is ready, '2' if he has used it.</summary>
    char BoosterMark(Member member, string booster)
    {
        if (member.Used.Contains(booster)) return '2';
        return HasSpent(member, booster) || !HasCard(member, booster) ? '0' : '1';
    }

    /// <summary>Whether the player can use this booster now.</summary>
    bool IsOffered(Member member, string booster)
    {
        var canMove = State == "WAR" && awaited.Contains(member) && member.Move is null;
        if (!canMove || !HasBoosters(member)) return false;
        if (HasSpent(member, booster) || !HasCard(member, booster)) return false;
        var seat = SeatOf(member)!;
        return (booster, Phase) switch
        {
            ("half" or "answ", "MCQANSWER") => true,
            ("aver" or "rang", "GQANSWER") => true,
            ("wings", "SELECTION") => OpponentsLand(seat).Except(Available).Any(),
            // Not offered while the player can rebuild his castle's tower by answering a question.
            ("build", "SELECTION") => !CanRepair(seat) && BuildingSites(seat).Any(),
            _ => false,
        };
    }

    /// <summary>Returns the areas where the "build" booster can add a tower: damaged castles, and other land without a tower.</summary>
    IEnumerable<int> BuildingSites(Seat seat) => (Kind == Rules.Coop ? Partners : [seat])
        .SelectMany(owner => Board.AreasOf(owner.Number))
        .Where(area => Board[area].Towers < (Board[area].IsCastle ? Rules.Towers : 1));

    /// <summary>
    /// Uses a booster, and sends its result, such as two wrong answers, only to this player. "area" is where "build" adds a tower or "wings" attacks;
    /// other boosters ignore it.
    /// </summary>
    public void UseBooster(int userId, string booster, int area, DateTimeOffset now)
    {
        Now = now;
        if (Find(userId) is not { } member) return;
        var reply = new JsonObject { ["type"] = "booster", ["booster"] = booster, ["error"] = "" };
        var isValidArea = booster switch
        {
            "wings" => !Available.Contains(area) && SeatOf(member) is { } seat && OpponentsLand(seat).Contains(area),
            "build" => SeatOf(member) is { } seat && BuildingSites(seat).Contains(area),
            _ => true,
        };
        if (!IsOffered(member, booster) || !isValidArea)
        {
            reply["error"] = "not_available";
            Services.Send(userId, reply);
            return;
        }
        member.Used.Add(booster);
        if (!CostsNoCard(member, booster)) Services.UseCard(userId, booster);
        ApplyQuestionBooster(booster, reply);
        if (CardKinds.QuestionBoosters.Contains(booster)) member.LastBoosterReply = (Question, reply);
        Services.Send(userId, reply);
        if (booster == "build")
        {
            builtArea = area;
            EndPhase();
        }
        if (booster == "wings" && Accept(member, area)) Announce(member);
        Proceed();
    }

    /// <summary>Sends the result of a question booster again to a player who has reconnected, if the question is still open.</summary>
    void ResendBoosterResult(Member member)
    {
        if (member is not { Move: null, LastBoosterReply: var (question, reply) }) return;
        if (question == Question && Phase.EndsWith("ANSWER")) Services.Send(member.UserId, reply.DeepClone().AsObject());
    }

    /// <summary>Adds the result of a question booster, such as the numbers of two wrong answers, to the reply.</summary>
    void ApplyQuestionBooster(string booster, JsonObject reply)
    {
        switch (booster)
        {
            case "half":
                reply["wrongs"] = new JsonArray([.. Question!.PickTwoWrong(Random).Select(answer => (JsonNode)answer)]);
                break;
            case "answ":
                reply["answers"] = new JsonArray([.. Question!.InventOpinions(Random).Select(percent => (JsonNode)percent)]);
                break;
            case "aver":
                reply["average"] = ToGuess(Question!.RightAnswer + 0.8 * Question.Source.Spread * Random.Normal());
                break;
            case "rang":
                var width = 2.4 * Question!.Source.Spread;
                var minimum = Question.RightAnswer - Random.Between(0.15, 0.85) * width;
                reply["minimum"] = ToGuess(Math.Floor(minimum));
                reply["maximum"] = ToGuess(Math.Ceiling(minimum + width));
                break;
        }
    }

    static int ToGuess(double number) => (int)Math.Clamp(Math.Round(number), 0, int.MaxValue);
}
