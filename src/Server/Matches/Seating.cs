namespace Vexillora.Server.Matches;

/// <summary>Who sits where when a match begins.</summary>
static class Seating
{
    /// <summary>Bots have these ids by seat and no name: clients name them.</summary>
    const int FirstBot = 91, Lord = 99;

    /// <summary>What VIP bots wear, by seat.</summary>
    static readonly string[] Clothes = ["VIKI0000", "SAMU0000", "DUNG0300"];

    public static IReadOnlyList<Seat> Deal(MatchPlan plan, IMatchHouse house, Random luck)
    {
        var people = plan.People.Select(house.Player).ToList();
        var seats = new Portrait?[plan.Kind.Seats];
        var isCoop = plan.Kind == Rules.Coop;
        if (isCoop && plan.HasHumanLord && people.Count > 0)
        {
            seats[2] = people[^1];
            people.RemoveAt(people.Count - 1);
        }
        var open = luck.Shuffled(Enumerable.Range(0, isCoop ? 2 : seats.Length)).ToList();
        if (plan.Seat > 0 && open.Remove(plan.Seat - 1)) open.Insert(0, plan.Seat - 1);
        foreach (var (index, person) in people.Take(open.Count).Index()) seats[open[index]] = person;

        var strength = Strength(plan, [.. people.Where(person => person.Plays is null)], luck);
        return [.. seats.Select((person, index) => new Seat(index + 1, Hold(index, person)))];

        Member Hold(int index, Portrait? person)
        {
            if (person is { Plays: null }) return new Member(person);
            var isLord = isCoop && index == 2;
            // In a room each resident is as good as he is; a ranked match has one strength for all.
            if (person is { Plays: { } own }) return new Member(person, GameTypes.IsRanked(plan.GameType) ? strength(isLord) : own);
            return Bot(index, isLord, strength(isLord), plan, people);
        }
    }

    static Member Bot(int index, bool isLord, BotLevel level, MatchPlan plan, List<Portrait> people) => new(
        new Portrait(isLord ? Lord : FirstBot + index, "")
        {
            Soldier = level.Soldier,
            LangId = people.FirstOrDefault()?.LangId ?? 1,
            VipSkin = new Script(plan.Script).HasVips ? Clothes[index] : "",
            VipExpire = new Script(plan.Script).HasVips ? DateTimeOffset.MaxValue.ToUnixTimeSeconds() : 0,
        },
        level);

    /// <summary>How well the seats without people are played: by the strongest person in ranked matches, gently where nothing is at stake.</summary>
    static Func<bool, BotLevel> Strength(MatchPlan plan, List<Portrait> people, Random luck)
    {
        if (plan.Bots > 0) return _ => Rules.Bots[Math.Min(plan.Bots, Rules.Bots.Count) - 1];
        if (plan.GameType == GameTypes.Onboarding) return _ => Rules.Beginner;
        if (plan.IsPractice) return _ => luck.Pick(Rules.Bots.Take(2).ToList());
        if (!GameTypes.IsRanked(plan.GameType) || people.Count == 0) return _ => Rules.Friendly;
        var strongest = people.Max(person => person.Soldier);
        return isLord => plan.Kind == Rules.Coop && !isLord ? Rules.PartnerFor(strongest) : Rules.StrengthFor(strongest);
    }
}
