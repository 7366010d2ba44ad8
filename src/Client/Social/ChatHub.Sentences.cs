namespace Vexillora.Client.Social;

/// <summary>
/// Part of the chat: the list of predefined sentences for chatting during a match. The player marks his favourites here, and those that he doesn't
/// want.
/// </summary>
public sealed partial class ChatHub
{
    /// <summary>
    /// How much the player likes a predefined chat sentence. During a match, starred sentences are offered first, and unwanted ones not at all.
    /// </summary>
    const int Unwanted = 0, Normal = 1, Starred = 2;

    Element predefItems = null!;

    /// <summary>Fills the list with all predefined sentences that the player can use, his favourites first.</summary>
    void DrawPredefs()
    {
        var isVip = CoopUtil.GetTimeDiff(Main.myData["vip_expire"].Long) > 0;
        string[] all =
        [
            .. UICanvasPredefinedMsgsPanel.default_list,
            .. UICanvasPredefinedMsgsPanel.lvl_list,
            .. isVip ? UICanvasPredefinedMsgsPanel.dragon_list : [],
        ];
        var keys = all.ToLookup(UICanvasPredefinedMsgsPanel.Preference);
        predefItems.Fill("predef", [.. keys[Starred], .. keys[Normal], .. keys[Unwanted]],
            (item, key) => UpdatePredefItem(item, key, UICanvasPredefinedMsgsPanel.Preference(key)));
    }

    /// <summary>Updates the row of a predefined chat sentence.</summary>
    /// <param name="key">Text key of the sentence.</param>
    /// <param name="value">The player's setting for the sentence: 0 (unwanted), 1 (normal) or 2 (favourite).</param>
    public void UpdatePredefItem(Element item, string key, int value)
    {
        item.SetText("TXT", Lang.Get(key));
        item.Need<Element>("Item").Opacity = value <= 0 ? .5f : 1;
        item.Show("STAR", value > Normal);
        item.Show("HIDE", value > Unwanted);
        item.Show("UNHIDE", value == Unwanted);
        OnPress(item, "HIDE", () => OnPredefHideClick(item, key, value));
        OnPress(item, "UNHIDE", () => OnPredefHideClick(item, key, value));
        OnPress(item, "NOSTAR", () => OnPredefStarClick(item, key, value));
    }

    static void OnPress(Node row, string name, Action action) => row.Need<Element>(name).GetOrAdd<Button>().OnClick(action);

    /// <summary>Marks a predefined chat sentence as a favourite, or removes the mark.</summary>
    /// <param name="key">Text key of the sentence.</param>
    /// <param name="value">The player's current setting for the sentence: 0 (unwanted), 1 (normal) or 2 (favourite).</param>
    public void OnPredefStarClick(Element item, string key, int value) => SetPreference(item, key, value < Starred ? Starred : Normal);

    /// <summary>Stops offering a predefined chat sentence to the player in matches, or offers it again.</summary>
    /// <param name="key">Text key of the sentence.</param>
    /// <param name="value">The player's current setting for the sentence: 0 (unwanted), 1 (normal) or 2 (favourite).</param>
    public void OnPredefHideClick(Element item, string key, int value) => SetPreference(item, key, value <= Unwanted ? Normal : Unwanted);

    void SetPreference(Element item, string key, int value)
    {
        Storage.Settings.Set("predefplayerpref_" + key, value);
        UpdatePredefItem(item, key, value);
    }
}
