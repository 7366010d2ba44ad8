namespace Vexillora.Client.Library;

/// <summary>
/// Shows a question for reading or editing. In the layout, the attribute "arg" of an element names the part that it shows, such as "a1" for the
/// first answer.
/// </summary>
public sealed class QuestionSheet : Component
{
    /// <summary>Names of the parts of a question: topic, text, and either four answers or (in "good") a number as the only answer.</summary>
    static readonly string[] members = ["theme", "question", "a1", "a2", "a3", "a4", "good"];

    /// <summary>Elements of the layout that show a part of the question, each with the part's name.</summary>
    (string Member, Element Part)[] Parts => field ??=
    [
        .. Node.GetAll<Element>().Where(part => members.Contains(part.Argument)).Select(part => (part.Argument, part)),
    ];

    /// <summary>Special characters that are allowed in questions.</summary>
    const string SpecialCharacters = "\"“”„‘’‚«»–…°²³¿¡";

    /// <summary>Restricts the text fields to the characters that are allowed in questions.</summary>
    protected override void Created()
    {
        foreach (var field in TextFields)
            field.Add<InputFieldRestriction>(rule =>
            {
                rule.restrictAlphabet = true;
                rule.restrictNumbers = true;
                rule.restrictPunctuation = true;
                rule.restrictSpecial = true;
                rule.special = SpecialCharacters;
            });
    }

    /// <summary>All text fields except the one for an answer that is a number.</summary>
    public IEnumerable<TextField> TextFields => Parts.Where(entry => entry.Member != "good").Select(entry => entry.Part.Find("Text")).OfType<TextField>();

    /// <summary>Returns the text field for a part of the question. "member" is the part's name, such as "a1" for the first answer.</summary>
    public TextField FindField(string member) => Parts.First(entry => entry.Member == member).Part.Need<TextField>("Text");

    /// <summary>
    /// Shows a question. "version" contains its texts, "langId" is the language of the topic's name (empty for the player's language), and
    /// "describes" adds a description of the topic.
    /// </summary>
    public void Draw(JsonValue version, string langId = "", bool describes = true)
    {
        foreach (var (member, part) in Parts)
        {
            if (member == "theme") ThemeButton.Draw(part, version[member], langId, describes);
            else if (part.Find("Text") is TextField field) field.Value = version[member].Text;
            else part.SetText("Text", version[member].Text);
        }
    }

    /// <summary>Highlights the parts of a question that are different in its older version.</summary>
    public void Compare(JsonValue version, JsonValue old)
    {
        foreach (var (member, part) in Parts)
        {
            var color = version[member] == old[member] ? Library_helper.defaultColor : Library_helper.fixedColor;
            if (part.Find("bg") is Element background) background.Tint = color;
            else part.Tint = color;
        }
    }
}

/// <summary>Shows the topic of a question, with its name, description and icon.</summary>
public static class ThemeButton
{
    /// <summary>Shows the topic of a question on a button, with a description of the topic if "describes" is true.</summary>
    public static void Draw(Element button, JsonValue theme, string langId = "", bool describes = true)
    {
        button.SetText("Text", $"{GetText("topic")}:\n{GetText("vepscene_topic_" + theme.Text)}");
        button.SetText("DESC", describes ? GetText($"theme_{theme.Text}_desc") : "");
        DrawStats(button.Need<Element>("STATS"), theme);

        string GetText(string key) => langId == "" ? Lang.Get(key) : Lang.Get(key, langId) ?? "";
    }

    /// <summary>Shows the icon of a question's topic (1 to 10) in the element "STATS". Other topics have no icon.</summary>
    public static void DrawStats(Element stats, JsonValue theme)
    {
        stats.SetActive(theme.Int is >= 1 and <= 10);
        foreach (var sign in stats.Children) sign.SetActive(sign.Name == $"STAT{theme.Int}");
    }
}
