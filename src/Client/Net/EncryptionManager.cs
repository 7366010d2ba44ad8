using System.Security.Cryptography;
using System.Text;

namespace Vexillora.Client.Net;

/// <summary>
/// Encrypts the connection to the game server, with one key for each direction. The client sends the first key, encrypted with the server's
/// public key, and the server answers with the second.
/// </summary>
public static class EncryptionManager
{
    /// <summary>Prefix of the handshake message, which tells its version.</summary>
    const string pre = "VXO1";

    /// <summary>The server's public key as PEM text.</summary>
    public static string pubKey = "";

    /// <summary>Whether the client is still waiting for the server's key. Until it arrives, no other messages can be sent.</summary>
    public static bool handshake_in_progress = true;

    /// <summary>Key for messages from the server to the client.</summary>
    static byte[] stc = [];
    /// <summary>Key for messages from the client to the server.</summary>
    static byte[] cts = [];
    /// <summary>The handshake message with the client's encrypted key.</summary>
    static byte[] combinedHandshakeKey = [];

    static ARC4? cipherSTC, cipherCTS;

    /// <summary>Whether the server's public key is valid.</summary>
    public static bool HasKey
    {
        get
        {
            try
            {
                using var rsa = ServerKey();
                return true;
            }
            catch (Exception e) when (e is ArgumentException or CryptographicException)
            {
                Log.Error("The public key of the game server can't be read: " + e.Message);
                return false;
            }
        }
    }

    /// <summary>Returns the fingerprint of a public key: the first half of its SHA-256 hash. Empty if the key is invalid.</summary>
    public static string Fingerprint(string key)
    {
        try
        {
            using var rsa = ReadKey(key);
            return Convert.ToHexStringLower(SHA256.HashData(rsa.ExportSubjectPublicKeyInfo()).AsSpan(0, 16));
        }
        catch (Exception e) when (e is ArgumentException or CryptographicException)
        {
            return "";
        }
    }

    /// <summary>Creates a random key for a new connection, and encrypts it with the server's public RSA key for the handshake.</summary>
    public static void CreateRsa()
    {
        using var rsa = ServerKey();
        stc = RandomNumberGenerator.GetBytes(32);
        combinedHandshakeKey = [.. Encoding.ASCII.GetBytes(pre), .. rsa.Encrypt(stc, RSAEncryptionPadding.OaepSHA1)];
        cts = [];
        cipherSTC = cipherCTS = null;
        handshake_in_progress = true;
    }

    /// <summary>Sends the handshake message with the client's key to the server.</summary>
    public static void SendHandshakeKey() => ConnV2.SendPlain(combinedHandshakeKey);

    /// <summary>Reads the key for outgoing messages from the server's answer to the handshake. Disconnects if the answer is empty.</summary>
    public static void OnHandshakeReady(byte[] frame)
    {
        cts = EncryptSTC(frame);
        if (cts.Length == 0)
        {
            Log.Warn("The game server's answer to the handshake is empty.");
            ConnV2.Close();
            return;
        }
        handshake_in_progress = false;
        ConnectionManager.OnHandshakeComplete();
    }

    /// <summary>Encrypts a message from the client to the server.</summary>
    public static byte[] EncryptCTS(ReadOnlySpan<byte> data) => (cipherCTS ??= new ARC4(cts)).Transform(data);
    /// <summary>
    /// Decrypts a message from the server to the client. The name says "Encrypt" because the cipher (ARC4) does the same in both cases.
    /// </summary>
    public static byte[] EncryptSTC(ReadOnlySpan<byte> data) => (cipherSTC ??= new ARC4(stc)).Transform(data);

    static RSA ServerKey() => ReadKey(pubKey);

    static RSA ReadKey(string key)
    {
        var rsa = RSA.Create();
        rsa.ImportFromPem(key);
        return rsa;
    }
}
