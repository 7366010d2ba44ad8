namespace Vexillora.Client.Cards;

/// <summary>Horizontal strip of elements that can scroll to any of them.</summary>
public sealed class HorizontalCardScroller : Component
{
    /// <summary>Seconds before the strip begins to scroll.</summary>
    const double ScrollDelay = .3;

    /// <summary>Index of the element in the middle, or of the one to which the strip is scrolling.</summary>
    public int startCardIndex = 10;

    public List<Element> cards = [];

    ScrollArea Strip => (ScrollArea)Node;

    public void AddOne(Element card)
    {
        Node.Add(card);
        card.Scale = 1;
        cards.Add(card);
    }

    public void ClearAll()
    {
        Node.DestroyChildren();
        cards = [];
    }

    public void ScrollTo(int cardIndex, bool immediately)
    {
        if (cardIndex < 0 || cardIndex >= cards.Count) return;
        startCardIndex = cardIndex;
        CancelCall(nameof(Glide));
        if (immediately) Strip.JumpTo(cards[cardIndex]);
        else CallLater(nameof(Glide), ScrollDelay);
    }

    void Glide()
    {
        if (startCardIndex < cards.Count) Strip.ScrollTo(cards[startCardIndex], .5f, 1);
    }
}
