using System.Numerics;
using Vexillora.Client.Places.Yard;

namespace Vexillora.Client.Quests;

/// <summary>Developer screen that lists the player's quests by category, with the task and the reward of the selected quest.</summary>
[DeveloperScreen]
public sealed class MissionListScene : Component
{
    VexlToggleGroup toggleGroup = null!;
    VirtualList scroll = null!;
    AllCardsLayout cards = null!;
    Text text = null!, questTitle = null!;
    /// <summary>The player's castle yard, in which objects represent his quests.</summary>
    CastleInner box { get; set; } = null!;

    JsonValue[] actItems = [];

    /// <summary>Index of the visible category in <see cref="QuestPrefab.categories"/>; 0 for all quests.</summary>
    public int category;

    /// <summary>Index of the selected quest in the list; -1 if the list is empty.</summary>
    public int selected;

    /// <summary>Replaces the player's quests with sample quests, for developers who open the screen without a server.</summary>
    static void Sample() => Main.ChangeMyData("quests", JsonValue.Parse("""
        {"items":[{"name":"play10","counter":4,"target":10},{"name":"get14stars","counter":15,"target":14},{"name":"questionboost","bits":true,"counter":13,"target":5},
        {"name":"comeback","counter":0,"target":1},{"name":"wolforder","counter":1,"target":1},{"name":"joinclan30","counter":-1,"target":1},{"name":"tourtop3","counter":0,"target":0}]}
        """));

    protected override void Created()
    {
        var yard = Node.Add(new Node3D("castle_3d"));
        var stage = yard.Add<YardStage>();
        box = yard.Add<CastleInner>();
        stage.Camera.Position -= new Vector3(2.15f, 0, 0); // the soldier stands between the panels
        toggleGroup.toggle = true;
    }

    protected override void FirstFrame()
    {
        Fill();
        toggleGroup.Draw(toggleGroup.allChildren[0]);
        DrawDetails();
        box.DrawMyCastle();
        box.Node.Get<YardStage>()!.Soldier.DrawMine();
    }

    void Fill()
    {
        actItems = [.. Main.myData["quests"]["items"].Where(quest => category == 0 || QuestPrefab.categories[category].Contains(quest["name"].Text))];
        if (actItems.Length == 0) selected = -1;
        scroll.Fill("questrow", actItems, (row, quest) =>
        {
            var index = Array.IndexOf(actItems, quest);
            row.Show("selection", index == selected);
            row.Get<QuestPrefab>()!.Draw(quest);
            row.GetOrAdd<Button>().OnClick(() =>
            {
                Main.TraceLog(quest["name"].Text);
                selected = index;
                DrawDetails();
                Fill();
            });
        });
    }

    void DrawDetails()
    {
        var (name, target) = selected < 0 ? ("", 0) : (actItems[selected]["name"].Text, actItems[selected]["target"].Int);
        questTitle.Value = name == "" ? "" : QuestPrefab.GetTitle(name, target);
        text.Value = name == "" ? "" : QuestPrefab.GetDescription(name, target);
        cards.Draw(QuestPrefab.rewards.GetValueOrDefault(name, ""), true, false);
    }

    void OnButtonClick(int category)
    {
        this.category = category;
        selected = 0;
        toggleGroup.Draw(toggleGroup.allChildren[category]);
        Fill();
        DrawDetails();
        SoundManager.Play(SoundManager.instance.clickListSound);
    }

    protected override void Destroyed() => CancelCalls();
}
