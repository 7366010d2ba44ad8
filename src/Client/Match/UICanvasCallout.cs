using SkiaSharp;

namespace Vexillora.Client.Match;

/// <summary>Notice over the middle of the map, which tells the player what to do or what has just happened.</summary>
public sealed class UICanvasCallout : Component
{
    /// <summary>Seconds for which a notice about a task or an event is shown.</summary>
    const float NewsTime = 2.2f;
    /// <summary>Seconds for which a notice stays even if the mouse moves.</summary>
    const float ReadingTime = .8f;
    /// <summary>Distance that the mouse must move to close a notice about a task, in layout units.</summary>
    const float Movement = 10;

    enum Kind { None, Task, News, State }

    /// <summary>Icons and texts of the notices that are shown after the current one.</summary>
    readonly Queue<(string Sign, string Words)> waiting = new();
    Icon Sign = null!;
    Text Words = null!;
    Kind shown;
    /// <summary>Seconds since the current notice appeared.</summary>
    float age;
    /// <summary>Position of the mouse at the end of the current notice's <see cref="ReadingTime"/>.</summary>
    SKPoint pointer;

    /// <summary>The notice's element: a line with an icon and a text.</summary>
    Element Line => (Element)Node;

    protected override void Created() => Binding.Fill(this, Node);

    /// <summary>
    /// Shows what the player has to do now. The notice covers areas that he may want to choose, so it disappears after two seconds, or earlier
    /// when he moves the mouse.
    /// </summary>
    public void ShowTask(string icon, string text) => Show(Kind.Task, icon, text);

    /// <summary>Removes the notice about what the player has to do, because his turn is over.</summary>
    public void EndTask()
    {
        if (shown == Kind.Task) ShowNext();
    }

    /// <summary>Shows a notice that stays until the next step of the match, such as that the host is reading the question out.</summary>
    public void ShowState(string icon, string text) => Show(Kind.State, icon, text);

    /// <summary>Shows what has just happened. If there are several of these notices, they appear one after another.</summary>
    public void ShowNews(string icon, string text)
    {
        waiting.Enqueue((icon, text));
        if (shown == Kind.None) ShowNext();
    }

    public void Clear()
    {
        waiting.Clear();
        shown = Kind.None;
        Line.SetActive(false);
    }

    void Show(Kind kind, string icon, string text)
    {
        Line.Open();
        shown = kind;
        age = 0;
        pointer = GameClient.Interface.Pointer;
        Sign.IconName = icon;
        Words.Value = text;
    }

    void ShowNext()
    {
        if (waiting.TryDequeue(out var news)) Show(Kind.News, news.Sign, news.Words);
        else if (shown != Kind.None)
        {
            shown = Kind.None;
            Line.Close();
        }
    }

    protected override void Frame()
    {
        age += World.FrameTime;
        var hasMoved = GameClient.Interface.PointerIsDown || SKPoint.Distance(pointer, GameClient.Interface.Pointer) > Movement;
        var isRead = shown == Kind.Task && hasMoved;
        var isOver = shown is Kind.Task or Kind.News && age > NewsTime;
        if (age < ReadingTime) pointer = GameClient.Interface.Pointer;
        else if (isRead || isOver) ShowNext();
    }
}
