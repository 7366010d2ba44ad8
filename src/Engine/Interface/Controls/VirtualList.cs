using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>
/// A scrolling list that creates only the visible rows, and reuses them for other items. The function that draws a row must therefore set
/// everything that can differ between items.
/// </summary>
public class VirtualList(string name = "") : ScrollArea(name)
{
    sealed class Row(Element element)
    {
        public readonly Element Element = element;
        public int Index;
        public bool IsStale;
    }

    List<Row> rows = [];
    RowHeights heights = new(0);
    string[] templates = [];

    /// <summary>Estimated height of a row, by the name of its template.</summary>
    Dictionary<string, float> typicalHeights = [];
    Func<int, string> templateOf = _ => "";
    Action<Element, int> draw = (_, _) => { };

    /// <summary>
    /// "maxVisibleRows" is the greatest number of rows that were visible at a time. The items from "firstShown" to "lastShown" have a row at present.
    /// </summary>
    int count, topRow, maxVisibleRows, firstShown, lastShown;

    /// <summary>
    /// "mustEstimate" is set if the heights of new rows aren't known yet, "isCopy" if the list still contains rows that were copied from another
    /// list.
    /// </summary>
    bool mustEstimate, isCopy;

    public int Count => count;

    /// <summary>Index of the topmost visible row.</summary>
    public int FirstRow => heights.FindRow(Position);

    /// <summary>
    /// Replaces the items of the list, and keeps the scroll position if possible. Each visible item gets a row made from the template, which "draw"
    /// fills.
    /// </summary>
    public void Fill<T>(string template, IReadOnlyList<T> items, Action<Element, T> draw) => Fill(items, _ => template, draw);

    /// <summary>
    /// Replaces the items of the list. For each item, "template" returns the name of the template for its row, and "draw" fills the row.
    /// </summary>
    public void Fill<T>(IReadOnlyList<T> items, Func<T, string> template, Action<Element, T> draw)
    {
        templateOf = i => template(items[i]);
        this.draw = (row, i) => draw(row, items[i]);
        count = items.Count;
        mustEstimate = true;
        maxVisibleRows = 0;
        Refresh();
    }

    /// <summary>Updates the visible rows with the current data of their items.</summary>
    public void Refresh()
    {
        foreach (var row in rows) row.IsStale = true;
        InvalidateChildLayout();
    }

    /// <summary>Removes the first rows; the visible rows stay where they are. Afterwards, call Fill() with the remaining items.</summary>
    public void RemoveFirst(int removed)
    {
        removed = Math.Min(removed, heights.Count);
        if (removed <= 0) return;
        ShiftBy(-heights.Top(removed));
        var old = heights;
        var remainingRows = heights.Count - removed;
        heights = new RowHeights(remainingRows);
        for (var i = 0; i < remainingRows; i++) heights.Set(i, old[i + removed]);
        templates = templates[removed..];
        foreach (var row in rows) row.Index -= removed;
        topRow = Math.Max(0, topRow - removed);
    }

    public void JumpTo(int row, float alignment = 0) => JumpWhenArranged(() => FindRowPosition(row, alignment));
    public void ScrollTo(int row, float alignment = 0, double seconds = .4) => ScrollTo(() => FindRowPosition(row, alignment), seconds, Ease.InOutQuad);

    /// <summary>Returns the row that shows an item at present, or null if there is none because the item is out of sight.</summary>
    public Element? RowFor(int item)
    {
        if (item >= count) return null;
        return rows.Find(r => r.Index == item && r.Element.ActiveSelf && r.Element.RowTemplate == templateOf(item))?.Element;
    }

    /// <summary>Returns the index of the item whose row contains an element; -1 if the element is in no row.</summary>
    public int ItemOf(Node part)
    {
        for (Node? node = part; node is not null; node = node.Parent)
            if (ReferenceEquals(node.Parent, this)) return rows.Find(r => ReferenceEquals(r.Element, node))?.Index ?? -1;
        return -1;
    }

    protected internal override IEnumerable<Element> TabOrder => rows.OrderBy(r => r.Index).Select(r => r.Element);

    float FindRowPosition(int row, float alignment)
    {
        if (heights.Count == 0) return 0;
        row = Math.Clamp(row, 0, heights.Count - 1); // heights of new rows are known only in the next frame
        return heights.Top(row) - (VisibleLength - heights[row]) * alignment;
    }

    protected override void OnScrolled()
    {
        var (first, last) = FindVisibleRows(Position);
        if (first < firstShown || last > lastShown) InvalidateChildLayout();
    }

    (int First, int Last) FindVisibleRows(float from) => (heights.FindRow(from), heights.FindRow(from + VisibleLength));

    protected override SKSize MeasureContent(Painter painter, float availableWidth, float availableHeight) => new(availableWidth, (float)heights.Total);

