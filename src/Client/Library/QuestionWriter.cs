using System.Globalization;

namespace Vexillora.Client.Library;

/// <summary>A page on which a question is written: whatever changes in its fields stands in the answer at once.</summary>
public abstract class QuestionWriter : Component
{
    /// <summary>What the first answer is called: of a guess question it is the number.</summary>
    protected virtual string First => "a1";

    /// <summary>A stroke of the quill is no shorter.</summary>
    const double Stroke = .11;

    double scratched;

    public void NewQuestionChanged(TextField field) => Take("question", field);
    public void NewA1Changed(TextField field) => Take(First, field);
    public void NewA2Changed(TextField field) => Take("a2", field);
    public void NewA3Changed(TextField field) => Take("a3", field);
    public void NewA4Changed(TextField field) => Take("a4", field);
    public void NewGoodChanged(TextField field) => Take("good", field);
    public void CommentChanged(TextField field) => Take("comment", field);

    /// <summary>The player writes; the quill can be heard.</summary>
    void Take(string member, TextField field)
    {
        Write(member, field.Value);
        if (World.Time < scratched + Stroke) return;
        scratched = World.Time;
        SoundManager.Play(SoundManager.instance.quillSounds);
    }

    /// <summary>A number that can't be read leaves the last good one.</summary>
    protected static void Write(string member, string text)
    {
        var answer = Library_helper.qSendData;
        if (!answer.Exists) return;
        if (member != "good" || text == "") answer[member] = text;
        else if (int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number)) answer[member] = number;
    }

    /// <summary>The topic button of a sheet was pressed.</summary>
    public void OnErrorThemeClick(Button pressed) => Library_helper.instance?.OnErrorThemeClick(pressed.Node as Element);
}
