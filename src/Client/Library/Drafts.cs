namespace Vexillora.Client.Library;

/// <summary>
/// What the player has written and not sent, by what it is about: it waits for his next visit. It stands on the disk while he
/// writes, so that neither a lost line nor the game's sudden end costs more than the last words.
/// </summary>
static class Drafts
{
    /// <summary>So often what changes is saved.</summary>
    public const double Interval = 2;

    /// <summary>The oldest ones go: their tasks have long been done by somebody else.</summary>
    const int Most = 10;

    /// <summary>Whose drafts these are, as the settings name them, and which one is in his hands.</summary>
    [Belongs(Of.Player)] static string place = "", inHand = "";

    /// <summary>
    /// What was written under that name at the last visit, if it was about the same question. From now on it is in the player's
    /// hands again.
    /// </summary>
    public static JsonValue Take(string name, string question = "")
    {
        (place, inHand) = ($"drafts_{Main.myData["userid"].Int}", "");
        var draft = All[name];
        if (!draft.Exists || draft["about"] != question) return JsonValue.Missing;
        inHand = name;
        return draft["work"];
    }

    /// <summary>Puts the present work in the place of what was kept of it before, maybe under another name.</summary>
    public static void Keep(string name, JsonValue work, string question = "")
    {
        var all = All;
        if (name != inHand)
        {
            all.Remove(inHand);
            all.Remove(name); // the newest one stands last
        }
        all[inHand = name] = new JsonValue { ["about"] = question, ["work"] = work };
        while (all.Count > Most) all.Remove(all.Members.First().Key);
        Save(all);
    }

    /// <summary>Another page opens: what was in the player's hands lies on the pile.</summary>
    public static void PutAside() => inHand = "";

    /// <summary>The present work is sent or given up.</summary>
    public static void Drop()
    {
        var all = All;
        if (all.Remove(inHand)) Save(all);
        inHand = "";
    }

    static JsonValue All => JsonValue.TryParse(Storage.Settings.Text(place), out var all) && all.Kind == JsonKind.Object ? all : new JsonValue();

    static void Save(JsonValue all)
    {
        if (place == "") return;
        if (all.Count == 0) Storage.Settings.Delete(place);
        else Storage.Settings.Set(place, all.ToString());
        Storage.Settings.Flush();
    }
}
