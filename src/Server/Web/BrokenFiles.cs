using Vexillora.Server.Direction;

namespace Vexillora.Server.Web;

/// <summary>Files that can't be had for a while, for those who want to see what happens then.</summary>
sealed class BrokenFiles
{
    readonly Dictionary<string, int> times = [];

    /// <summary>The file at "path", such as /pictures/campaign.jpg, fails the next "times" times.</summary>
    [Order("file")]
    public void Break(Order order) => times[order.Text("path")] = order.Number("times", otherwise: 1);

    public bool Fails(string path)
    {
        if (times.GetValueOrDefault(path) <= 0) return false;
        times[path]--;
        return true;
    }
}
