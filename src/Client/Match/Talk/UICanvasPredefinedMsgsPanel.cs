namespace Vexillora.Client.Match;

/// <summary>
/// Panel with predefined sentences that the player can send during a match. In the chat window, he can mark sentences as favourites, which come first
/// here, or hide them.
/// </summary>
public sealed class UICanvasPredefinedMsgsPanel : Component
{
    /// <summary>Values of the player's setting for a predefined chat sentence: normal, and favourite.</summary>
    const int Plain = 1, Starred = 2;

    /// <summary>
    /// Text keys of the sentences: polite ones, jokes and taunts, and some only for members of the Dragon Order (paying players). In spite of its
    /// name, "lvl_list" is for players of all levels.
    /// </summary>
    public static readonly string[] default_list = Keys("default", 1, 5), lvl_list = Keys("lvl", 2, 14), dragon_list = Keys("dragon", 1, 5);

    /// <summary>Text keys of the sentences that the player can send, favourites first.</summary>
    public List<string> ready_list = [];

    /// <summary>Whether the list of predefined sentences has been filled, which happens only once per match.</summary>
    public bool drawed;

    VirtualList scrollContent = null!;

    static string[] Keys(string kind, int first, int last) => [.. Enumerable.Range(first, last - first + 1).Select(number => $"predef_msg_{kind}{number}")];

    public void Draw()
    {
        if (drawed) return;
        drawed = true;
        var isVip = AccountManagement_helper.GetMyAccountRank() == "dragon";
        var liked = new[] { default_list, lvl_list, isVip ? dragon_list : [] }.SelectMany(list => list).ToLookup(Preference);
        ready_list = [.. liked[Starred], .. liked[Plain]];
        scrollContent.Fill("sentence", ready_list, (item, key) =>
        {
            item.SetText("Text", Lang.Get(key));
            item.GetOrAdd<Button>().OnClick(() => OnListItemClick(key));
        });
    }

    /// <summary>
    /// Returns the player's setting for a predefined sentence: 0 if he has hidden it, 1 if it is normal, 2 if it is a favourite. "key" is the
    /// sentence's text key.
    /// </summary>
    public static int Preference(string key) => Storage.Settings.Has("predefplayerpref_" + key) ? Storage.Settings.Number("predefplayerpref_" + key) : Plain;

    public void OnListItemClick(string key)
    {
        ConnectionManager.SendEmoteMsg(key);
        OnClose();
    }

    public void OnClose() => Node.SetActive(false);
}
