namespace Vexillora.Client.Modes;

/// <summary>Explains the six boosters: four help with questions, two on the map.</summary>
public sealed class StarSelectSceneBoosters_help : Component
{
    /// <summary>Ids of the two boosters that are used on the map instead of with a question.</summary>
    static readonly string[] onTheMap = ["MAGIC", "FORTRESS"];

    Text footerText = null!;
    /// <summary>Use of the selected booster: "question" or "tactical" (on the map).</summary>
    string kind = "";

    protected override void Created() => SwitchOn("HALF");

    /// <summary>
    /// Shows the footer that fits the booster "id", such as "HALF": one for boosters that help with questions, another for those on the map.
    /// </summary>
    void SwitchOn(string id)
    {
        kind = onTheMap.Contains(id) ? "tactical" : "question";
        footerText.SetKey($"GM_help_booster_{kind}_footer");
    }

    void OnTab(Toggle tab)
    {
        if (tab.IsOn) SwitchOn(((Element)tab.Node).Argument);
    }

    void OnClick() => WebAddress.Open(Lang.Get($"GM_help_booster_{kind}_url"));
    void Close() => Node.SetActive(false);
}
