using Microsoft.Data.Sqlite;

namespace Vexillora.Server.Data;

/// <summary>The one file that keeps what the server must remember. Used by one thread at a time.</summary>
sealed class Database : IDisposable
{
    private const int DiskTrouble = 10, DiskFull = 13;

    private readonly Action<string> log;
    private readonly SqliteConnection connection;
    private readonly Dictionary<string, SqliteCommand> prepared = [];
    private readonly List<IDocuments> tables = [];
    private bool isBehind;

    public Database(string file, Action<string> log)
    {
        this.log = log;
        connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());
        try
        {
            connection.Open();
            if (!OperatingSystem.IsWindows()) File.SetUnixFileMode(file, UnixFileMode.UserRead | UnixFileMode.UserWrite);
            Run("PRAGMA journal_mode = WAL");
            Run("PRAGMA synchronous = NORMAL");
        }
        catch (SqliteException error)
        {
            throw Unusable(error);
        }
    }

    private IOException Unusable(SqliteException error)
    {
        Dispose();
        return new IOException($"The server can't use its players in {connection.DataSource}: {error.Message}", error);
    }

    /// <summary>Opens a table of documents; its columns are read out of them, so that they can be searched.</summary>
    public Documents<T> Open<T>(string table, long firstId, params string[] columns) where T : Document
    {
        try
        {
            var documents = new Documents<T>(this, table, firstId, columns);
            tables.Add(documents);
            return documents;
        }
        catch (SqliteException error)
        {
            throw Unusable(error);
        }
    }

    /// <summary>
    /// Writes every changed document, all or none. On a full disk the game goes on in memory: the documents stay marked as
    /// changed, and the next call tries again.
    /// </summary>
    public void Commit()
    {
        if (!tables.Exists(table => table.Changed)) return;
        try
        {
            Run("BEGIN");
            foreach (var table in tables) table.Write();
            Run("COMMIT");
        }
        catch (Exception error)
        {
            RollBack();
            if (error is not SqliteException { SqliteErrorCode: DiskTrouble or DiskFull }) throw;
            if (!isBehind) log($"Nothing can be stored now, the game goes on in memory: {error.Message}");
            isBehind = true;
            return;
        }
        foreach (var table in tables) table.Written();
        if (isBehind) log("Everything is stored again.");
        isBehind = false;
    }

    private void RollBack()
    {
        try
        {
            Run("ROLLBACK");
        }
        catch (SqliteException)
        {
            // After some errors it has done so by itself.
        }
    }

    public void Run(string sql, params (string Name, object? Value)[] values) => Prepare(sql, values).ExecuteNonQuery();

    public IEnumerable<(long Id, string Data)> Read(string sql, params (string Name, object? Value)[] values)
    {
        using var reader = Prepare(sql, values).ExecuteReader();
        while (reader.Read()) yield return (reader.GetInt64(0), reader.GetString(1));
    }

    public long Number(string sql, params (string Name, object? Value)[] values) =>
        Convert.ToInt64(Prepare(sql, values).ExecuteScalar() ?? 0L);

    /// <summary>Statements are constants of the code, so each is prepared once; values always travel as parameters.</summary>
    private SqliteCommand Prepare(string sql, (string Name, object? Value)[] values)
    {
        if (!prepared.TryGetValue(sql, out var command))
        {
            prepared[sql] = command = connection.CreateCommand();
            command.CommandText = sql;
        }
        command.Parameters.Clear();
        foreach (var (name, value) in values) command.Parameters.AddWithValue(name, value ?? DBNull.Value);
        return command;
    }

    public void Dispose()
    {
        foreach (var command in prepared.Values) command.Dispose();
        connection.Dispose();
    }
}
