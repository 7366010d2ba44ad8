using System.Text.Json.Nodes;
using Vexillora.Server.Net;

namespace Vexillora.Server.Library;

/// <summary>Questions that players keep for their own rooms. Nobody can write any yet, and rooms must be told so before they open.</summary>
static class PrivateQuestions
{
    private static readonly Message None = new(new JsonObject { ["type"] = "qpriv_count", ["active_mcq"] = 0, ["active_gq"] = 0 });
    private static readonly Message NoLists = new(new JsonObject { ["type"] = "qlists", ["list"] = new JsonArray() });

    [Command("qpriv_count")]
    public static string Count(Call call)
    {
        call.List(call.Player, None);
        return "";
    }

    [Command("qlists")]
    public static string Lists(Call call)
    {
        call.List(call.Player, NoLists);
        return "";
    }
}
