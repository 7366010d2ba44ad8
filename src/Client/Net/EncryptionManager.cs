using System.Security.Cryptography;
using System.Text;

namespace Vexillora.Client.Net;

/// <summary>
/// The keys of the present connection. The client makes the key for what the server says and sends it under the server's
/// public key; the server's first frame brings the key for what the client says.
/// </summary>
public static class EncryptionManager
{
    const string pre = "VXO1";

    /// <summary>The server's public key as PEM text.</summary>
    public static string pubKey = "";

    /// <summary>The server's key hasn't come yet: nothing but the handshake may go out.</summary>
    public static bool handshake_in_progress = true;

    static byte[] stc = [], cts = [], combinedHandshakeKey = [];
    static ARC4? cipherSTC, cipherCTS;

    /// <summary>Whether the server's key can be used at all.</summary>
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

    /// <summary>By it a key is known that comes over the network: half a hash, for which nobody finds another key. Empty for what is no key.</summary>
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

    /// <summary>Prepares a new handshake; nothing of an earlier connection is used again.</summary>
    public static void CreateRsa()
    {
        using var rsa = ServerKey();
        stc = RandomNumberGenerator.GetBytes(32);
        combinedHandshakeKey = [.. Encoding.ASCII.GetBytes(pre), .. rsa.Encrypt(stc, RSAEncryptionPadding.OaepSHA1)];
        cts = [];
        cipherSTC = cipherCTS = null;
        handshake_in_progress = true;
    }

    /// <summary>The one frame that goes out as it is.</summary>
    public static void SendHandshakeKey() => ConnV2.SendPlain(combinedHandshakeKey);

    /// <summary>The server's answer, of whatever length, is the key of the other direction. An empty one is of no use.</summary>
    public static void OnHandshakeReady(byte[] frame)
    {
        cts = EncryptSTC(frame);
        if (cts.Length == 0)
        {
            Log.Warn("The game server answered the handshake with nothing.");
            ConnV2.Close();
            return;
        }
        handshake_in_progress = false;
        ConnectionManager.OnHandshakeComplete();
    }

    public static byte[] EncryptCTS(ReadOnlySpan<byte> data) => (cipherCTS ??= new ARC4(cts)).Transform(data);
    public static byte[] EncryptSTC(ReadOnlySpan<byte> data) => (cipherSTC ??= new ARC4(stc)).Transform(data);

    static RSA ServerKey() => ReadKey(pubKey);

    static RSA ReadKey(string key)
    {
        var rsa = RSA.Create();
        rsa.ImportFromPem(key);
        return rsa;
    }
}
