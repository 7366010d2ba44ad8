using SkiaSharp;

namespace Vexillora.Client.Match;

/// <summary>Notice over the middle of the map, which tells the player what to do or what has just happened.</summary>
public sealed class UICanvasCallout : Component
{
    const float NewsTime = 2.2f, ReadingTime = .8f, Movement = 10;

    enum Kind { None, Task, News, State }

    readonly Queue<(string Sign, string Words)> waiting = new();
    Icon Sign = null!;
    Text Words = null!;
    Kind shown;
    float age;
    SKPoint pointer;

    Element Line => (Element)Node;

    protected override void Created() => Binding.Fill(this, Node);

    /// <summary>
    /// Tells the player what to do. The notice covers areas that he may want to choose, so it disappears after two seconds, or
    /// earlier when he moves the mouse.
    /// </summary>
    public void ShowTask(string sign, string words) => Show(Kind.Task, sign, words);

    /// <summary>Removes the notice that tells the player what to do, because his turn is over.</summary>
    public void EndTask()
    {
        if (shown == Kind.Task) Next();
    }

    /// <summary>Shows a notice that stays until the match goes on.</summary>
    public void ShowState(string sign, string words) => Show(Kind.State, sign, words);

    /// <summary>Shows what has happened. Several of these notices appear one after another.</summary>
    public void ShowNews(string sign, string words)
    {
        waiting.Enqueue((sign, words));
        if (shown == Kind.None) Next();
    }

    public void Clear()
    {
        waiting.Clear();
        shown = Kind.None;
        Line.SetActive(false);
    }

    void Show(Kind kind, string sign, string words)
    {
        Line.Open();
        shown = kind;
        age = 0;
        pointer = GameClient.Interface.Pointer;
        Sign.IconName = sign;
        Words.Value = words;
    }

    void Next()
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
        var moves = GameClient.Interface.PointerIsDown || SKPoint.Distance(pointer, GameClient.Interface.Pointer) > Movement;
        var isRead = shown == Kind.Task && moves;
        var isOver = shown is Kind.Task or Kind.News && age > NewsTime;
        if (age < ReadingTime) pointer = GameClient.Interface.Pointer;
        else if (isRead || isOver) Next();
    }
}
