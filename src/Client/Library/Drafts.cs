namespace Vexillora.Client.Library;

/// <summary>Saves texts that the player has written in the question library but not sent yet, so that he can continue later.</summary>
static class Drafts
{
    /// <summary>Seconds between two automatic saves.</summary>
    public const double Interval = 2;

    /// <summary>Maximum number of saved drafts. The oldest ones are deleted first.</summary>
    const int MaxDrafts = 10;

    /// <summary>Key of the setting in which the player's drafts are stored, and name of the draft that he is working on.</summary>
    [ResetOn(ResetEvent.PlayerChange)] static string settingName = "", currentDraft = "";

    /// <summary>
    /// Opens a saved draft and returns its content. Returns <see cref="JsonValue.Missing"/> if there is none, or if it was written for
    /// another question.
    /// </summary>
    public static JsonValue Resume(string name, string question = "")
    {
        (settingName, currentDraft) = ($"drafts_{Main.myData["userid"].Int}", "");
        var draft = All[name];
        if (!draft.Exists || draft["about"] != question) return JsonValue.Missing;
        currentDraft = name;
        return draft["work"];
    }

    /// <summary>Saves the player's text as a draft with the given name. If the current draft had another name, that one is deleted.</summary>
    public static void Save(string name, JsonValue work, string question = "")
    {
        var all = All;
        if (name != currentDraft)
        {
            all.Remove(currentDraft);
            all.Remove(name); // the newest one stands last
        }
        currentDraft = name;
        all[name] = new JsonValue { ["about"] = question, ["work"] = work };
        while (all.Count > MaxDrafts) all.Remove(all.Members.First().Key);
        Write(all);
    }

    /// <summary>Closes the current draft without deleting it.</summary>
    public static void Close() => currentDraft = "";

    /// <summary>Deletes the current draft, after its text was sent or discarded.</summary>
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
