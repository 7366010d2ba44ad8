namespace Vexillora.Client.Core;

/// <summary>The message box: a sentence and up to two buttons.</summary>
public sealed class AlertDialog : Component
{
    /// <summary>The one made last.</summary>
    public static AlertDialog instance = null!;

    public Text titleField = null!, msgField = null!;
    public string callbackId = "";

    Icon Sign = null!;
    Element Window = null!, Veil = null!, Ribbon = null!, TitleRoom = null!, Buttons = null!, OK_BTN = null!, NO_BTN = null!;

    /// <summary>The field in which the player was writing gets the keys back: whatever was wrong can be mended at once.</summary>
    TextField? written;

    protected override void Created()
    {
        instance = this;
        written = GameClient.Interface.Focused as TextField;
        GameClient.Interface.Focus(null); // keys are meant for the answer now
        GameClient.Interface.LetRead();
        World.Tweens.Number(Veil, 0, 1, .18, t => Veil.Opacity = t).With(Ease.Linear);
        World.Tweens.Number(Window, 0, 1, .12, t => Window.Opacity = t);
        World.Tweens.Number(Window, .92f, 1, .22, t => Window.Scale = t).With(Ease.OutBack);
    }

    protected override void Destroyed()
    {
        GameClient.Interface.LetRead();
        if (written is { Active: true }) written.Focus();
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
        Sign.Picture = IsQuestion ? "help" : "scroll";
        Buttons.SetActive(showOk || showNo);
        // Where there is only one way on, either key takes it.
        if (!showNo) OK_BTN.Get<Button>()!.Shortcuts = [Key.Enter, Key.Escape];
    }

    /// <summary>It wants a decision, which belongs to its screen. Where no answer leads anywhere, nothing is asked.</summary>
    public bool IsQuestion => NO_BTN.ActiveSelf && callbackId != "";

    /// <summary>It tells what is so also later. Everything else belongs to what he was doing, or to the line.</summary>
    public bool IsNews => callbackId is "" or "TOURNAMENT_CLOSED";

    public void OkPressed() => Main.AlertOnOk(callbackId);
    public void NoPressed() => Main.AlertOnNo(callbackId);
}
