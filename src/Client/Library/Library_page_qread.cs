namespace Vexillora.Client.Library;

/// <summary>Review page on which the player checks whether the English translation of a question is right.</summary>
public sealed class Library_page_qread : TwoVerdictPage
{
    /// <summary>Layouts for checking the translation of a multiple-choice question, and of one whose answer is a number.</summary>
    public Element pageQReadMcq = null!, pageQReadGuess = null!;
    public Text panelLabelLeft = null!, panelLabelRight = null!;
    /// <summary>Flags above the two versions of the question: the player's language on the left, English on the right.</summary>
    public Flags leftFlag = null!, rightFlag = null!;

    public override void Draw()
    {
        DrawLayout(pageQReadMcq, pageQReadGuess);
        DrawTexts("qread", "library_action_cancel");
        panelLabelLeft.Value = Lang.Get("library_tran_global_label_left");
        panelLabelRight.Value = Lang.Get("library_tran_global_label_right");
        leftFlag.Draw(Lang.langId);
        rightFlag.Draw("xe");
    }

    public override void OnUnfitToggleClick(Toggle toggle)
    {
        base.OnUnfitToggleClick(toggle);
        Main.TraceLog($"Vexillora.Library_page_qread.OnUnfitToggleClick: {Answer}");
    }

    public override void OnOldgoodToggleClick(Toggle toggle)
    {
        base.OnOldgoodToggleClick(toggle);
        Main.TraceLog($"Vexillora.Library_page_qread.OnOldgoodToggleClick: {Answer}");
    }
}

/// <summary>Shows a question and its English translation, side by side.</summary>
public abstract class QReadLayout : ReviewLayout
{
    public override void Draw()
    {
        Old.Draw(Library_helper.qReadData["old"]);
        New.Draw(Library_helper.qReadData["new"], "xe");
    }
}

/// <summary>Layout for checking the translation of a multiple-choice question.</summary>
public sealed class Library_page_qread_mcq : QReadLayout;
/// <summary>Layout for checking the translation of a question whose answer is a number.</summary>
public sealed class Library_page_qread_guess : QReadLayout;
