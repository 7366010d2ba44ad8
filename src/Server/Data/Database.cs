using Microsoft.Data.Sqlite;

namespace Vexillora.Server.Data;

/// <summary>The one file that keeps what the server must remember. Used by one thread at a time.</summary>
sealed class Database : IDisposable
{
    private readonly SqliteConnection connection;
    private readonly Dictionary<string, SqliteCommand> prepared = [];
    private readonly List<IDocuments> tables = [];

    public Database(string file)
    {
        connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());
        connection.Open();
        if (!OperatingSystem.IsWindows()) File.SetUnixFileMode(file, UnixFileMode.UserRead | UnixFileMode.UserWrite);
        Run("PRAGMA journal_mode = WAL");
        Run("PRAGMA synchronous = NORMAL");
    }

    /// <summary>Opens a table of documents; its columns are read out of them, so that they can be searched.</summary>
    public Documents<T> Open<T>(string table, long firstId, params string[] columns) where T : Document
    {
        var documents = new Documents<T>(this, table, firstId, columns);
        tables.Add(documents);
        return documents;
    }

    /// <summary>Writes every changed document, all or none.</summary>
    public void Commit()
    {
        if (!tables.Exists(table => table.Changed)) return;
        Run("BEGIN");
        try
        {
            foreach (var table in tables) table.Write();
            Run("COMMIT");
        }
        catch
        {
            Run("ROLLBACK");
            throw;
        }
        foreach (var table in tables) table.Written();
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
