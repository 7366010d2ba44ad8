using System.Buffers.Binary;

namespace Vexillora.Server.Data;

/// <summary>
/// Number of the last transaction, which is stored in the database's header. It tells which of two databases is newer, and whether a write-ahead log
/// (WAL) belongs to a database.
/// </summary>
static class TransactionNumber
{
    // Offsets and lengths in SQLite's file formats. A WAL consists of a header and frames, each with one page of the database.
    const int WriteVersionOffset = 18, UserVersionOffset = 60, ApplicationIdOffset = 68, HeaderLength = 100;
    const int WalPageSizeOffset = 8, WalSaltOffset = 16, WalHeaderLength = 32, FrameSaltOffset = 8, FrameHeaderLength = 24, SaltLength = 8;

    /// <summary>Value of the header's byte at <see cref="WriteVersionOffset"/> if the database has no write-ahead log (WAL).</summary>
    const int RollbackJournal = 1;

    static readonly DateTime FirstDay = new(2020, 1, 1);

    /// <summary>Number of random bits in a transaction's number. They are its lowest bits.</summary>
    const int RandomBits = 16;

    /// <summary>
    /// Creates a transaction's number from the date and random bits. If the computer's clock was set back, the date comes from the previous
    /// transaction.
    /// </summary>
    public static int Next(int previous, DateTime now)
    {
        var day = Math.Clamp((int)(now - FirstDay).TotalDays, DayOf(previous), short.MaxValue);
        return int.MinValue | (day << RandomBits) | Random.Shared.Next(1 << RandomBits);
    }

    /// <summary>
    /// Whether a transaction was committed on a later day than another one. Transactions of older versions of the game count as the earliest.
    /// </summary>
    public static bool IsFromLaterDay(int number, int other) => DayOf(number) > DayOf(other);

    /// <summary>
    /// Returns the day of the transaction with this number, counted from the beginning of 2020; 0 for transactions of older versions of the game.
    /// </summary>
    static int DayOf(int number) => number < 0 ? (number >> RandomBits) & short.MaxValue : 0;

    /// <summary>Returns the SQL statements that store the current transaction's number, and the previous transaction's.</summary>
    public static string SqlToStore(int number, int previous) => $"PRAGMA application_id = {previous}; PRAGMA user_version = {number};";

    /// <summary>
    /// Reads the last transaction's number from a database file, ignoring its WAL. Returns 0 if there is none, as in databases from older versions of
    /// the game, or if the file can't be read.
    /// </summary>
    public static int Read(string database)
    {
        try
        {
            using var file = Open(database);
            var header = new byte[HeaderLength];
            return RandomAccess.Read(file, header, 0) == HeaderLength ? Number(header, UserVersionOffset) : 0;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return 0;
        }
    }

    /// <summary>
    /// Whether a write-ahead log (WAL) belongs to a database file, which SQLite itself doesn't check. Compares the numbers of the transactions in
    /// both files.
    /// </summary>
    public static bool DoesWalBelongTo(string database, string wal)
    {
        using var file = Open(database);
        using var log = Open(wal);
        byte[] header = new byte[HeaderLength], walHeader = new byte[WalHeaderLength], frame = new byte[FrameHeaderLength + HeaderLength];
        if (RandomAccess.Read(file, header, 0) < HeaderLength || RandomAccess.Read(log, walHeader, 0) < WalHeaderLength) return true; // SQLite ignores such a WAL
        if (!header.AsSpan().StartsWith("SQLite format 3"u8)) return true; // the WAL may contain what is damaged in the file
        if (header[WriteVersionOffset] == RollbackJournal) return false;

        var (last, beforeLast, hasNumbers) = (Number(header, UserVersionOffset), Number(header, ApplicationIdOffset), false);
        var frameLength = FrameHeaderLength + (long)(uint)Number(walHeader, WalPageSizeOffset);
        for (long offset = WalHeaderLength; RandomAccess.Read(log, frame, offset) == frame.Length; offset += frameLength)
        {
            // Frames with another salt are left over from before the WAL was last restarted.
            if (!frame.AsSpan(FrameSaltOffset, SaltLength).SequenceEqual(walHeader.AsSpan(WalSaltOffset, SaltLength))) break;
            if (Number(frame, 0) != 1) continue; // only the first page contains the database's header
            var (number, previous) = (Number(frame, FrameHeaderLength + UserVersionOffset), Number(frame, FrameHeaderLength + ApplicationIdOffset));
            // The WAL must contain the database's last transaction, or begin with the next one.
            if ((number == last && previous == beforeLast) || (previous == last && !hasNumbers)) return true;
            hasNumbers = true;
        }
        return !hasNumbers; // without transaction numbers to compare, the WAL is assumed to belong to the database
    }

    static Microsoft.Win32.SafeHandles.SafeFileHandle Open(string file) => File.OpenHandle(file, share: FileShare.ReadWrite | FileShare.Delete);

    static int Number(byte[] bytes, int offset) => BinaryPrimitives.ReadInt32BigEndian(bytes.AsSpan(offset));
}
