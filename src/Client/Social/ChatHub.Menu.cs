namespace Vexillora.Client.Social;

/// <summary>Part of the chat: the context menu of messages, and the messages that the player has saved.</summary>
public sealed partial class ChatHub
{
    /// <summary>Largest number of saved messages that are requested.</summary>
    const int MaxSavedMessages = 1000;

    /// <summary>Distance in layout units after which scrolling closes the context menu.</summary>
    const float MenuCloseDistance = 40;

    public Element menu_bg = null!;

    /// <summary>Id of the message whose context menu is open; 0 for none.</summary>
    public int menuId;

    /// <summary>Scroll position of the messages when the context menu was opened.</summary>
    float menuScrollPosition;

    /// <summary>Opens the context menu of a chat message, or closes it if it is already open for this message.</summary>
    /// <param name="author">Id of the player whose profile the menu can open.</param>
    /// <param name="text">Element that shows the message.</param>
    /// <param name="hidden">Whether the player has hidden the message.</param>
    /// <param name="flag">0 or 1 for a private message that the player can still save, otherwise 10 or more; see <see cref="Message.flag"/>.</param>
    /// <param name="reported">Whether the player has already reported the message.</param>
    public void ToggleMenu(int msgid, int author, Text text, bool hidden, int flag, bool reported)
    {
        var opens = !menu_bg.ActiveSelf || menuId != msgid;
        HideMenu();
        if (!opens) return;
        menu_bg.SetActive(true);
        GameClient.Interface.Pressing += HideMenuOnOutsideClick;
        menuId = msgid;
        menuScrollPosition = blocks.Position;
        var isArchive = actRoomId == ROOM.ARCHIVES;
        var isMine = author == Me;
        AddMenuEntry("PROFILE_BTN", "chat_msg_info_profile", !isArchive && !isMine, () => OnMessageClick(author));
        AddMenuEntry("ARCHIVE_BTN", "chat_msg_info_save", msgid >= 1 && flag <= 9, () =>
        {
            OnMessageArchiveClick(msgid);
            ConnectionManager.SendFriendMessages(friendId, 0, 0);
        });
        var hideLabel = hidden ? "chat_msg_info_unhide" : "chat_msg_info_hide";
        var hideIcon = hidden ? "eye" : "eye-shut";
        AddMenuEntry("REMOVE_BTN", isArchive ? "chat_msg_info_remove" : hideLabel, true, () =>
        {
            if (isArchive)
            {
                OnMessageRemoveClick(msgid);
                RequestSavedMessages();
                return;
            }
            OnMessageHideClick(msgid);
            ReDrawRoom(actRoom);
        });
        menu_bg.Need<Icon>("REMOVE_BTN/Icon").IconName = isArchive ? "trash" : hideIcon;
        AddMenuEntry("REPORT_BTN", "profile_scene_other_player_toggle_menu_report", actRoomId == ROOM.LOBBY && !isMine && !reported, () =>
        {
            OnMessageReportClick(msgid);
            ReDrawRoom(actRoom);
            ConnectionManager.SendChatReport(msgid);
            OnChatReport();
        });
        PlaceMenu(text);
    }

    /// <summary>Shows or hides an entry of the context menu. "name" is its element, and "key" the text key of its label.</summary>
    void AddMenuEntry(string name, string key, bool shown, Action action)
    {
        var button = menu_bg.Need<Element>(name);
        button.SetActive(shown);
        button.SetText("Label", Lang.Get(key));
        button.GetOrAdd<Button>().OnClick(() =>
        {
            action();
            HideMenu();
        });
    }

    /// <summary>Places the context menu beside its message, within the borders of the chat.</summary>
    void PlaceMenu(Element text)
    {
        const float right = 30, up = 10, width = 190, rowHeight = 46, edges = 20;
        var textArea = text.BoundsInPixels;
        var chatArea = ((Element)Node).Bounds;
        var position = ((Element)Node).FromPixels(new(textArea.Left, textArea.Top));
        var height = menu_bg.Elements.Count(button => button.ActiveSelf) * rowHeight + edges;
        menu_bg.X = Math.Clamp(position.X - chatArea.Left + right, 0, Math.Max(0, chatArea.Width - width));
        menu_bg.Y = Math.Clamp(position.Y - chatArea.Top - up, 0, Math.Max(0, chatArea.Height - height));
        menu_bg.Open();
    }

    void HideMenu()
    {
        GameClient.Interface.Pressing -= HideMenuOnOutsideClick;
        menu_bg.SetActive(false);
        menuId = 0;
    }

    /// <summary>Closes the context menu if the player has scrolled away from its message.</summary>
    void HideMenuAfterScrolling()
    {
        if (menu_bg.ActiveSelf && Math.Abs(blocks.Position - menuScrollPosition) > MenuCloseDistance) HideMenu();
    }

    /// <summary>
    /// Closes the context menu when the player clicks anything else. Clicks on messages are ignored, because they open and close the menu
    /// themselves.
    /// </summary>
    void HideMenuOnOutsideClick(Element? pressed)
    {
        for (Node? node = pressed; node is not null; node = node.Parent)
            if (node == menu_bg || node.Name == "Slip") return;
        HideMenu();
    }

    public void OnMessageClick(int userid)
    {
        if (userid != 0 && userid != Me) ProfileV2_external.Open(userid);
    }

    public void OnMessageHideClick(int msgid) => Toggle(hidden_msgs, msgid);
    public void OnMessageReportClick(int msgid) => Toggle(reported_msgs, msgid);

    /// <summary>Saves a message in the player's archive.</summary>
    public void OnMessageArchiveClick(int msgid) => ConnectionManager.SendFriendArchiveMsg(msgid);

    public void OnMessageRemoveClick(int msgid) => ConnectionManager.SendFriendDeleteArchive(msgid);

    /// <summary>Thanks the player for reporting a message.</summary>
    public void OnChatReport() => Main.AlertDraw("", Lang.Get("chat_report_alert"), true, false, "");

    /// <summary>Adds a message id to the list, or removes it if it is already there.</summary>
    static void Toggle(List<int> messages, int msgid)
    {
        if (!messages.Remove(msgid)) messages.Add(msgid);
    }

    static void RequestSavedMessages() => ConnectionManager.SendFriendArchives(MaxSavedMessages, 0);

    void OnArchiveMsgDataChanged(JsonValue archive)
    {
        ClearRoom(ROOM.ARCHIVES);
        foreach (var item in archive["messages"])
        {
            SendMessageToChat(item["msgid"].Int, item["message"].Text, item["name"].Text, Me,
                (int)Message.MessageType.playerMessage, ROOM.ARCHIVES, 10, item["time"].Int, 0, 0);
        }
        if (actRoomId == ROOM.ARCHIVES) DrawTitle(actRoom!);
    }

    /// <summary>Requests the saved messages again if they are visible.</summary>
    void OnFriendArchivesChanged()
    {
        if (actRoomId == ROOM.ARCHIVES) RequestSavedMessages();
        PlayMessageSound();
    }
}
