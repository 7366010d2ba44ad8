namespace Vexillora.Client.Cards;

/// <summary>
/// Shows a reward text such as "gold:2000,ruby:1" as a group of cards. In a layout: <c>&lt;use layout="AllCardsLayout" name="Cards" w="560"
/// h="210"/&gt;</c>. Child elements such as "cards_3" replace the automatic arrangement for that number of cards.
/// </summary>
public sealed class AllCardsLayout : Component
{
    const string Prefix = "cards_";

    /// <summary>Arrangements for different numbers of cards. Only the one in use is visible.</summary>
    public List<Node> allCardLayoutList = [];
    /// <summary>The visible arrangement of cards; null before the first reward is shown.</summary>
    public Cards? actLayout;

    /// <summary>The reward text that is shown, such as "gold:2000,ruby:1".</summary>
    public string currentDescription = "";

    /// <summary>Position from which the cards fly in, in layout units from the centre. If null, they come from below.</summary>
    public (float X, float Y)? From { get; set; }

    /// <summary>Labels for groups of cards, each with the number of cards in its group. Empty if the cards have no labels.</summary>
    public IReadOnlyList<(string Word, int Cards)> Labels { get; set; } = [];

    /// <summary>Shows the cards of a reward text such as "gold:2000,ruby:1". "turnIn" turns them face up, "withFx" adds sparks.</summary>
    public void Draw(string description, bool turnIn, bool withFx)
    {
        currentDescription = description.Replace("\"", "");
        var cards = RewardText.Parse(currentDescription);
        if (allCardLayoutList.Count == 0) GetLayouts();
        foreach (var other in allCardLayoutList) other.SetActive(false);
        if (cards.Count == 0) return;

        var hasWords = Labels.Count > 0 && Labels.Sum(group => group.Cards) == cards.Count;
        var chosen = hasWords
            ? AddLayout(CardArranger.Arrange(Labels, Area.Width.Units, Area.Height.Units))
            : allCardLayoutList.Find(layout => layout.Name == Prefix + cards.Count) ?? CreateLayout(cards.Count);
        chosen.SetActive(true);
        if (From is { } start)
        {
            const string Start = "startPositionGo";
            var place = chosen.Find<Element>(Start) ?? chosen.Add(new Element(Start) { Width = 0, Height = 0, IsHitTestVisible = false });
            (place.X, place.Y) = start;
        }
        actLayout = chosen.Get<Cards>()!;
        actLayout.SetCardsType([.. cards.Select(card => card.Kind)]);
        actLayout.SetCardsValue([.. cards.Select(card => card.Value)]);
        actLayout.DrawStart(true, withFx, turnIn);
    }

    public void DrawSlideOutAnim()
    {
        if (actLayout is { IsShown: true }) actLayout.DrawSlideOutAnim();
    }

    /// <summary>Collects the child elements, each of which arranges a different number of cards, and hides them until one is needed.</summary>
    public void GetLayouts()
    {
        allCardLayoutList = [.. Node.Children];
        foreach (var layout in allCardLayoutList) layout.SetActive(false);
    }

    Element Area => (Element)Node;

    /// <summary>Creates the automatic arrangement for a number of cards.</summary>
    Node CreateLayout(int number) => AddLayout(CardArranger.Arrange(Prefix + number, number, Area.Width.Units, Area.Height.Units));

    Node AddLayout(Element table)
    {
        Node.Add(table);
        allCardLayoutList.Add(table);
        return table;
    }
}
