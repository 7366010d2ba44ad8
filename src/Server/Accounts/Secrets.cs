using System.Security.Cryptography;
using Microsoft.AspNetCore.Identity;
using Microsoft.Extensions.Options;

namespace Vexillora.Server.Accounts;

/// <summary>Passwords, guests' secrets and mailed codes. Only hashes are ever stored.</summary>
static class Secrets
{
    static readonly PasswordHasher<Account> Slow = new();

    // What we draw ourselves can't be guessed, so a slow hash would only keep guests waiting.
    static readonly PasswordHasher<Account> Quick = new(Options.Create(new PasswordHasherOptions { IterationCount = 1 }));

    public static string NewGuestSecret() => RandomNumberGenerator.GetHexString(32, lowercase: true);

    /// <summary>Digits only: whoever types it into the password field is told from a password by that.</summary>
    public static string NewCode(char first) => first + RandomNumberGenerator.GetString("0123456789", 7);

    public static string HashGuestSecret(string secret) => Quick.HashPassword(null!, secret);

    public static string Hash(string secret) => Slow.HashPassword(null!, secret);

    public static bool Matches(string hash, string secret) =>
        hash != "" && secret != "" && Slow.VerifyHashedPassword(null!, hash, secret) != PasswordVerificationResult.Failed;

    /// <summary>The rules that the client shows beside the field.</summary>
    public static bool IsGoodPassword(string password) =>
        password.Length is >= 8 and <= 16 && password.Any(char.IsDigit) && password.Any(char.IsUpper) && password.Any(char.IsLower);
}
