namespace Vexillora.Client.Modes;

/// <summary>Explains the four kinds of matches, and starts practice matches.</summary>
public sealed class StartSelectSceneGM_Help : Component
{
    /// <summary>Kind of practice match that the player can start from each tab. The keys are the tabs' names.</summary>
    static readonly Dictionary<string, Main.GAMETYPES> matches = new()
    {
        ["SHORT"] = Main.GAMETYPES.COMP_SHORT_PRACTICE,
        ["LONG"] = Main.GAMETYPES.COMP_LONG_PRACTICE,
        ["COOP"] = Main.GAMETYPES.COOP_PRACTICE,
        ["DUEL"] = Main.GAMETYPES.DUEL_PRACTICE,
    };

    Text footerText = null!;

    /// <summary>Name of the open tab, such as "SHORT".</summary>
    public string act = "";

    protected override void Created() => SwitchOn("SHORT");

    /// <summary>Selects the kind of match, such as "SHORT", for the footer and for the button that starts a practice match.</summary>
    void SwitchOn(string id)
    {
        act = id;
        footerText.SetKey($"GM_Help_{id.ToLowerInvariant()}_footer");
    }

    void OnTab(Toggle tab)
    {
        if (tab.IsOn) SwitchOn(((Element)tab.Node).Argument);
    }

    void OnClick(string id)
    {
        if (id == "CLOSE") Node.SetActive(false);
        else WebAddress.Open(Lang.Get($"GM_Help_{act.ToLowerInvariant()}_footer_url"));
    }

    void OnStartGameClick()
    {
        if (!OwnTournament.CheckBlocksMatches()) StartSelectGameScene.StartPractice(matches[act]);
    }
}
