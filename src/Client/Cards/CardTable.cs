namespace Vexillora.Client.Cards;

/// <summary>Lays cards out in a room of any size: as large as they can be, a few of them a little fanned.</summary>
static class CardTable
{
    const float Width = 140, Height = 196, Gap = 14, MostRows = 4;

    public static Element Deal(string name, int number, float roomX, float roomY)
    {
        var (rows, scale) = Enumerable.Range(1, (int)MostRows).Select(rows => (Rows: rows, Scale: Fit(number, rows, roomX, roomY))).MaxBy(way => way.Scale);
        var table = new Element(name) { Width = Length.Rest, Height = Length.Rest, Solid = false };
        var inRow = (number + rows - 1) / rows;
        for (var i = 0; i < number; i++)
        {
            var (row, column) = (i / inRow, i % inRow);
            var here = Math.Min(inRow, number - row * inRow);
            var fromMiddle = column - (here - 1) / 2f;
            var card = GameClient.Layouts.Make(nameof(Card));
            (card.Width, card.Height) = (Width * scale, Height * scale);
            card.X = fromMiddle * (Width + Gap) * scale;
            card.Y = (row - (rows - 1) / 2f) * (Height + Gap) * scale;
            if (rows == 1 && number is > 1 and < 6)
            {
                card.Turn = fromMiddle * 2.4f;
                card.Y += fromMiddle * fromMiddle * 3 * scale;
            }
            table.Add(card);
        }
        table.Add<Cards>();
        return table;
    }

    /// <summary>How large cards can be in so many rows; never larger than they are drawn.</summary>
    static float Fit(int number, int rows, float roomX, float roomY)
    {
        var inRow = (number + rows - 1) / rows;
        return Math.Min(1, Math.Min(roomX / (inRow * (Width + Gap)), roomY / (rows * (Height + Gap))));
    }
}
