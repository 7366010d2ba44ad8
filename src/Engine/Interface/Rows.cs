namespace Vexillora.Engine;

/// <summary>Methods that fill lists and other elements with rows made from a template, and change parts of a row.</summary>
public static class Rows
{
    /// <summary>
    /// Gives a row, column or grid one child for each item, made from a template. Children that are there already are used
    /// again, so "draw" must set everything that can differ.
    /// </summary>
    public static void Fill<T>(this Element container, string template, IReadOnlyList<T> items, Action<Element, T> draw)
    {
        if (container is VirtualList list)
        {
            list.Fill(template, items, draw);
            return;
        }
        var source = container.Source ?? throw new InvalidOperationException($"'{container.Path}' was not made from a layout");
        var rows = container.Elements.Where(e => e.RowTemplate == template).ToList();
        for (var i = 0; i < Math.Max(items.Count, rows.Count); i++)
        {
            if (i >= items.Count)
            {
                rows[i].Destroy();
                continue;
            }
            var isNew = i >= rows.Count;
            var row = isNew ? source.Make(template) : rows[i];
            row.RowTemplate = template;
            draw(row, items[i]);
            if (isNew) container.Add(row);
        }
    }

    /// <summary>Sets the text of a <see cref="Text"/> below this node, found by its name or path. Throws an exception if there is none.</summary>
    public static void SetText(this Node node, string path, string text) => node.Need<Text>(path).Value = text;

    public static void Show(this Node node, string path, bool shown) => node.Need<Node>(path).SetActive(shown);
}
