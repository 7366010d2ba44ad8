namespace Vexillora.Client.Modes;

/// <summary>Older start page for playing with friends, which only the developer panel opens.</summary>
[DeveloperScreen(Scene = "FriendlyGameMainSceneV1")]
public sealed class FriendlyGameMainScene : PublicRooms
{
    Text ribbonText = null!, newRoomTitleText = null!, newRoomCreateText = null!;
    Text friendlyJoinRoomText = null!, friendlyCodeTitleText = null!, massgameJoinText = null!;
    /// <summary>Input fields for the code of a room, and for the code of a mass duel (a match of two large teams).</summary>
    TextField code = null!, code2 = null!;

    protected override void Draw()
    {
        ribbonText.SetKey("friendly_scene_title");
        newRoomTitleText.SetKey("friendly_new_room_title");
        newRoomCreateText.SetKey("friendly_new_room_create");
        friendlyJoinRoomText.SetKey("friendly_join_room");
        massgameJoinText.SetKey("mass_join_text");
        friendlyCodeTitleText.SetKey("friendly_code_title");
        base.Draw();
    }

    public override void OnPublicRoomsLoaded(JsonValue data)
    {
        base.OnPublicRoomsLoaded(data);
        publicRoomsPanel.SetActive(true);
        if (!firstLoad) return;
        firstLoad = false;
        SetScrollView();
    }

    void OnCreateButton() => Main.ChangeScene("FriendlyGameCreateScene");
    void OnCodeButton() => EnterCode(code.Value);
    /// <summary>Joins the mass duel (a match of two large teams) whose code the player has entered.</summary>
    void OnCodeButton2() => EnterCode(code2.Value);
}
