namespace Vexillora.Server.Data;

/// <summary>One folder belongs to one running server; two would overwrite each other's players.</summary>
sealed class FolderClaim : IDisposable
{
    private readonly FileStream claim;
    private readonly string addressFile;

    public FolderClaim(string folder)
    {
        addressFile = Path.Combine(folder, "address");
        var lockFile = Path.Combine(folder, "lock");
        try
        {
            claim = new FileStream(lockFile, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException error) when (File.Exists(lockFile)) // else the disk is full
        {
            throw new IOException($"Another game server uses the folder {folder} already. Join it, or name another folder.", error);
        }
        LastAddress = File.Exists(addressFile) && Uri.TryCreate(File.ReadAllText(addressFile), UriKind.Absolute, out var address) ? address : null;
    }

    /// <summary>Where the folder's server was reached the last time.</summary>
    public Uri? LastAddress { get; }

    /// <summary>Tells others where the server is.</summary>
    public void Publish(Uri address) => SafeFile.Write(addressFile, address.ToString());

    /// <summary>The address of the server that uses a folder now, if there is one.</summary>
    public static Uri? Find(string folder)
    {
        var file = Path.Combine(folder, "address");
        if (!File.Exists(file)) return null;
        try
        {
            new FolderClaim(folder).Dispose();
            return null;
        }
        catch (IOException)
        {
            return new Uri(File.ReadAllText(file));
        }
    }

    public void Dispose() => claim.Dispose();
}
