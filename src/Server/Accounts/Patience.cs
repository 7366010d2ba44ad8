namespace Vexillora.Server.Accounts;

/// <summary>Slows down whoever tries out passwords: after a few wrong ones in a row an account rests a little longer each time.</summary>
sealed class Patience(TimeProvider time)
{
    const int FreeTries = 5, LongestRest = 60;

    readonly Dictionary<int, (int Wrong, long Since)> tries = [];

    /// <summary>Nothing is checked meanwhile, so that a right guess isn't noticed either.</summary>
    public bool Rests(Account account) =>
        tries.TryGetValue(account.Id, out var last) && last.Wrong >= FreeTries && time.GetElapsedTime(last.Since) < Rest(last.Wrong);

    static TimeSpan Rest(int wrong) => TimeSpan.FromSeconds(Math.Min(LongestRest, 1 << Math.Min(wrong - FreeTries, 6)));

    /// <summary>Counts a try before its slow check, so that many at once count too.</summary>
    public void Try(Account account) => tries[account.Id] = (tries.GetValueOrDefault(account.Id).Wrong + 1, time.GetTimestamp());

    public void Forget(Account account) => tries.Remove(account.Id);
}
