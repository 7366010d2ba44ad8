using System.Runtime.CompilerServices;

namespace Vexillora.Server.Accounts;

/// <summary>
/// After several wrong passwords for an account, delays further attempts, longer each time. Each new connection still has one attempt, so
/// that strangers can't lock out the owner.
/// </summary>
sealed class LoginThrottle(TimeProvider time)
{
    const int FreeTries = 5, FreeTriesOfComputer = 10, LongestRest = 60;
    const string Outside = "outside";

    readonly Dictionary<(int Account, string Whose), (int Wrong, long Since)> tries = [];
    readonly ConditionalWeakTable<Session, HashSet<int>> tried = [];

    /// <summary>Whether this client must wait before its next attempt to log in to the account. Until then, even the right password is refused.</summary>
    public bool IsThrottled(Account account, Session session) =>
        IsThrottled(account, KeysOf(session)[0]) && tried.GetOrCreateValue(session).Contains(account.Id);

    public bool IsThrottled(Account account) => IsThrottled(account, Outside);

    /// <summary>Whether somebody at the client's computer seems to be guessing the account's password, with a new connection for each attempt.</summary>
    public bool IsGuessing(Session session, Account account) => IsThrottled(account, ComputerOf(session), FreeTriesOfComputer);

    bool IsThrottled(Account account, string whose, int free = FreeTries) =>
        tries.TryGetValue((account.Id, whose), out var last) && last.Wrong >= free && time.GetElapsedTime(last.Since) < Rest(last.Wrong - free);

    /// <summary>
    /// Keys under which the client's attempts are counted. After the login, he has a key of his own, so that his attempts don't delay
    /// logins to the account.
    /// </summary>
    static string[] KeysOf(Session session) => session.Player is null ? [Outside, ComputerOf(session)] : [$"line {session.Id}"];

    static string ComputerOf(Session session) => $"computer {session.Computer}";

    static TimeSpan Rest(int tooMany) => TimeSpan.FromSeconds(Math.Min(LongestRest, 1 << Math.Min(tooMany, 6)));

    /// <summary>
    /// Counts an attempt as wrong, until <see cref="Forget"/> is called. Call it before the slow password check, so that simultaneous
    /// attempts are counted, too.
    /// </summary>
    public void CountAttempt(Account account, Session session)
    {
        foreach (var whose in KeysOf(session))
        {
            var wrong = tries.GetValueOrDefault((account.Id, whose)).Wrong;
            tries[(account.Id, whose)] = (wrong + 1, time.GetTimestamp());
        }
        tried.GetOrCreateValue(session).Add(account.Id);
    }

    public void Forget(Account account, Session session)
    {
        foreach (var whose in KeysOf(session)) tries.Remove((account.Id, whose));
        tried.Remove(session);
    }
}
