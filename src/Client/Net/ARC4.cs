namespace Vexillora.Client.Net;

/// <summary>RC4 cipher for one direction of the connection. Frames must be processed in the order in which they were sent.</summary>
public sealed class ARC4
{
    const int Dropped = 768; // the first bytes of the key stream are weak, so they aren't used

    /// <summary>Permutation of all bytes. Together with the indices I and J it is the state of the cipher.</summary>
    readonly byte[] S = new byte[256];
    int I, J;

    public ARC4(ReadOnlySpan<byte> key)
    {
        for (var i = 0; i < 256; i++) S[i] = (byte)i;
        for (int i = 0, j = 0; i < 256; i++)
        {
            j = (j + S[i] + key[i % key.Length]) & 255;
            (S[i], S[j]) = (S[j], S[i]);
        }
        Transform(new byte[Dropped]);
    }

    /// <summary>Encrypts or decrypts data; both are the same operation.</summary>
    public byte[] Transform(ReadOnlySpan<byte> input)
    {
        var output = new byte[input.Length];
        var s = S;
        int i = I, j = J;
        for (var n = 0; n < input.Length; n++)
        {
            i = (i + 1) & 255;
            var a = s[i];
            j = (j + a) & 255;
            var b = s[j];
            s[i] = b;
            s[j] = a;
            output[n] = (byte)(input[n] ^ s[(a + b) & 255]);
        }
        I = i;
        J = j;
        return output;
    }
}
