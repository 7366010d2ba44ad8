using Vexillora.Server.Testing;

namespace Vexillora.Server.Web;

/// <summary>Makes requests for files fail, for tests.</summary>
sealed class BrokenFiles
{
    readonly Dictionary<string, int> times = [];

    /// <summary>Makes the next "times" requests for the file "path" fail, such as /pictures/campaign.jpg.</summary>
    [TestOrder("file")]
    public void Break(TestOrder order) => times[order.Text("path")] = order.Number("times", otherwise: 1);

    public bool TakeFailure(string path)
    {
        if (times.GetValueOrDefault(path) <= 0) return false;
        times[path]--;
        return true;
    }
}
