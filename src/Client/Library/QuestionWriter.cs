using System.Globalization;

namespace Vexillora.Client.Library;

/// <summary>
/// Base class of pages on which the player writes a question. Every change is stored immediately in Library_helper.qSendData, which is sent to the
/// server later.
/// </summary>
public abstract class QuestionWriter : Component
{
    /// <summary>Name of the field that stores the first answer: "a1", or "good" if the answer is a number.</summary>
    protected virtual string FirstAnswerField => "a1";

    /// <summary>Minimum time between two writing sounds, in seconds.</summary>
    const double SoundInterval = .11;

    double lastSoundTime;

    public void NewQuestionChanged(TextField field) => StoreText("question", field);
    /// <summary>Stores the first answer, which is the right one.</summary>
    public void NewA1Changed(TextField field) => StoreText(FirstAnswerField, field);
    /// <summary>Stores the second answer, which is wrong, like the third and the fourth.</summary>
    public void NewA2Changed(TextField field) => StoreText("a2", field);
    public void NewA3Changed(TextField field) => StoreText("a3", field);
    public void NewA4Changed(TextField field) => StoreText("a4", field);
    /// <summary>Stores the right answer of a question whose answer is a number.</summary>
    public void NewGoodChanged(TextField field) => StoreText("good", field);
    public void CommentChanged(TextField field) => StoreText("comment", field);

    /// <summary>
    /// Stores a text of the question that the player has changed, and plays a writing sound. "member" is the text's JSON name, such as "question" or
    /// "a1".
    /// </summary>
    void StoreText(string member, TextField field)
    {
        Write(member, field.Value);
        if (World.Time < lastSoundTime + SoundInterval) return;
        lastSoundTime = World.Time;
        SoundManager.Play(SoundManager.instance.quillSounds);
    }

    /// <summary>
    /// Stores a field of the question that the player writes, such as "a1" (the first answer). For "good" (the number to guess), text that isn't a
    /// number is ignored.
    /// </summary>
    protected static void Write(string member, string text)
    {
        var answer = Library_helper.qSendData;
        if (!answer.Exists) return;
        if (member != "good" || text == "") answer[member] = text;
        else if (int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number)) answer[member] = number;
    }

    /// <summary>Opens the window for choosing the topic of the question.</summary>
    public void OnErrorThemeClick(Button pressed) => Library_helper.instance?.OnErrorThemeClick(pressed.Node as Element);
}
