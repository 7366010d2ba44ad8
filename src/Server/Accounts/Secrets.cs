using System.Security.Cryptography;
using Microsoft.AspNetCore.Identity;
using Microsoft.Extensions.Options;

namespace Vexillora.Server.Accounts;

/// <summary>Creates, hashes and checks passwords, secrets of guests, and mailed codes. Only hashes are stored.</summary>
static class Secrets
{
    /// <summary>Slow hash for passwords and codes, so that nobody can find them by trial if the hashes are stolen.</summary>
    static readonly PasswordHasher<Account> Slow = new();

    /// <summary>Quick hash for guests' secrets. They are random and too long to be guessed, so a slow hash would only keep guests waiting.</summary>
    static readonly PasswordHasher<Account> Quick = new(Options.Create(new PasswordHasherOptions { IterationCount = 1 }));

    public static string NewGuestSecret() => RandomNumberGenerator.GetHexString(32, lowercase: true);

    /// <summary>
    /// Creates a code of eight digits. The first one tells the client what the code is for: '1' confirms a change of the account, '2' logs in, and
    /// '4' undoes a change of the e-mail address.
    /// </summary>
    public static string NewCode(char first) => first + RandomNumberGenerator.GetString("0123456789", 7);

    public static string HashGuestSecret(string secret) => Quick.HashPassword(null!, secret);

    public static string Hash(string secret) => Slow.HashPassword(null!, secret);

    public static bool Matches(string hash, string secret) =>
        hash != "" && secret != "" && Slow.VerifyHashedPassword(null!, hash, secret) != PasswordVerificationResult.Failed;

    /// <summary>Whether a password follows the rules that the client shows beside the password field.</summary>
    public static bool IsGoodPassword(string password) =>
        password.Length is >= 8 and <= 16 && password.Any(char.IsDigit) && password.Any(char.IsUpper) && password.Any(char.IsLower);
}
