using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>
/// A list that makes only as many rows as can be seen and uses them again while it scrolls. Rows may differ in height and
/// template. What draws a row must set everything that can differ between two of them.
/// </summary>
public class RowList(string name = "") : ScrollArea(name)
{
    sealed class Row(Element element)
    {
        public readonly Element Element = element;
        public int Index;
        public bool Stale;
    }

    List<Row> rows = [];
    RowHeights heights = new(0);
    string[] templates = [];
    Dictionary<string, float> usual = [];
    Func<int, string> templateOf = _ => "";
    Action<Element, int> draw = (_, _) => { };
    int count, anchor, most, firstMade, lastMade;
    bool unmeasured, isCopy;

    public int Count => count;

    /// <summary>The topmost row that can be seen.</summary>
    public int FirstRow => heights.At(Position);

    /// <summary>Shows other items; rows keep their place where it still exists.</summary>
    public void Fill<T>(string template, IReadOnlyList<T> items, Action<Element, T> draw) => Fill(items, _ => template, draw);

    /// <summary>Shows items whose rows have different templates.</summary>
    public void Fill<T>(IReadOnlyList<T> items, Func<T, string> template, Action<Element, T> draw)
    {
        (templateOf, this.draw) = (i => template(items[i]), (row, i) => draw(row, items[i]));
        (count, unmeasured) = (items.Count, true);
        most = 0;
        Refresh();
    }

    /// <summary>Draws the rows that are seen once more.</summary>
    public void Refresh()
    {
        foreach (var row in rows) row.Stale = true;
        ArrangingInside();
    }

    /// <summary>The first items have left; call it before the rest is filled in, and what is seen stays where it is.</summary>
    public void DropFirst(int gone)
    {
        gone = Math.Min(gone, heights.Count);
        if (gone <= 0) return;
        Shift(-heights.Top(gone));
        var (old, kept) = (heights, heights.Count - gone);
        (heights, templates) = (new RowHeights(kept), templates[gone..]);
        for (var i = 0; i < kept; i++) heights.Set(i, old[i + gone]);
        foreach (var row in rows) row.Index -= gone;
        anchor = Math.Max(0, anchor - gone);
    }

    public void JumpTo(int row, float place = 0) => Aim(() => Goal(row, place));
    public void GlideTo(int row, float place = 0, double seconds = .4) => GlideTo(() => Goal(row, place), seconds, Ease.InOutQuad);

    /// <summary>The element that shows an item now; null while it is out of sight, or a row of another kind still stands in its place.</summary>
    public Element? RowFor(int item) => item < count ? rows.Find(r => r.Index == item && r.Element.ActiveSelf && r.Element.RowOf == templateOf(item))?.Element : null;

    /// <summary>Which item an element of a row, or anything in it, belongs to; -1 for strangers.</summary>
    public int ItemOf(Node part)
    {
        for (Node? node = part; node is not null; node = node.Parent)
            if (ReferenceEquals(node.Parent, this)) return rows.Find(r => ReferenceEquals(r.Element, node))?.Index ?? -1;
        return -1;
    }

    protected internal override IEnumerable<Element> InReadingOrder => rows.OrderBy(r => r.Index).Select(r => r.Element);

    float Goal(int row, float place)
    {
        if (heights.Count == 0) return 0;
        row = Math.Clamp(row, 0, heights.Count - 1); // new ones are measured with the next picture
        return heights.Top(row) - (View - heights[row]) * place;
    }

    protected override void Scrolling()
    {
        var (first, last) = Shown(Position);
        if (first < firstMade || last > lastMade) ArrangingInside();
    }

    (int First, int Last) Shown(float from) => (heights.At(from), heights.At(from + View));

    protected override SKSize MeasureContent(Painter painter, float roomX, float roomY) => new(roomX, (float)heights.Total);

    protected override float LayContent(Painter painter, SKRect area)
    {
        if (isCopy) DropCopiedRows();
        if (unmeasured) Estimate(painter, area);
        if (count == 0)
        {
            foreach (var row in rows) row.Element.SetActive(false);
            return 0;
        }
        // Rows turn out higher or lower than expected, so it may take another look until the view is full.
        for (var round = 0; round < 5; round++)
        {
            var (first, last) = Shown(Position);
            most = Math.Min(count, Math.Max(most, last - first + 1));
            first = Math.Max(0, Math.Min(first, count - most));
            if (!Show(painter, area, first, Math.Max(last, first + most - 1)) && round > 0) break;
        }
        foreach (var row in rows)
            if (row.Element.ActiveSelf)
                row.Element.Arrange(painter, SKRect.Create(area.Left, area.Top + heights.Top(row.Index), area.Width, heights[row.Index] - Gap));
        anchor = heights.At(Position);
        return (float)heights.Total - Gap;
    }

