namespace Vexillora.Engine;

/// <summary>A platform's own store for secrets. What goes wrong is an exception.</summary>
interface IKeyring
{
    string? Read(string key);
    void Write(string key, string secret);
    void Delete(string key);
}

/// <summary>
/// Passwords and the like, by key. They lie in the platform's protected store; where there is none, or it refuses, in an
/// encrypted file that only this user can read. Without a folder they live in memory only.
/// </summary>
public sealed class Secrets
{
    readonly IKeyring? keyring;
    readonly SealedFile file;
    bool warned;
    string refusal = "";

    public Secrets() => file = new SealedFile(null, new OwnSeal(""));

    internal Secrets(IKeyring? keyring, SealedFile file) => (this.keyring, this.file) = (keyring, file);

    public static Secrets ForThisMachine(string folder)
    {
        var path = Path.Combine(folder, "secrets");
        if (OperatingSystem.IsWindows()) return new Secrets(null, new SealedFile(path, new WindowsSeal())) { warned = true };
        IKeyring? keyring = OperatingSystem.IsMacOS() ? new MacKeychain(folder) : LinuxKeyring.Present ? new LinuxKeyring(folder) : null;
        return new Secrets(keyring, new SealedFile(path, new OwnSeal(path + ".key")));
    }

    /// <summary>The secret; "" when there is none.</summary>
    public string Read(string key) => Try(ring => ring.Read(key)) ?? file.Read(key) ?? "";

    /// <summary>Tells whether the secret is safely stored.</summary>
    public bool Write(string key, string secret)
    {
        if (Try(ring => { ring.Write(key, secret); return ""; }) is not null)
        {
            file.Write(key, null);
            return true;
        }
        if (!warned) Log.Warn("This machine has no protected store for secrets: they go into an encrypted file that only you can read.");
        warned = true;
        return file.Write(key, secret);
    }

    public void Delete(string key)
    {
        Try(ring => { ring.Delete(key); return ""; });
        file.Write(key, null);
    }

    /// <summary>Saves what a full disk, for example, has kept from being saved.</summary>
    public bool Flush() => file.Flush();

    string? Try(Func<IKeyring, string?> act)
    {
        if (keyring is null) return null;
        try
        {
            return act(keyring);
        }
        catch (Exception e)
        {
            if (e.Message != refusal) Log.Warn($"The protected store for secrets refuses: {e.Message}");
            refusal = e.Message; // once is enough
            return null;
        }
    }
}
