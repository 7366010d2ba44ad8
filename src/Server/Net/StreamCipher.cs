namespace Vexillora.Server.Net;

/// <summary>
/// RC4 cipher for one direction of a connection, without the first 768 bytes of its key stream, which are insecure. Encrypting and
/// decrypting are the same operation.
/// </summary>
public sealed class StreamCipher
{
    const int Discarded = 768; // in bytes

    // The cipher's state: a permutation of all bytes, and two indices into it.
    readonly byte[] box = new byte[256];
    /// <summary>The two indices of the RC4 algorithm, usually called i and j.</summary>
    byte first, second;

    public StreamCipher(ReadOnlySpan<byte> key)
    {
        for (var n = 0; n < box.Length; n++) box[n] = (byte)n;
        byte k = 0;
        for (var n = 0; n < box.Length; n++)
        {
            k += (byte)(box[n] + key[n % key.Length]);
            (box[n], box[k]) = (box[k], box[n]);
        }
        Span<byte> discarded = stackalloc byte[Discarded];
        Transform(discarded, discarded);
    }

    /// <summary>Encrypts or decrypts the next bytes of the stream; <paramref name="output"/> may be the input itself.</summary>
    public void Transform(ReadOnlySpan<byte> input, Span<byte> output)
    {
        // Local variables make this loop twice as fast as fields.
        var (box, i, j) = (this.box, first, second);
        for (var n = 0; n < input.Length; n++)
        {
            i++;
            var a = box[i];
            j += a;
            var b = box[j];
            box[i] = b;
            box[j] = a;
            output[n] = (byte)(input[n] ^ box[(byte)(a + b)]);
        }
        (first, second) = (i, j);
    }
}
