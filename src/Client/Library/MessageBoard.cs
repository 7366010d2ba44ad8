namespace Vexillora.Client.Library;

/// <summary>Scrollable list of messages, such as the results of the player's questions and reviews.</summary>
public sealed class MessageBoard : Component
{
    public sealed record MessageBoardItemData(int id, string sender, string message);

    public sealed record LibraryStatMessageBoardItemData(int id, string color, string title, string message, string points);

    /// <summary>Background colours of the messages: of the title and of the text, for each kind of message.</summary>
    public string redTitle = "danger", redBody = "#FBDCD2", greenTitle = "success", greenBody = "#E4F0D0", yellowTitle = "goldtier", yellowBody = "#FFF1C4",
        blueTitle = "sapphire", blueBody = "#DCE8F6", emtyTitle = "bronze", emptyBody = "#FFFFFF";

    public List<MessageBoardItemData> messages_list = [];
    public List<LibraryStatMessageBoardItemData> library_stat_messages_list = [];

    public Element scrollContent => Node.Need<Element>(nameof(scrollContent));

    /// <summary>Adds a message, for example that a question of the player was accepted.</summary>
    /// <param name="color">Colour of the message: "red", "green", "yellow", "blue", or any other text for none.</param>
    /// <param name="message">Text of the message. It can contain markup, such as &lt;i&gt; for italics.</param>
    /// <param name="points">Points that the player has earned, such as "+5"; empty for none.</param>
    public void AddNewLibraryStatMessage(string color, string title, string message, string points)
    {
        library_stat_messages_list.Add(new(library_stat_messages_list.Count, color, title, message, points));
        scrollContent.Fill("statcard", library_stat_messages_list, Draw);
    }

    void Draw(Element card, LibraryStatMessageBoardItemData item)
    {
        var (titleColor, bodyColor, image) = item.color switch
        {
            "red" => (redTitle, redBody, "ImageRed"),
            "green" => (greenTitle, greenBody, "ImageGreen"),
            "yellow" => (yellowTitle, yellowBody, "ImageYellow"),
            "blue" => (blueTitle, blueBody, ""),
            _ => (emtyTitle, emptyBody, "ImageEmpty"),
        };
        card.SetText("TXT", item.title);
        card.SetText("POINTS", item.points);
        card.SetText("TEXT", item.message);
        card.Need<Element>("BG").Tint = titleColor;
        card.Need<Element>("BODY").Tint = bodyColor;
        foreach (var stamp in card.Need<Element>("LibraryStamp").Children) stamp.SetActive(stamp.Name == image);
        foreach (var part in (string[])["LibraryStamp", "POINTS", "ICON"]) card.Show(part, item.points != "");
    }

    public void AddNewMessage(string message)
    {
        messages_list.Add(new(messages_list.Count, Lang.Get("game_name"), message));
        scrollContent.Fill("card", messages_list, (card, item) =>
        {
            card.SetText("TXT", item.sender);
            card.SetText("TEXT", item.message);
        });
    }
}
