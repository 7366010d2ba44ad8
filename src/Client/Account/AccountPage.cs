namespace Vexillora.Client.Account;

/// <summary>What the pages of the account screen have in common.</summary>
public abstract class AccountPage : Component
{
    protected static AccountManagement Screen => AccountManagement.instance!;

    /// <summary>Writes everything anew, in the present language.</summary>
    public virtual void Draw()
    {
        foreach (var text in Node.GetAll<Text>()) text.Retranslate();
        Node.Find("letter")?.SetActive(LettersAddress != "");
    }

    /// <summary>A server without real mail keeps its letters on a page; others name none.</summary>
    protected static string LettersAddress => ConnectionManager.connectionConfigJson["letters_url"].Text;

    void OpenLetter() => WebAddress.Open(LettersAddress);

    void AccLangChanged() => Draw();

    /// <summary>Opens another page; the layout names its state.</summary>
    void SwitchView(string state) => Screen.SwitchView(state);

    void OnReturnToMainClick() => Screen.OnReturnToMainClick();

    /// <summary>Enter in a field: on to the next one that is empty, or the button that the field belongs to.</summary>
    void Submit(TextField field)
    {
        if (Node.GetAll<TextField>().FirstOrDefault(other => other.Argument == field.Argument && other is { Usable: true, Value: "" }) is { } next) next.Focus();
        else Node.Need<Button>(field.Argument).Click();
    }

    /// <summary>Whether something stands in all of them; the first empty one asks to be filled.</summary>
    protected static bool AreFilled(params ReadOnlySpan<TextField> fields)
    {
        foreach (var field in fields)
        {
            if (field.Value != "") continue;
            field.Shake(6);
            field.Focus();
            return false;
        }
        return true;
    }

    /// <summary>Asks the server, once: until it answers, nothing else can be pressed.</summary>
    protected static void Ask(Action request)
    {
        if (Screen.IsWaiting) return;
        Screen.Waiting();
        request();
    }

    /// <summary>A question with OK and Cancel; OK calls the method of that name on the page that is shown.</summary>
    protected static void AskPlayer(string question, string callback) => Main.AlertDraw("", question, true, true, callback);
}
