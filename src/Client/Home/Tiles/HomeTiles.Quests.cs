namespace Vexillora.Client.Home;

/// <summary>Part of HomeTiles: a tile for each group of quests, and for each custom quest (whose texts the server sends).</summary>
public static partial class HomeTiles
{
    /// <summary>State of a completed quest, as the server numbers it.</summary>
    const int Ready = 2;

    /// <summary>Creates a tile for each custom quest (whose texts the server sends).</summary>
    static IEnumerable<Element> PutCustomQuests() => QuestsV2Manager.customQuestsData is { active: true } custom
        ? custom.items.Select(quest =>
        {
            var tile = CreateTile("customQuestScrollItem", () =>
            {
                QuestV2DescWindow.actItem = quest;
                OpenQuests("QuestDescWindowOnly");
            });
            tile.Need<AllQuestV2Icons>("AllQuestV2Icons").Draw(quest.icon, quest.state == Ready);
            tile.SetText("Text", QuestV2DescWindow.TextOrKey(quest.title));
            return tile;
        })
        : [];

    /// <summary>Creates a tile for each active group of quests, and one if the player can choose an optional quest.</summary>
    static IEnumerable<Element> PutQuestScrollItems()
    {
        if (QuestsV2Manager.questsData is null) yield break;
        if (QuestsV2Manager.tutorialQuestsData is { active: true } tutorial) yield return CreateGroupTile(tutorial, "header", OnTutorialQuestListItemClick);
        if (QuestsV2Manager.leagueQuestsData is { active: true } league) yield return CreateGroupTile(league, "league_title", OnLeagueQuestListItemClick);
        if (QuestsV2Manager.optionalQuestsData is { active: true } optional) yield return CreateOptionalQuestTile(optional);
        if (!Main.HasFlag(Main.MyDataFlags64.OPTIONAL_QUESTS_AVAILABLE)) yield break;
        var available = CreateTile("questScrollItem", OnOptionalQuestLoadingListItemClick, Named("optional_title"));
        Show(available, "QuestsV2ProgressTreasureChest", "ALERT");
        available.Need<QuestsV2ProgressTreasureChest>("QuestsV2ProgressTreasureChest").Draw();
        yield return available;
    }

    static Element CreateGroupTile(GroupQuestsData group, string name, Action click)
    {
        var tile = CreateTile("questScrollItem", click, Named(name));
        Show(tile, "QuestsV2ProgressTreasureChest", "QuestsV2_7Stars");
        tile.Need<QuestsV2ProgressTreasureChest>("QuestsV2ProgressTreasureChest").Draw();
        tile.Need<QuestsV2Stars>("QuestsV2_7Stars").Draw(group);
        return tile;
    }

    /// <summary>
    /// Creates the tile for the optional quest, which the player has chosen himself. The icon shows which level of the quest he has reached.
    /// </summary>
    static Element CreateOptionalQuestTile(GroupQuestsData group)
    {
        var quest = group.items[0];
        Action click = quest.levels.Count > 0 ? OnOptionalQuestListItemClick2 : OnOptionalQuestListItemClick;
        var tile = CreateTile("questScrollItem", click, Named("optional_title"));
        Show(tile, "AllQuestV2Icons");
        var icon = tile.Need<AllQuestV2Icons>("AllQuestV2Icons");
        if (quest.levels.FindLast(level => quest.value >= level.target) is { } reached) icon.Draw(quest.IconOf(reached.level), false);
        else icon.Draw(quest.name, quest.state == Ready);
        return tile;
    }

    /// <summary>Returns the title of a quest tile, as a value for the tile's template.</summary>
    /// <param name="group">
    /// "header" for tutorial quests, "league_title" for quests of the league (the better players), or "optional_title" for a quest that the player
    /// chooses.
    /// </param>
    static Dictionary<string, string> Named(string group) => new() { ["text"] = "@qv2_pselector_" + group };

    /// <summary>
    /// Shows these parts of a quest tile, and hides all others. A tile has a chest ("QuestsV2ProgressTreasureChest"), an icon ("AllQuestV2Icons"),
    /// stars ("QuestsV2_7Stars") and a badge ("ALERT").
    /// </summary>
    static void Show(Element tile, params ReadOnlySpan<string> parts)
    {
        foreach (var part in (string[])["QuestsV2ProgressTreasureChest", "AllQuestV2Icons", "QuestsV2_7Stars", "ALERT"]) tile.Show(part, parts.Contains(part));
    }

    static void OnTutorialQuestListItemClick() => OpenHub("tutorial");
    static void OnLeagueQuestListItemClick() => OpenHub("league");
    static void OnOptionalQuestListItemClick() => OpenHub("optional");

    /// <summary>Opens the quest screen with a group of quests: "tutorial", "league" or "optional".</summary>
    static void OpenHub(string group)
    {
        QuestsV2.questHubSelected = group;
        OpenQuests("QuestHub");
    }

    static void OpenQuests(string page)
    {
        QuestsV2Manager.LoadAndDraw(SceneMode.OnTop, page);
        SoundManager.Play(SoundManager.instance.clickListSound);
    }

    /// <summary>Opens the window with the levels of the player's optional quest, and his progress.</summary>
    static void OnOptionalQuestListItemClick2()
    {
        Main.DrawEventWindow("OptionalQuestWindow");
        SoundManager.Play(SoundManager.instance.clickListSound);
    }

    /// <summary>Requests the optional quests that the player can choose from.</summary>
    static void OnOptionalQuestLoadingListItemClick()
    {
        QuestsV2.RequestOffer();
        CoopUtil.DisableButtons();
        SoundManager.Play(SoundManager.instance.clickListSound);
    }
}
