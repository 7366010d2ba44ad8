namespace Vexillora.Server.Matches;

/// <summary>Creates the seats of a new match, with its players and bots.</summary>
static class Seating
{
    /// <summary>Id of the bot on the first seat; those on the next seats follow. Bots have no names here: clients name them by their seats.</summary>
    const int FirstBot = 91;

    /// <summary>Id of the bot that plays the dark lord, the opponent in a coop match.</summary>
    const int Lord = 99;

    /// <summary>Outfits of bots that look like VIPs (paying players), by seat.</summary>
    static readonly string[] VipOutfits = ["VIKI0000", "SAMU0000", "DUNG0300"];

    public static IReadOnlyList<Seat> CreateSeats(MatchPlan plan, IMatchServices services, Random random)
    {
        var people = plan.People.Select(services.GetPlayerInfo).ToList();
        var seats = new PlayerInfo?[plan.Kind.Seats];
        var isCoop = plan.Kind == Rules.Coop;
        if (isCoop && plan.HasHumanLord && people.Count > 0)
        {
            seats[2] = people[^1];
            people.RemoveAt(people.Count - 1);
        }
        var open = random.Shuffled(Enumerable.Range(0, isCoop ? 2 : seats.Length)).ToList();
        if (plan.Seat > 0 && open.Remove(plan.Seat - 1)) open.Insert(0, plan.Seat - 1);
        foreach (var (index, person) in people.Take(open.Count).Index()) seats[open[index]] = person;

        var strength = GetStrength(plan, [.. people.Where(person => person.BotLevel is null)], random);
        return [.. seats.Select((person, index) => new Seat(index + 1, CreateMember(index, person)))];

        Member CreateMember(int index, PlayerInfo? person)
        {
            if (person is { BotLevel: null }) return new Member(person);
            var isLord = isCoop && index == 2;
            // In ranked matches, computer players (who have a profile) are as strong as the bots on empty seats. Otherwise, their own level counts.
            if (person is { BotLevel: { } own }) return new Member(person, GameTypes.IsRanked(plan.GameType) ? strength(isLord) : own);
            return CreateBot(index, isLord, strength(isLord), plan, people);
        }
    }

    /// <summary>Creates a bot. "isLord" tells whether it plays the dark lord, the opponent in a coop match.</summary>
    static Member CreateBot(int index, bool isLord, BotLevel level, MatchPlan plan, List<PlayerInfo> people) => new(
        new PlayerInfo(isLord ? Lord : FirstBot + index, "")
        {
            Soldier = level.Soldier,
            LangId = people.FirstOrDefault()?.LangId ?? 1,
            VipSkin = new Script(plan.Script).HasVips ? VipOutfits[index] : "",
            VipExpire = new Script(plan.Script).HasVips ? DateTimeOffset.MaxValue.ToUnixTimeSeconds() : 0,
        },
        level);

    /// <summary>
    /// Returns a function that chooses a bot's strength. Its argument tells whether the bot plays the dark lord, the opponent in a coop match.
    /// </summary>
    static Func<bool, BotLevel> GetStrength(MatchPlan plan, List<PlayerInfo> people, Random random)
    {
        if (plan.Bots > 0) return _ => Rules.Bots[Math.Min(plan.Bots, Rules.Bots.Count) - 1];
        if (plan.GameType == GameTypes.Onboarding) return _ => Rules.Beginner;
        if (plan.IsPractice) return _ => random.Pick(Rules.Bots.Take(2).ToList());
        if (!GameTypes.IsRanked(plan.GameType) || people.Count == 0) return _ => Rules.Friendly;
        var strongest = people.Max(person => person.Soldier);
        return isLord => plan.Kind == Rules.Coop && !isLord ? Rules.PartnerFor(strongest) : Rules.StrengthFor(strongest);
    }
}
