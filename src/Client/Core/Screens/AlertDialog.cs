namespace Vexillora.Client.Core;

/// <summary>The message box: a text with an OK button and, if the player has to decide something, a Cancel button.</summary>
public sealed class AlertDialog : Component
{
    /// <summary>The message box that was created last.</summary>
    public static AlertDialog instance = null!;

    public Text titleField = null!, msgField = null!;
    /// <summary>Id of the methods that run after a click on OK (see <see cref="OnOkAttribute"/>) or Cancel; empty for none.</summary>
    public string callbackId = "";

    Icon Sign = null!;
    Element Window = null!, Veil = null!, Ribbon = null!, TitleRoom = null!, Buttons = null!, OK_BTN = null!, NO_BTN = null!;

    /// <summary>Text field that had the focus before the box opened. It gets the focus back when the box closes.</summary>
    TextField? focusedField;

    protected override void Created()
    {
        instance = this;
        focusedField = GameClient.Interface.Focused as TextField;
        GameClient.Interface.Focus(null); // keys now press the box's buttons
        GameClient.Interface.IgnoreInputBriefly();
        World.Tweens.Number(Veil, 0, 1, .18, t => Veil.Opacity = t).With(Ease.Linear);
        World.Tweens.Number(Window, 0, 1, .12, t => Window.Opacity = t);
        World.Tweens.Number(Window, .92f, 1, .22, t => Window.Scale = t).With(Ease.OutBack);
    }

    protected override void Destroyed()
    {
        GameClient.Interface.IgnoreInputBriefly();
        if (focusedField is { Active: true }) focusedField.Focus();
    }

    public void SetMsg(string title, string message, bool showOk, bool showNo, string callbackId)
    {
        titleField.Value = title;
        Ribbon.SetActive(title != "");
        TitleRoom.SetActive(title != "");
        msgField.Value = message;
        this.callbackId = callbackId;
        OK_BTN.SetActive(showOk);
        NO_BTN.SetActive(showNo);
        Sign.IconName = IsQuestion ? "help" : "scroll";
        Buttons.SetActive(showOk || showNo);
        // Without a Cancel button, both Enter and Escape press OK.
        if (!showNo) OK_BTN.Get<Button>()!.Shortcuts = [Key.Enter, Key.Escape];
    }

    /// <summary>Whether the box asks a question: it has a Cancel button, and its buttons run actions.</summary>
    public bool IsQuestion => NO_BTN.ActiveSelf && callbackId != "";

    /// <summary>Whether the message is still of interest later, such as after a match.</summary>
    public bool IsNews => callbackId is "" or "TOURNAMENT_CLOSED";

    public void OkPressed() => Main.AlertOnOk(callbackId);
    public void NoPressed() => Main.AlertOnNo(callbackId);
}
