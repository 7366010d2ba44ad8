namespace Vexillora.Server.Accounts;

/// <summary>A "mail" of the server: nothing leaves this machine, people and tests read it on a page.</summary>
public sealed record Mail(string To, string Subject, string Code, DateTimeOffset Sent);

/// <summary>Keeps the last mails in memory only, for they hold one-time codes.</summary>
sealed class Outbox(TimeProvider time)
{
    const int Kept = 200;
    const int MostAtOnce = 5;
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(10);

    readonly List<Mail> mails = [];

    public IReadOnlyList<Mail> Mails => mails;

    /// <summary>Whether an address has had its share for the moment.</summary>
    public bool IsFull(string to) => mails.Count(mail => mail.To == to && mail.Sent > time.GetUtcNow() - Patience && mail.Sent <= time.GetUtcNow()) >= MostAtOnce;

    public void Send(string to, string subject, string code = "")
    {
        mails.Add(new Mail(to, subject, code, time.GetUtcNow()));
        if (mails.Count > Kept) mails.RemoveAt(0);
    }
}
