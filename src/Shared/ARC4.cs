namespace Vexillora.Shared;

/// <summary>
/// RC4 cipher for one direction of a connection, without the first 768 bytes of its key stream, which are insecure. Encrypting and decrypting are the
/// same operation. Frames must be processed in the order in which they were sent.
/// </summary>
public sealed class ARC4
{
    const int Dropped = 768; // in bytes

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

    /// <summary>Encrypts or decrypts data, and returns the result.</summary>
    public byte[] Transform(ReadOnlySpan<byte> input)
    {
        var output = new byte[input.Length];
        Transform(input, output);
        return output;
    }

    /// <summary>Encrypts or decrypts data; <paramref name="output"/> may be the input itself.</summary>
    public void Transform(ReadOnlySpan<byte> input, Span<byte> output)
    {
        // Local variables make this loop twice as fast as fields.
        var (s, i, j) = (S, (byte)I, (byte)J);
        for (var n = 0; n < input.Length; n++)
        {
            i++;
            var a = s[i];
            j += a;
            var b = s[j];
            s[i] = b;
            s[j] = a;
            output[n] = (byte)(input[n] ^ s[(byte)(a + b)]);
        }
        (I, J) = (i, j);
    }
}
