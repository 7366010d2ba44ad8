namespace Vexillora.Client.Library;

/// <summary>A question on its sheet, to read or to write. Every part of it names the member that it shows by its argument.</summary>
public sealed class QuestionSheet : Component
{
    static readonly string[] members = ["theme", "question", "a1", "a2", "a3", "a4", "good"];

    (string Member, Element Part)[] Parts => field ??= [.. Node.GetAll<Element>().Where(part => members.Contains(part.Argument)).Select(part => (part.Argument, part))];

    /// <summary>Quotation marks and the like, which many questions need.</summary>
    const string Signs = "\"“”„‘’‚«»–…°²³";

    /// <summary>Only what belongs into a question can be written.</summary>
    protected override void Created()
    {
        foreach (var field in Texts)
            field.Add<InputFieldRestriction>(rule =>
            {
                rule.restrictAlphabet = rule.restrictNumbers = rule.restrictPunctuation = rule.restrictSpecial = true;
                rule.special = Signs;
            });
    }

    /// <summary>All fields for words; the one for a number takes digits only.</summary>
    public IEnumerable<TextField> Texts => Parts.Where(one => one.Member != "good").Select(one => one.Part.Find("Text")).OfType<TextField>();

    public TextField Field(string member) => Parts.First(one => one.Member == member).Part.Need<TextField>("Text");

    /// <summary>Puts a version on the sheet, whole, whatever its author may have used. Topics are named in the player's language unless another one is given.</summary>
    public void Draw(JsonValue version, string langId = "", bool describes = true)
    {
        foreach (var (member, part) in Parts)
        {
            if (member == "theme") ThemeButton.Draw(part, version[member], langId, describes);
            else if (part.Find("Text") is TextField written) written.Value = version[member].Text;
            else part.Say("Text", version[member].Text);
        }
    }

    /// <summary>What differs from the old version looks like wet ink.</summary>
    public void Compare(JsonValue version, JsonValue old)
    {
        foreach (var (member, part) in Parts)
        {
            var color = version[member] == old[member] ? Library_helper.defaultColor : Library_helper.fixedColor;
            if (part.Find("bg") is Element ground) ground.Tint = color;
            else part.Tint = color;
        }
    }
}

/// <summary>The topic of a question: its name, what belongs to it, and its sign.</summary>
public static class ThemeButton
{
    public static void Draw(Element button, JsonValue theme, string langId = "", bool describes = true)
    {
        button.Say("Text", $"{Word("topic")}:\n{Word("vepscene_topic_" + theme.Text)}");
        button.Say("DESC", describes ? Word($"theme_{theme.Text}_desc") : "");
        DrawStats(button.Need<Element>("STATS"), theme);

        string Word(string key) => langId == "" ? Lang.Get(key) : Lang.Get(key, langId) ?? "";
    }

    /// <summary>A topic outside 1 to 10 has no sign.</summary>
    public static void DrawStats(Element stats, JsonValue theme)
    {
        stats.SetActive(theme.Int is >= 1 and <= 10);
        foreach (var sign in stats.Children) sign.SetActive(sign.Name == $"STAT{theme.Int}");
    }
}
