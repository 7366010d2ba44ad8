namespace Vexillora.Client.Cards;

/// <summary>Arranges cards in rows, and scales them down if the available space is too small.</summary>
static class CardArranger
{
    /// <summary>Size of a card and distance between two cards in layout units, and the largest number of rows.</summary>
    const float Width = 140, Height = 196, Gap = 14, MaxRows = 4;

    /// <summary>Creates an element with this name that contains the given number of cards, arranged in rows.</summary>
    public static Element Arrange(string name, int number, float maxWidth, float maxHeight)
    {
        var (rows, scale) = Enumerable.Range(1, (int)MaxRows)
            .Select(rows => (Rows: rows, Scale: Fit(number, rows, maxWidth, maxHeight)))
            .MaxBy(option => option.Scale);
        var table = new Element(name) { Width = Length.Rest, Height = Length.Rest, IsHitTestVisible = false };
        var inRow = (number + rows - 1) / rows;
        for (var i = 0; i < number; i++)
        {
            var row = i / inRow;
            var column = i % inRow;
            var inThisRow = Math.Min(inRow, number - row * inRow);
            var fromMiddle = column - (inThisRow - 1) / 2f;
            var card = GameClient.Layouts.Make(nameof(Card));
            (card.Width, card.Height) = (Width * scale, Height * scale);
            card.X = fromMiddle * (Width + Gap) * scale;
            card.Y = (row - (rows - 1) / 2f) * (Height + Gap) * scale;
            if (rows == 1 && number is > 1 and < 6)
            {
                card.Rotation = fromMiddle * 2.4f;
                card.Y += fromMiddle * fromMiddle * 3 * scale;
            }
            table.Add(card);
        }
        table.Add<Cards>();
        return table;
    }

    /// <summary>Height and minimum width of the label below a group of cards, in layout units.</summary>
    const float WordHeight = 42, WordWidth = 128;
    /// <summary>Distance between two groups of cards in a row, in layout units.</summary>
    const float GroupGap = 18;

    /// <summary>Arranges groups of cards, each with a label below. The cards of a group stay in the same row.</summary>
    public static Element Arrange(IReadOnlyList<(string Word, int Cards)> groups, float maxWidth, float maxHeight)
    {
        var table = new Element("groups") { Width = Length.Rest, Height = Length.Rest, IsHitTestVisible = false };
        var (scale, rows) = DistributeRows(groups, maxWidth, maxHeight);
        var rowHeight = Height * scale + WordHeight;
        var step = (Width + Gap) * scale;
        foreach (var (place, row) in rows.Index())
        {
            var x = -(row.Sum(group => WidthOf(group.Cards, scale)) + (row.Count - 1) * GroupGap) / 2;
            var y = (place - (rows.Count - 1) / 2f) * (rowHeight + Gap);
            foreach (var (word, cards) in row)
            {
                var width = WidthOf(cards, scale);
                for (var i = 0; i < cards; i++)
                {
                    var card = GameClient.Layouts.Make(nameof(Card));
                    (card.Width, card.Height) = (Width * scale, Height * scale);
                    card.X = x + width / 2 + (i - (cards - 1) / 2f) * step;
                    card.Y = y - WordHeight / 2;
                    table.Add(card);
                }
                var text = GameClient.Layouts.Get(nameof(Card)).Make("word");
                text.SetText("Text", word);
                (text.Width, text.Height, text.X, text.Y) = (width, WordHeight, x + width / 2, y + Height * scale / 2 + 3);
                table.Add(text);
                x += width + GroupGap;
            }
        }
        table.Add<Cards>();
        return table;
    }

    static float WidthOf(int cards, float scale) => Math.Max(WordWidth, cards * (Width + Gap) * scale - Gap * scale);

    /// <summary>
    /// Distributes groups of cards over rows, at the largest scale at which all groups fit. "Word" is the label of a group, "Cards" its number of
    /// cards.
    /// </summary>
    static (float Scale, List<List<(string Word, int Cards)>> Rows) DistributeRows(IReadOnlyList<(string Word, int Cards)> groups, float maxWidth, float maxHeight)
    {
        for (var scale = 1f; ; scale -= .04f)
        {
            List<List<(string, int)>> rows = [];
            var left = 0f;
            foreach (var group in groups)
            {
                var width = WidthOf(group.Cards, scale);
                if (rows.Count == 0 || left < width)
                {
                    rows.Add([]);
                    left = maxWidth;
                }
                rows[^1].Add(group);
                left -= width + GroupGap;
            }
            var isFitting = rows.Count * (Height * scale + WordHeight + Gap) - Gap <= maxHeight && groups.All(group => WidthOf(group.Cards, scale) <= maxWidth);
            if (isFitting || scale < .3f) return (scale, rows);
        }
    }

    /// <summary>Returns the largest scale, up to 1, at which the cards fit into this number of rows.</summary>
    static float Fit(int number, int rows, float maxWidth, float maxHeight)
    {
        var inRow = (number + rows - 1) / rows;
        return Math.Min(1, Math.Min(maxWidth / (inRow * (Width + Gap)), maxHeight / (rows * (Height + Gap))));
    }
}