    /// <summary>Before a row was seen, it is taken to be as high as another of its template.</summary>
    void Estimate(Painter painter, SKRect area)
    {
        unmeasured = false;
        var (old, before) = (heights, templates);
        heights = new RowHeights(count);
        templates = new string[count];
        for (var i = 0; i < count; i++)
        {
            var template = templates[i] = templateOf(i);
            if (!usual.TryGetValue(template, out var height))
                usual[template] = height = Take(template, i).Element.Measure(painter, area.Width, area.Height).Height;
            heights.Set(i, i < before.Length && before[i] == template ? old[i] : height + Gap);
        }
    }

    /// <summary>Gives each of the items a row; true when a height came out different.</summary>
    bool Show(Painter painter, SKRect area, int first, int last)
    {
        var changed = false;
        (firstMade, lastMade) = (first, last);
        for (var i = first; i <= last; i++)
        {
            var template = templates[i];
            var row = rows.Find(r => r.Index == i && r.Element.RowOf == template && r.Element.ActiveSelf);
            if (row is null) row = Take(template, i, first, last);
            else if (row.Stale) Draw(row);
            var height = row.Element.Measure(painter, area.Width, area.Height).Height + Gap;
            if (Math.Abs(height - heights[i]) < .01f) continue;
            changed = true;
            var more = height - heights[i];
            heights.Set(i, height);
            if (i < anchor && anchor <= last) Shift(more); // what the player looks at stays where it is
        }
        foreach (var row in rows)
            if (row.Index < first || row.Index > last || row.Element.RowOf != templates[row.Index]) row.Element.SetActive(false);
        return changed;
    }

    /// <summary>A row that is out of sight, or a new one.</summary>
    Row Take(string template, int item, int first = 0, int last = -1)
    {
        var row = rows.Find(r => r.Element.RowOf == template && (r.Index < first || r.Index > last || !r.Element.ActiveSelf));
        if (row is null)
        {
            var element = (Source ?? throw new InvalidOperationException($"'{Path}' was not made from a layout")).Make(template);
            element.RowOf = template;
            rows.Add(row = new Row(element));
        }
        row.Index = item;
        Draw(row);
        row.Element.SetActive(true);
        if (row.Element.Parent is null) Add(row.Element);
        return row;
    }

    void Draw(Row row)
    {
        row.Stale = false;
        try
        {
            draw(row.Element, row.Index);
        }
        catch (Exception fault)
        {
            World.Report(fault, $"row {row.Index} of '{Path}'");
        }
    }

    protected override void Copied()
    {
        base.Copied();
        (rows, usual, isCopy) = ([], [], true);
    }

    /// <summary>The rows came along; the copy makes its own.</summary>
    void DropCopiedRows()
    {
        isCopy = false;
        foreach (var row in Elements.Where(e => e.RowOf != "").ToArray()) row.Destroy();
    }
}

/// <summary>The heights of many rows, with quick sums: where a row begins, and which one lies at a place.</summary>
sealed class RowHeights(int count)
{
    readonly double[] sums = new double[count + 1];
    readonly float[] heights = new float[count];

    public int Count => count;
    public double Total { get; private set; }
    public float this[int row] => heights[row];

    public void Set(int row, float height)
    {
        var more = height - heights[row];
        heights[row] = height;
        Total += more;
        for (var i = row + 1; i <= count; i += i & -i) sums[i] += more;
    }

    public float Top(int row)
    {
        var sum = 0.0;
        for (var i = row; i > 0; i -= i & -i) sum += sums[i];
        return (float)sum;
    }

    public int At(double place)
    {
        var row = 0;
        for (var step = (int)System.Numerics.BitOperations.RoundUpToPowerOf2((uint)count + 1); step > 0; step /= 2)
            if (row + step <= count && sums[row + step] <= place)
            {
                row += step;
                place -= sums[row];
            }
        return Math.Clamp(row, 0, Math.Max(0, count - 1));
    }
}
