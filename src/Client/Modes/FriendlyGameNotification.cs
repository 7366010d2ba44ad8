namespace Vexillora.Client.Modes;

/// <summary>Window in which a friend invites the player to a match. It closes by itself after a while.</summary>
[DeveloperScreen(IsWindow = true)]
public sealed class FriendlyGameNotification : Component
{
    /// <summary>Seconds for which developers see the sample invitation.</summary>
    const double SampleSeconds = 20;

    public static FriendlyGameNotification? instance;

    /// <summary>Sample invitation for a developer who opens the window without a real one; otherwise missing.</summary>
    static JsonValue sample = JsonValue.Missing;

    Text msgField = null!;
    Bar time = null!;
    public string callbackId = "";
    public JsonValue data = JsonValue.Missing;

    static void Sample() => sample = new() { ["fromid"] = 101, ["fromname"] = "Rowena <b>", ["gametype"] = "friend_game" };

    protected override void Created()
    {
        instance = this;
        Main.actFriendlyGameNotification = Node;
        if (!sample.Exists) return;
        SetMsg(sample, "", SampleSeconds);
        sample = JsonValue.Missing;
    }

    /// <summary>Shows the invitation in "data" (the server's message) for "duration" seconds. "callbackId" is stored, but has no effect.</summary>
    public void SetMsg(JsonValue data, string callbackId, double duration)
    {
        (this.data, this.callbackId) = (data, callbackId);
        var kind = data["gametype"].Text switch
        {
            "friend_game" => Lang.Get("Friendly_game_notification_type_friendly"),
            "ranked_friend_game" => Lang.Get("Friendly_game_notification_type_ranked"),
            _ => "",
        };
        msgField.Value = Lang.Get("Friendly_game_notification").With("#TYPE", Brown(kind)).With("#NAME", Brown(Markup.Escape(data["fromname"].Text)));
        CallLater(nameof(HideMe), duration);
        time.Value = 1;
        time.FillTo(0, (float)duration).With(Ease.Linear);
        ((Element)Node).Elements.First().Appear(-40);
        SoundManager.Play(SoundManager.instance.hornSound);

        static string Brown(string text) => $"<color=brown><b>{text}</b></color>";
    }

    public void OkPressed()
    {
        ConnectionManager.SendFriendGameAccept(data["fromid"].Int);
        HideMe();
    }

    public void NoPressed()
    {
        ConnectionManager.SendFriendGameReject(data["fromid"].Int);
        HideMe();
    }

    /// <summary>Closes the invitation.</summary>
    public void HideMe() => Main.actFriendlyGameNotification?.Destroy();
}
