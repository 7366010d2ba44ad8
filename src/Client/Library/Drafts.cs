namespace Vexillora.Client.Library;

/// <summary>
/// Stores texts that the player has written in the question library but not sent, so that he can continue at his next visit. They are saved
/// while he writes, because the game or the connection may end at any time.
/// </summary>
static class Drafts
{
    /// <summary>Seconds between two saves.</summary>
    public const double Interval = 2;

    /// <summary>Maximum number of drafts. The oldest are deleted first, because other players have probably done their tasks by then.</summary>
    const int MaxDrafts = 10;

    /// <summary>Key of the setting that contains the player's drafts, and name of the draft that he is working on.</summary>
    [ResetOn(ResetEvent.PlayerChange)] static string settingName = "", currentDraft = "";

    /// <summary>Returns the draft of that name and continues with it, if it belongs to the given question. Otherwise returns a missing value.</summary>
    public static JsonValue Resume(string name, string question = "")
    {
        (settingName, currentDraft) = ($"drafts_{Main.myData["userid"].Int}", "");
        var draft = All[name];
        if (!draft.Exists || draft["about"] != question) return JsonValue.Missing;
        currentDraft = name;
        return draft["work"];
    }

    /// <summary>Saves the player's current work under a name. If it had another name before, the old draft is removed.</summary>
    public static void Save(string name, JsonValue work, string question = "")
    {
        var all = All;
        if (name != currentDraft)
        {
            all.Remove(currentDraft);
            all.Remove(name); // the newest one stands last
        }
        all[currentDraft = name] = new JsonValue { ["about"] = question, ["work"] = work };
        while (all.Count > MaxDrafts) all.Remove(all.Members.First().Key);
        Write(all);
    }

    /// <summary>Ends the work on the current draft, but keeps it for later.</summary>
    public static void Close() => currentDraft = "";

    /// <summary>Deletes the current draft, because its text was sent or discarded.</summary>
    public static void Delete()
    {
        var all = All;
        if (all.Remove(currentDraft)) Write(all);
        currentDraft = "";
    }

    static JsonValue All => JsonValue.TryParse(Storage.Settings.Text(settingName), out var all) && all.Kind == JsonKind.Object ? all : new JsonValue();

    static void Write(JsonValue all)
    {
        if (settingName == "") return;
        if (all.Count == 0) Storage.Settings.Delete(settingName);
        else Storage.Settings.Set(settingName, all.ToString());
        Storage.Settings.Flush();
    }
}
