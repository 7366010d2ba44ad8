using System.Globalization;

namespace Vexillora.Client.Library;

/// <summary>A page on which a question is written: whatever changes in its fields stands in the answer at once.</summary>
public abstract class QuestionWriter : Component
{
    /// <summary>What the first answer is called: of a guess question it is the number.</summary>
    protected virtual string First => "a1";

    public void NewQuestionChanged(TextField field) => Write("question", field.Value);
    public void NewA1Changed(TextField field) => Write(First, field.Value);
    public void NewA2Changed(TextField field) => Write("a2", field.Value);
    public void NewA3Changed(TextField field) => Write("a3", field.Value);
    public void NewA4Changed(TextField field) => Write("a4", field.Value);
    public void NewGoodChanged(TextField field) => Write("good", field.Value);
    public void CommentChanged(TextField field) => Write("comment", field.Value);

    /// <summary>A number that can't be read leaves the last good one.</summary>
    protected static void Write(string member, string text)
    {
        var answer = Library_helper.qSendData;
        if (!answer.Exists) return;
        if (member != "good" || text == "") answer[member] = text;
        else if (int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number)) answer[member] = number;
    }

    /// <summary>The topic button of a sheet was pressed.</summary>
    public void OnErrorThemeClick(Button pressed) => Library_helper.instance?.OnErrorThemeClick(pressed.Node as Element);
}
