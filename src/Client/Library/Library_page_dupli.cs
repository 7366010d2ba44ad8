namespace Vexillora.Client.Library;

/// <summary>Review page on which the player decides whether two questions are the same.</summary>
public sealed class Library_page_dupli : TwoVerdictPage
{
    /// <summary>Layouts for comparing two multiple-choice questions, and two questions whose answer is a number.</summary>
    public Element pageDupliMcq = null!, pageDupliGuess = null!;

    public override void Draw()
    {
        DrawLayout(pageDupliMcq, pageDupliGuess);
        DrawTexts("dupli", "library_action_skip");
    }
}

/// <summary>Shows two questions side by side, so that the player can decide whether they are the same.</summary>
public abstract class DupliLayout : ReviewLayout
{
    public override void Draw()
    {
        Old.Draw(Library_helper.qDuplingData["old"]);
        New.Draw(Library_helper.qDuplingData["new"]);
    }
}

/// <summary>Layout for comparing two multiple-choice questions.</summary>
public sealed class Library_page_dupli_mcq : DupliLayout;
/// <summary>Layout for comparing two questions whose answer is a number.</summary>
public sealed class Library_page_dupli_guess : DupliLayout;
