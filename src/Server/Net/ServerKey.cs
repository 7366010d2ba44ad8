using System.Security.Cryptography;
using Vexillora.Server.Data;

namespace Vexillora.Server.Net;

/// <summary>
/// The key pair that opens every line. It is made at the first start and stays in the data folder;
/// clients are given the public half as a file.
/// </summary>
sealed class ServerKey : IDisposable
{
    // The client's first frame has room for exactly this size.
    const int Bits = 1024;

    public const string PublicFileName = "server-key.pem";

    readonly RSA rsa;

    ServerKey(RSA rsa, string publicFile) => (this.rsa, PublicFile) = (rsa, publicFile);

    public string PublicFile { get; }

    public string PublicText => rsa.ExportSubjectPublicKeyInfoPem();

    /// <summary>By it clients elsewhere know the key. Nobody finds another key for half a hash, and links stay short.</summary>
    public string Fingerprint => Convert.ToHexStringLower(SHA256.HashData(rsa.ExportSubjectPublicKeyInfo()).AsSpan(0, 16));

    /// <summary>
    /// A damaged key is put aside and its copy taken, or a new one made: this game reads the public half anew at each start,
    /// others join with the new file.
    /// </summary>
    public static ServerKey Open(string folder)
    {
        var privateFile = Path.Combine(folder, "server-private-key.pem");
        var publicFile = Path.Combine(folder, PublicFileName);
        var copy = privateFile + ".copy";
        var rsa = Read(privateFile);
        if (rsa is null)
        {
            if (File.Exists(privateFile)) File.Move(privateFile, privateFile + ".damaged", overwrite: true);
            rsa = Read(copy) ?? RSA.Create(Bits);
            SafeFile.Write(privateFile, rsa.ExportPkcs8PrivateKeyPem());
        }
        if (!File.Exists(copy)) SafeFile.Write(copy, rsa.ExportPkcs8PrivateKeyPem());
        var open = new ServerKey(rsa, publicFile);
        SafeFile.Write(publicFile, open.PublicText);
        return open;
    }

    static RSA? Read(string file)
    {
        if (!File.Exists(file)) return null;
        var rsa = RSA.Create();
        try
        {
            rsa.ImportFromPem(File.ReadAllText(file));
            // Half a pair opens no line.
            rsa.ExportParameters(includePrivateParameters: true);
            return rsa;
        }
        catch (Exception error) when (error is ArgumentException or CryptographicException)
        {
            rsa.Dispose();
            return null;
        }
    }

    /// <summary>The client's key for what the server sends, or null when the text was not made with this key.</summary>
    public byte[]? Decrypt(ReadOnlySpan<byte> enciphered)
    {
        try
        {
            // RSA objects are not promised to be safe for several threads.
            lock (rsa) return rsa.Decrypt(enciphered, RSAEncryptionPadding.OaepSHA1) is { Length: > 0 } key ? key : null;
        }
        catch (CryptographicException)
        {
            return null;
        }
    }

    public void Dispose() => rsa.Dispose();
}
