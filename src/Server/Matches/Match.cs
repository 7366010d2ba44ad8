using Vexillora.Server.Questions;

namespace Vexillora.Server.Matches;

/// <summary>
/// A running match. It knows no sockets and no clock: whoever owns it hands in moves and the time, and gets messages
/// for the players through <see cref="IMatchHouse"/>. Everything that a client sees is built from the members here,
/// so that somebody who returns gets the same picture as somebody who stayed.
/// </summary>
public partial class Match
{
    readonly Pause pause = new();
    readonly PriorityQueue<Action, DateTimeOffset> plans = new();
    HashSet<Member> awaited = [];
    DateTimeOffset began, ends;
    int atLeast;
    bool isCut, isProceeding;
    Task? story;
    long moveCount;

    public Match(long id, MatchPlan plan, GameMap map, IReadOnlyList<Seat> seats, IMatchHouse house, QuestionStore questions, Random luck)
    {
        (Id, Plan, Seats, House, Questions, Luck) = (id, plan, seats, house, questions, luck);
        Board = new Board(map);
        Gift = new MapGift(Board);
        Script = new Script(plan.Script);
    }

    public long Id { get; }
    public MatchPlan Plan { get; }
    public Kind Kind => Plan.Kind;
    public IReadOnlyList<Seat> Seats { get; }
    public Board Board { get; }
    public MapGift Gift { get; }

    /// <summary>"START", "BASES", "AREAS", "REST", "WAR", "DRAW", "END".</summary>
    public string State { get; private set; } = "START";

    /// <summary>What happens right now; RULES.md lists the phases.</summary>
    public string Phase { get; private set; } = "INIT";

    /// <summary>Counted from 1 in each state.</summary>
    public int Round { get; protected set; }

    /// <summary>Counted from 1 in each round; 0 while nobody has a turn.</summary>
    public int Turn { get; protected set; }

    /// <summary>Who acts in the turns of this state: one digit a turn, 0 for a turn that falls away.</summary>
    public string Order { get; protected set; } = "";

    /// <summary>What the acting seat may choose.</summary>
    public IReadOnlyList<int> Available { get; private set; } = [];

    /// <summary>The seats whose moves are awaited.</summary>
    public IReadOnlyList<Seat> Acting { get; private set; } = [];

    public bool IsOver { get; protected set; }

    /// <summary>The date and time for people; all else is measured by <see cref="Now"/>.</summary>
    public DateTimeOffset Began { get; private set; }
    public DateTimeOffset Now { get; private set; }

    /// <summary>What is left of the phase, in milliseconds.</summary>
    public int Remaining => Math.Max(1, (int)Math.Ceiling((ends - Now).TotalMilliseconds));

    /// <summary>When <see cref="Tick"/> has something to do next, if no move comes first.</summary>
    public DateTimeOffset Due
    {
        get
        {
            var due = EverybodyMoved ? began.AddMilliseconds(atLeast) : ends;
            if (plans.TryPeek(out _, out var plan) && plan < due) due = plan;
            return due < Now ? Now : due;
        }
    }

    protected IMatchHouse House { get; }
    protected QuestionStore Questions { get; }
    public Random Luck { get; }
    protected Script Script { get; }

    public IEnumerable<Member> Members => Seats.SelectMany(seat => seat.Members);
    public virtual IEnumerable<Member> People => Members.Where(member => member.IsPerson && !member.HasLeft);

    /// <summary>He hasn't left for good, nor sees his result before the others see theirs.</summary>
    bool IsPlaying(Member member) => !member.HasLeft && (member.Result is null || State == "END");

    IEnumerable<Member> Playing => People.Where(IsPlaying);

    public Seat? SeatOf(Member member) => Seats.FirstOrDefault(seat => seat.Members.Contains(member));

