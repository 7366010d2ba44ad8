using System.Security.Cryptography;
using Vexillora.Server.Data;

namespace Vexillora.Server.Net;

/// <summary>
/// The RSA key pair for the handshake of every connection, which is stored in the data folder. Clients on this computer read the public key from a
/// file; others load it with the configuration.
/// </summary>
sealed class ServerKey : IDisposable
{
    // The first message of the handshake has a fixed length, which allows only this key size.
    const int Bits = 1024;

    public const string PublicFileName = "server-key.pem";

    readonly RSA rsa;

    ServerKey(RSA rsa, string publicFile) => (this.rsa, PublicFile) = (rsa, publicFile);

    /// <summary>Path of the file that contains the public key.</summary>
    public string PublicFile { get; }

    public string PublicText => rsa.ExportSubjectPublicKeyInfoPem();

    /// <summary>Fingerprint by which clients on other computers check the key. Half a hash is safe enough, and keeps invitation links short.</summary>
    public string Fingerprint => Convert.ToHexStringLower(SHA256.HashData(rsa.ExportSubjectPublicKeyInfo()).AsSpan(0, 16));

    /// <summary>
    /// Loads the keys, or creates them. A damaged key file is renamed and replaced by its backup, or else by new keys; clients on other computers
    /// then need the new <see cref="Fingerprint"/>.
    /// </summary>
    public static ServerKey Open(string folder)
    {
        var privateFile = Path.Combine(folder, "server-private-key.pem");
        var publicFile = Path.Combine(folder, PublicFileName);
        var backupFile = privateFile + ".copy";
        var rsa = Read(privateFile);
        if (rsa is null)
        {
            if (File.Exists(privateFile)) File.Move(privateFile, privateFile + ".damaged", overwrite: true);
            rsa = Read(backupFile) ?? RSA.Create(Bits);
            SafeFile.Write(privateFile, rsa.ExportPkcs8PrivateKeyPem());
        }
        using var backup = Read(backupFile);
        if (backup is null) SafeFile.Write(backupFile, rsa.ExportPkcs8PrivateKeyPem());
        var key = new ServerKey(rsa, publicFile);
        SafeFile.Write(publicFile, key.PublicText);
        return key;
    }

    static RSA? Read(string file)
    {
        if (!File.Exists(file)) return null;
        var rsa = RSA.Create();
        try
        {
            rsa.ImportFromPem(File.ReadAllText(file));
            // Throws if the private key is missing.
            rsa.ExportParameters(includePrivateParameters: true);
            return rsa;
        }
        catch (Exception error) when (error is ArgumentException or CryptographicException)
        {
            rsa.Dispose();
            return null;
        }
    }

    /// <summary>Decrypts the key that a client has sent in the handshake; null if it wasn't encrypted with this server's public key.</summary>
    public byte[]? Decrypt(ReadOnlySpan<byte> enciphered)
    {
        try
        {
            // RSA objects aren't guaranteed to be thread-safe.
            lock (rsa)
            {
                var key = rsa.Decrypt(enciphered, RSAEncryptionPadding.OaepSHA1);
                return key.Length > 0 ? key : null;
            }
        }
        catch (CryptographicException)
        {
            return null;
        }
    }

    public void Dispose() => rsa.Dispose();
}
