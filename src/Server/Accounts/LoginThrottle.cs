using System.Runtime.CompilerServices;

namespace Vexillora.Server.Accounts;

/// <summary>
/// After several wrong passwords for an account, delays further attempts, longer each time. So that strangers can't lock out the owner, each new
/// connection still has one attempt, unless its IP address has caused many failures.
/// </summary>
sealed class LoginThrottle(TimeProvider time)
{
    /// <summary>
    /// Numbers of wrong passwords for one account after which further attempts are delayed: in total, and from one IP address. The third number is
    /// the longest delay in seconds.
    /// </summary>
    const int FreeAttempts = 5, FreeAttemptsOfComputer = 10, MaxDelay = 60;

    /// <summary>Key under which the failed logins of all clients are counted together.</summary>
    const string Outside = "outside";

    /// <summary>
    /// Number of wrong passwords for an account, and time stamp of the last one. "Key" tells who has entered them; see <see cref="KeysOf"/>.
    /// </summary>
    readonly Dictionary<(int Account, string Key), (int Wrong, long Since)> failedAttempts = [];
    /// <summary>
    /// For each session: ids of the accounts to which the client has already tried to log in. Its first attempt for an account isn't delayed, even if
    /// others have entered many wrong passwords.
    /// </summary>
    readonly ConditionalWeakTable<Session, HashSet<int>> accountsTried = [];

    /// <summary>Whether this client must wait before its next attempt to log in to the account. Until then, even the right password is refused.</summary>
    public bool IsThrottled(Account account, Session session) =>
        IsThrottled(account, KeysOf(session)[0]) && accountsTried.GetOrCreateValue(session).Contains(account.Id);

    /// <summary>Whether clients that aren't logged in must wait before their next attempt to log in to the account.</summary>
    public bool IsThrottled(Account account) => IsThrottled(account, Outside);

    /// <summary>Whether somebody at the client's computer seems to be guessing the account's password, with a new connection for each attempt.</summary>
    public bool IsGuessing(Session session, Account account) => IsThrottled(account, ComputerOf(session), FreeAttemptsOfComputer);

    bool IsThrottled(Account account, string key, int freeAttempts = FreeAttempts) =>
        failedAttempts.TryGetValue((account.Id, key), out var last) && last.Wrong >= freeAttempts && time.GetElapsedTime(last.Since) < DelayAfter(last.Wrong - freeAttempts);

    /// <summary>
    /// Returns the keys under which a client's wrong passwords are counted. Those that a logged-in player enters to change his account don't count as
    /// failed logins.
    /// </summary>
    static string[] KeysOf(Session session) => session.Player is null ? [Outside, ComputerOf(session)] : [$"line {session.Id}"];

    /// <summary>Returns the key under which wrong passwords from the client's IP address are counted.</summary>
    static string ComputerOf(Session session) => $"computer {session.Computer}";

    /// <summary>Returns the delay before the next attempt: one second, doubled for each of the "excess" failed attempts, up to a minute.</summary>
    static TimeSpan DelayAfter(int excess) => TimeSpan.FromSeconds(Math.Min(MaxDelay, 1 << Math.Min(excess, 6)));

    /// <summary>
    /// Counts an attempt to log in as failed; <see cref="Reset"/> removes it after a success. Call this before the slow password check, so that
    /// simultaneous attempts are counted, too.
    /// </summary>
    public void CountAttempt(Account account, Session session)
    {
        foreach (var key in KeysOf(session))
        {
            var wrong = failedAttempts.GetValueOrDefault((account.Id, key)).Wrong;
            failedAttempts[(account.Id, key)] = (wrong + 1, time.GetTimestamp());
        }
        accountsTried.GetOrCreateValue(session).Add(account.Id);
    }

    /// <summary>
    /// Resets the counters that include a client's failed attempts, after it has entered the right password. Other clients' attempts may be in them,
    /// too.
    /// </summary>
    public void Reset(Account account, Session session)
    {
        foreach (var key in KeysOf(session)) failedAttempts.Remove((account.Id, key));
        accountsTried.Remove(session);
    }
}