    public void Begin(DateTimeOffset now, DateTimeOffset date)
    {
        (Now, Began) = (now, date);
        isProceeding = true;
        Pause.Undisturbed(() => story = Play());
        isProceeding = false;
        Proceed();
    }

    /// <summary>The whole match, from the first picture to the last.</summary>
    async Task Play()
    {
        await Gather();
        await RaiseCastles();
        await ShareLand();
        await ShareRest();
        await Fight();
        await BreakTies();
        await ShowResults();
        IsOver = true;
    }

    /// <summary>Lets everything happen that is due.</summary>
    public void Tick(DateTimeOffset now)
    {
        Now = now;
        Proceed();
    }

    /// <summary>A move may come in while a message goes out; then the loop that runs already sees to it.</summary>
    protected void Proceed()
    {
        if (isProceeding) return;
        isProceeding = true;
        try
        {
            while (!IsOver)
            {
                while (plans.TryPeek(out _, out var at) && at <= Now) plans.Dequeue()();
                if (IsOver || (Now < ends && !isCut && !(EverybodyMoved && Now >= began.AddMilliseconds(atLeast)))) break;
                pause.End();
                if (story!.IsFaulted) story.GetAwaiter().GetResult();
            }
        }
        finally
        {
            isProceeding = false;
        }
    }

    bool EverybodyMoved => awaited.Count + Acting.Count > 0 && awaited.All(member => member.Move is not null || IsGone(member));

    /// <summary>Where seats act, a steward moves for who has left; only who has no seat any more is gone, as from a mass duel's team.</summary>
    bool IsGone(Member member) => Acting.Count > 0 ? SeatOf(member) is null : !IsPlaying(member);

    /// <summary>Does something at a later time, whatever the phase then.</summary>
    void At(DateTimeOffset time, Action plan) => plans.Enqueue(plan, time);

    /// <summary>A new state begins with its banner, and newcomers hear what it is about.</summary>
    async Task Enter(string state, string order = "")
    {
        State = state;
        Order = order;
        BeginRound(1);
        await Show("STATECHANGE", Rules.Lasts.StateChange);
        await Advise(Kind.Word + "/" + state, Seats);
    }

    void BeginRound(int round)
    {
        (Round, Turn) = (round, 0);
        BeginTurn(0);
    }

    void BeginTurn(int turn)
    {
        Turn = turn;
        foreach (var seat in Seats) seat.Selection = 0;
    }

    /// <summary>A phase in which nobody has to do anything.</summary>
    protected Pause Show(string phase, int lasts) => Show(phase, lasts, [], []);

    /// <summary>A phase that waits for the moves of these seats.</summary>
    protected Pause Ask(string phase, int lasts, IReadOnlyList<Seat> seats) => Show(phase, lasts, seats, seats.SelectMany(seat => seat.Members));

    /// <summary>A phase that waits for a sign of these people, but no seat acts.</summary>
    protected Pause Await(string phase, int lasts, IEnumerable<Member> people, int atLeast = 0) => Show(phase, lasts, [], people, atLeast);

    Pause Show(string phase, int lasts, IReadOnlyList<Seat> acting, IEnumerable<Member> awaited, int atLeast = 0)
    {
        Phase = phase;
        phaseCount++;
        Acting = acting;
        this.awaited = [.. awaited];
        (began, ends, this.atLeast, isCut) = (Now, Now.AddMilliseconds(lasts), atLeast, false);
        foreach (var member in this.awaited) member.Move = null;
        if (!phase.EndsWith("EVALUATE")) foreach (var seat in Seats) seat.Rank = 0;
        Gift.Follow();
        foreach (var member in acting.SelectMany(seat => seat.Members)) PlanMove(member);
        Tell();
        return pause;
    }

    /// <summary>Ends the phase before its time.</summary>
    protected void Cut() => isCut = true;

    protected virtual async Task Gather() =>
        await Await("INIT", Rules.Lasts.Init, People, atLeast: Rules.Lasts.InitAtLeast);
}
