namespace Vexillora.Client.Home;

/// <summary>What the player has reached, and what asks for him.</summary>
public static partial class HomeTiles
{
    /// <summary>A good match came too late to count; until midnight it may take the place of another one.</summary>
    static IEnumerable<Element> PutSavePoints()
    {
        if (Main.myData["scores"]["daily_season_offer"].Int > 0) yield return Tile("savePointsScrollItem", OnSavePointsListItemClick);
    }

    static void OnSavePointsListItemClick()
    {
        if (Main.myData["scores"]["daily_season_offer"].Int > 0) Main.ChangeScene("SavePointsScene");
    }

    /// <summary>Reminds guests that an account keeps their castle.</summary>
    static IEnumerable<Element> PutWolforderAlert()
    {
        if (AccountManagement_helper.GetMyAccountRank() == "fox") yield return Tile("wolforderAlertScrollItem", Main.DrawWolforderAlertWindow);
    }

    /// <summary>Questions wait to be tried out, or to be compared.</summary>
    static IEnumerable<Element> PutLibraryItems()
    {
        if (Main.myData["question_testing"] != 0 && Exists("Library_mini_quiz"))
            yield return Tile("libraryScrollViewItem", () => Open("library_question_testing"), new() { ["text"] = "@library_stat_l5", ["icon"] = "quill" });
        if (Main.myData["question_rating"] != 0 && Exists("Library_question_rating"))
            yield return Tile("libraryScrollViewItem", () => Open("library_question_rating"), new() { ["text"] = "@library_stat_l7", ["icon"] = "scales" });
    }
}
