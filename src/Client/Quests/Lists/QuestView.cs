namespace Vexillora.Client.Quests;

/// <summary>Lists the player's quests in random order. The first three rows expand one after the other, so that the player reads each of them once.</summary>
[DeveloperScreen]
public sealed class QuestView : Component
{
    const float Opened = 150, Closed = 57, Readable = 130, Turn = 5, Round = 15;
    const int Turning = 3;

    public JsonValue items_data = JsonValue.Missing;

    /// <summary>Seconds since the first row began to expand in the current round.</summary>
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
        if (timer > Round) timer = 0;
        foreach (var (k, row) in Rows.Take(Turning).Index())
        {
            var aim = timer > Turn * k && timer < Turn * (k + 1) ? Opened : Closed;
            var height = row.Height.Units + (aim - row.Height.Units) * .3f;
            row.Height = Math.Abs(aim - height) < .5f ? aim : height;
            row.Show("openedPanel", height > Readable);
        }
    }

    public void OnOpenClick(int row) => timer = Turn * row;

    public static T[] Shuffle<T>(T[] list)
    {
        Random.Shared.Shuffle(list);
        return list;
    }
}
