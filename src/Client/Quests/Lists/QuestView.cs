namespace Vexillora.Client.Quests;

/// <summary>Developer screen that lists the player's quests in random order. The first three rows expand one after the other.</summary>
[DeveloperScreen]
public sealed class QuestView : Component
{
    /// <summary>Heights of an expanded row and of any other row, in layout units.</summary>
    const float OpenHeight = 150, ClosedHeight = 57;

    /// <summary>Height from which an expanding row shows its text, in layout units.</summary>
    const float TextHeight = 130;

    /// <summary>Seconds for which each row stays expanded.</summary>
    const float SecondsPerRow = 5;

    /// <summary>Duration in seconds of a cycle in which the first three rows of the list expand one after the other.</summary>
    const float SecondsPerRound = 15;

    /// <summary>Number of quests at the top of the list whose rows expand one after the other. All other rows stay closed.</summary>
    const int ExpandingRows = 3;

    public JsonValue items_data = JsonValue.Missing;

    /// <summary>Seconds since the current cycle began. In each cycle, the first three rows of the list expand one after the other.</summary>
    public float timer = -1;

    Element rows = null!;

    Element[] Rows => [.. rows.Elements];

    protected override void FirstFrame()
    {
        items_data = JsonValue.Array([.. Shuffle([.. Main.myData["quests"]["items"]])]);
        foreach (var (i, row) in Rows.Index())
        {
            row.SetActive(i < items_data.Count);
            if (i < items_data.Count) row.Get<QuestPrefab>()!.Draw(items_data[i]);
        }
    }

    protected override void Frame()
    {
        timer += World.FrameTime;
        if (timer > SecondsPerRound) timer = 0;
        foreach (var (k, row) in Rows.Take(ExpandingRows).Index())
        {
            var targetHeight = timer > SecondsPerRow * k && timer < SecondsPerRow * (k + 1) ? OpenHeight : ClosedHeight;
            var height = row.Height.Units + (targetHeight - row.Height.Units) * .3f;
            row.Height = Math.Abs(targetHeight - height) < .5f ? targetHeight : height;
            row.Show("openedPanel", height > TextHeight);
        }
    }

    /// <summary>
    /// Expands the clicked row if it is one of the first three (0 to 2), otherwise the first row. After five seconds, the next row expands instead.
    /// </summary>
    public void OnOpenClick(int row) => timer = SecondsPerRow * row;

    public static T[] Shuffle<T>(T[] list)
    {
        Random.Shared.Shuffle(list);
        return list;
    }
}
