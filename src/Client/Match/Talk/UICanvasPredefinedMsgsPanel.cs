namespace Vexillora.Client.Match;

/// <summary>The ready-made sentences. Players choose in the chat which of them they like best and which they never want to see.</summary>
public sealed class UICanvasPredefinedMsgsPanel : Component
{
    const int Plain = 1, Starred = 2;

    public static readonly string[] default_list = Keys("default", 1, 5), lvl_list = Keys("lvl", 2, 14), dragon_list = Keys("dragon", 1, 5);

    public List<string> ready_list = [];

    /// <summary>The list is built once; what is changed in the chat counts from the next match on.</summary>
    public bool drawed;

    RowList scrollContent = null!;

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
            item.Say("Text", Lang.Get(key));
            item.GetOrAdd<Button>().OnClick(() => OnListItemClick(key));
        });
    }

    public static int Preference(string key) => Storage.Settings.Has("predefplayerpref_" + key) ? Storage.Settings.Number("predefplayerpref_" + key) : Plain;

    public void OnListItemClick(string key)
    {
        ConnectionManager.SendEmoteMsg(key);
        OnClose();
    }

    public void OnClose() => Node.SetActive(false);
}
