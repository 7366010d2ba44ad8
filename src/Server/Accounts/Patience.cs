using System.Runtime.CompilerServices;

namespace Vexillora.Server.Accounts;

/// <summary>
/// Slows down whoever tries out passwords: after a few wrong ones in a row an account rests a little longer each time.
/// Its owner isn't kept out by that: a line that hasn't tried yet may try once. What he types after he has come in is counted
/// for his line alone.
/// </summary>
sealed class Patience(TimeProvider time)
{
    const int FreeTries = 5, LongestRest = 60, Outside = 0;

    readonly Dictionary<(int Account, int Line), (int Wrong, long Since)> tries = [];
    readonly ConditionalWeakTable<Session, HashSet<int>> tried = [];

    /// <summary>Nothing is checked meanwhile, so that a right guess isn't noticed either.</summary>
    public bool Rests(Account account, Session session) => Rests((account.Id, LineOf(session))) && tried.GetOrCreateValue(session).Contains(account.Id);

    public bool Rests(Account account) => Rests((account.Id, Outside));

    bool Rests((int, int) whose) => tries.TryGetValue(whose, out var last) && last.Wrong >= FreeTries && time.GetElapsedTime(last.Since) < Rest(last.Wrong);

    static int LineOf(Session session) => session.Player is null ? Outside : session.Id;

    static TimeSpan Rest(int wrong) => TimeSpan.FromSeconds(Math.Min(LongestRest, 1 << Math.Min(wrong - FreeTries, 6)));

    /// <summary>Counts a try before its slow check, so that many at once count too.</summary>
    public void Try(Account account, Session session)
    {
        var whose = (account.Id, LineOf(session));
        tries[whose] = (tries.GetValueOrDefault(whose).Wrong + 1, time.GetTimestamp());
        tried.GetOrCreateValue(session).Add(account.Id);
    }

    public void Forget(Account account, Session session)
    {
        tries.Remove((account.Id, LineOf(session)));
        tried.Remove(session);
    }
}
