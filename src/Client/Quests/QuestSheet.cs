namespace Vexillora.Client.Quests;

/// <summary>Developer screen that shows all quest icons side by side in a small size, to check that no two look alike.</summary>
[DeveloperScreen]
public sealed class QuestSheet : Component
{
    const string Folder = "quests/";

    Element icons = null!;
    QuestsV2ProgressTreasureChest chest = null!;
    QuestsV2Stars stars = null!;

    protected override void Created()
    {
        var names = GameClient.Interface.Painter.Icons.Names.Where(name => name.StartsWith(Folder, StringComparison.Ordinal)).Select(name => name[Folder.Length..]);
        icons.Fill("one", [.. names], (row, name) => row.Need<AllQuestV2Icons>("icon").Draw(name, false));
        chest.Draw();
        stars.Draw(QuestsV2Manager.generalQuestsData);
    }
}