    protected override float ArrangeScrolledContent(Painter painter, SKRect area)
    {
        if (isCopy) DropCopiedRows();
        if (mustEstimate) EstimateHeights(painter, area);
        if (count == 0)
        {
            foreach (var row in rows) row.Element.SetActive(false);
            return 0;
        }
        // Heights can differ from their estimates, so it may take several rounds to fill the view.
        for (var round = 0; round < 5; round++)
        {
            var (first, last) = FindVisibleRows(Position);
            maxVisibleRows = Math.Min(count, Math.Max(maxVisibleRows, last - first + 1));
            first = Math.Max(0, Math.Min(first, count - maxVisibleRows));
            var hasChanged = UpdateRows(painter, area, first, Math.Max(last, first + maxVisibleRows - 1));
            if (!hasChanged && round > 0) break;
        }
        foreach (var row in rows)
            if (row.Element.ActiveSelf)
                row.Element.Arrange(painter, SKRect.Create(area.Left, area.Top + heights.Top(row.Index), area.Width, heights[row.Index] - Gap));
        topRow = heights.FindRow(Position);
        return (float)heights.Total - Gap;
    }

    /// <summary>Estimates the heights of rows that weren't shown yet. Each is taken to be as high as another row with the same template.</summary>
    void EstimateHeights(Painter painter, SKRect area)
    {
        mustEstimate = false;
        var (old, before) = (heights, templates);
        heights = new RowHeights(count);
        templates = new string[count];
        for (var i = 0; i < count; i++)
        {
            var template = templateOf(i);
            templates[i] = template;
            if (!typicalHeights.TryGetValue(template, out var height))
            {
                height = GetFreeRow(template, i).Element.Measure(painter, area.Width, area.Height).Height;
                typicalHeights[template] = height;
            }
            var isKnown = i < before.Length && before[i] == template;
            heights.Set(i, isKnown ? old[i] : height + Gap);
        }
    }

    /// <summary>
    /// Shows the items from <paramref name="first"/> to <paramref name="last"/> in rows. Returns true if the height of a row differs from its
    /// estimated height.
    /// </summary>
    bool UpdateRows(Painter painter, SKRect area, int first, int last)
    {
        var changed = false;
        (firstShown, lastShown) = (first, last);
        for (var i = first; i <= last; i++)
        {
            var template = templates[i];
            var row = rows.Find(r => r.Index == i && r.Element.RowTemplate == template && r.Element.ActiveSelf);
            if (row is null) row = GetFreeRow(template, i, first, last);
            else if (row.IsStale) Draw(row);
            var height = row.Element.Measure(painter, area.Width, area.Height).Height + Gap;
            if (Math.Abs(height - heights[i]) < .01f) continue;
            changed = true;
            var difference = height - heights[i];
            heights.Set(i, height);
            if (i < topRow && topRow <= last) ShiftBy(difference); // keeps visible rows in place when one above them changes its height
        }
        foreach (var row in rows)
            if (row.Index < first || row.Index > last || row.Element.RowTemplate != templates[row.Index]) row.Element.SetActive(false);
        return changed;
    }

    /// <summary>Shows an item in a row that is no longer needed, or in a new one if there is none with this template.</summary>
    /// <param name="first">First of the items whose rows are still needed.</param>
    /// <param name="last">Last of the items whose rows are still needed. By default, all rows can be reused.</param>
    Row GetFreeRow(string template, int item, int first = 0, int last = -1)
    {
        var row = rows.Find(r => r.Element.RowTemplate == template && IsFree(r));
        if (row is null)
        {
            var source = Source ?? throw new InvalidOperationException($"'{Path}' was not made from a layout");
            var element = source.Make(template);
            element.RowTemplate = template;
            row = new Row(element);
            rows.Add(row);
        }
        row.Index = item;
        Draw(row);
        row.Element.SetActive(true);
        if (row.Element.Parent is null) Add(row.Element);
        return row;

        bool IsFree(Row r) => r.Index < first || r.Index > last || !r.Element.ActiveSelf;
    }

    void Draw(Row row)
    {
        row.IsStale = false;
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
        rows = [];
        typicalHeights = [];
        isCopy = true;
    }

    /// <summary>Removes the rows that were copied together with the list, because the copy creates its own.</summary>
    void DropCopiedRows()
    {
        isCopy = false;
        foreach (var row in Elements.Where(e => e.RowTemplate != "").ToArray()) row.Destroy();
    }
}

/// <summary>Heights of many rows in a Fenwick tree, which quickly finds the position of a row and the row at a position.</summary>
sealed class RowHeights(int count)
{
    readonly double[] sums = new double[count + 1];
    readonly float[] heights = new float[count];

    public int Count => count;
    public double Total { get; private set; }
    public float this[int row] => heights[row];

    public void Set(int row, float height)
    {
        var difference = height - heights[row];
        heights[row] = height;
        Total += difference;
        for (var i = row + 1; i <= count; i += i & -i) sums[i] += difference;
    }

    public float Top(int row)
    {
        var sum = 0.0;
        for (var i = row; i > 0; i -= i & -i) sum += sums[i];
        return (float)sum;
    }

    public int FindRow(double position)
    {
        var row = 0;
        for (var step = (int)System.Numerics.BitOperations.RoundUpToPowerOf2((uint)count + 1); step > 0; step /= 2)
            if (row + step <= count && sums[row + step] <= position)
            {
                row += step;
                position -= sums[row];
            }
        return Math.Clamp(row, 0, Math.Max(0, count - 1));
    }
}
