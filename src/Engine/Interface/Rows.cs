namespace Vexillora.Engine;

/// <summary>Methods that fill lists and other elements with rows made from a template, and change the parts of an element.</summary>
public static class Rows
{
    /// <summary>Gives a row, column, grid or list one child for each item, made from a template.</summary>
    /// <param name="template">Name of the template in the element's layout file.</param>
    /// <param name="draw">Shows an item in its child. Children are reused, so this must set everything that can differ.</param>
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
