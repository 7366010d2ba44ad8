using Vexillora.Server.Testing;

namespace Vexillora.Server.Web;

/// <summary>Makes requests for files fail, for tests.</summary>
sealed class BrokenFiles
{
    /// <summary>By path: how many of the next requests for the file must fail.</summary>
    readonly Dictionary<string, int> times = [];

    /// <summary>
    /// Makes the next requests for a file fail. The test passes the file's path as "path", such as "/pictures/campaign.jpg", and the number of
    /// requests as "times" (default 1).
    /// </summary>
    [TestOrder("file")]
    public void Break(TestOrder order) => times[order.Text("path")] = order.Number("times", otherwise: 1);

    /// <summary>Whether a request for this file must fail, because a test wants it. Each call reduces the number of remaining failures.</summary>
    public bool TakeFailure(string path)
    {
        if (times.GetValueOrDefault(path) <= 0) return false;
        times[path]--;
        return true;
    }
}
