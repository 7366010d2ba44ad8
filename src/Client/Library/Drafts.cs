namespace Vexillora.Client.Library;

/// <summary>Saves questions and reviews that the player has begun to write, so that he can continue later.</summary>
static class Drafts
{
    /// <summary>Seconds between two automatic saves.</summary>
    public const double SaveInterval = 2;

    /// <summary>Maximum number of saved drafts. The oldest ones are deleted first.</summary>
    const int MaxDrafts = 10;

    /// <summary>Name of the setting with the player's drafts, and name of the draft that he is working on.</summary>
    [ResetOn(ResetEvent.PlayerChange)] static string settingName = "", currentDraft = "";

    /// <summary>Name of the draft that was sent to the server, until the server has replied; empty if there is none.</summary>
    [ResetOn(ResetEvent.Login)] static string sentDraft = "";

    /// <summary>Whether the player has the draft on his screen that was sent to the server.</summary>
    public static bool IsSentOpen => sentDraft != "" && sentDraft == currentDraft;

    /// <summary>Opens a saved draft and returns its content. Returns <see cref="JsonValue.Missing"/> if there is no such draft.</summary>
    /// <param name="name">Name under which the draft was saved.</param>
    /// <param name="question">Text of the question that the draft changes; empty if the draft is a new question.</param>
    public static JsonValue Resume(string name, string question = "")
    {
        settingName = $"drafts_{Main.myData["userid"].Int}";
        currentDraft = "";
        var draft = All[name];
        if (!draft.Exists || draft["about"] != question) return JsonValue.Missing;
        currentDraft = name;
        return draft["work"];
    }

    /// <summary>Saves the unfinished question or review that the player is writing. It replaces the version that was saved before.</summary>
    /// <param name="name">Name of the draft, different for each question and review, such as "marking5" for review 5.</param>
    /// <param name="content">What the player has written.</param>
    /// <param name="question">Text of the question that the draft changes; empty if the draft is a new question.</param>
    public static void Save(string name, JsonValue content, string question = "")
    {
        var all = All;
        if (name != currentDraft)
        {
            all.Remove(currentDraft); // the same draft under its previous name, which can change with the question's type
            all.Remove(name); // so that it is added again at the end, as the newest draft
        }
        currentDraft = name;
        all[name] = new JsonValue { ["about"] = question, ["work"] = content };
        while (all.Count > MaxDrafts) all.Remove(all.Members.First().Key);
        Write(all);
    }

    /// <summary>Forgets which draft the player was working on. The draft stays saved.</summary>
    public static void Close() => currentDraft = "";

    /// <summary>Remembers that the current draft was sent to the server.</summary>
    public static void MarkAsSent() => sentDraft = currentDraft;

    /// <summary>Keeps the draft that was sent to the server, because the server has refused it.</summary>
    public static void KeepSent() => sentDraft = "";

    /// <summary>Deletes the draft that was sent to the server, because the server has accepted it.</summary>
    public static void DeleteSent()
    {
        Delete(sentDraft);
        sentDraft = "";
    }

    /// <summary>Deletes the saved draft of the question or review that the player has just sent or discarded.</summary>
    public static void Delete()
    {
        if (IsSentOpen) sentDraft = "";
        Delete(currentDraft);
        currentDraft = "";
    }

    static void Delete(string name)
    {
        var all = All;
        if (all.Remove(name)) Write(all);
    }

    /// <summary>The player's saved drafts of questions and reviews, by name.</summary>
    static JsonValue All => JsonValue.TryParse(Storage.Settings.Text(settingName), out var all) && all.Kind == JsonKind.Object ? all : new JsonValue();

    static void Write(JsonValue all)
    {
        if (settingName == "") return;
        if (all.Count == 0) Storage.Settings.Delete(settingName);
        else Storage.Settings.Set(settingName, all.ToString());
        Storage.Settings.Flush();
    }
}
