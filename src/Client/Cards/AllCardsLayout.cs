namespace Vexillora.Client.Cards;

/// <summary>
/// Deals a whole reward text as cards: "&lt;use layout="AllCardsLayout" name="Cards" w="560" h="210"/&gt;". It has an arrangement
/// for each number of cards, "cards_3"; those that its layout doesn't bring are made when they are needed.
/// </summary>
public sealed class AllCardsLayout : Component
{
    const string Prefix = "cards_";

    public List<Node> allCardLayoutList = [];
    public Cards? actLayout;

    /// <summary>What was drawn last.</summary>
    public string currentDescription = "";

    /// <summary>From where the cards fly in, in units from the middle; from below when nothing is set.</summary>
    public (float X, float Y)? From { get; set; }

    /// <summary>What the cards are for: a word below each group of them, in their order. Without words they lie close together.</summary>
    public IReadOnlyList<(string Word, int Cards)> Words { get; set; } = [];

    /// <summary>Cards fly in; "turnIn" lets them show their faces then, "withFx" with some magic.</summary>
    public void Draw(string description, bool turnIn, bool withFx)
    {
        currentDescription = description.Replace("\"", "");
        var cards = RewardText.Read(currentDescription);
        if (allCardLayoutList.Count == 0) GetLayouts();
        foreach (var other in allCardLayoutList) other.SetActive(false);
        if (cards.Count == 0) return;

        var hasWords = Words.Count > 0 && Words.Sum(group => group.Cards) == cards.Count;
        var chosen = hasWords ? Keep(CardTable.Deal(Words, Room.Width.Units, Room.Height.Units)) : allCardLayoutList.Find(one => one.Name == Prefix + cards.Count) ?? Deal(cards.Count);
        chosen.SetActive(true);
        if (From is { } start)
        {
            const string Start = "startPositionGo";
            var place = chosen.Find<Element>(Start) ?? chosen.Add(new Element(Start) { Width = 0, Height = 0, Solid = false });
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

    public void GetLayouts()
    {
        allCardLayoutList = [.. Node.Children];
        foreach (var one in allCardLayoutList) one.SetActive(false);
    }

    Element Room => (Element)Node;

    Node Deal(int number) => Keep(CardTable.Deal(Prefix + number, number, Room.Width.Units, Room.Height.Units));

    Node Keep(Element table)
    {
        Node.Add(table);
        allCardLayoutList.Add(table);
        return table;
    }
}
