using Vexillora.Client.Library;

namespace Vexillora.Areas.Tests;

/// <summary>Tests the question library, with the real client and server.</summary>
public class LibraryEveningTests
{
    const string Written = "which animal guards the gate of our tin castle", Better = "Which animal guards the gate of our tin castle?";
    const int Topic = 3;

    /// <summary>Restarts the client and logs in as another registered player.</summary>
    static void SitDown(Evening evening, string name)
    {
        Storage.Settings.Delete("loginAuth");
        evening.End();
        evening.Begin();
        evening.Until("AccountManagement");
        Storage.Settings.Set("tos", "ok");
        AccountManagement_helper.ACC_SendExcitingEmailLogin(name + "@example.org", "Secret123");
        evening.Until(() => Main.clientState == "CLIENT_READY" && evening.Screen == "HomeScene" && Main.myData["name"] == name, name + "’s home");
        evening.Wait(1); // until the scene transition has ended
    }

    static void Go(Evening evening, string scene)
    {
        Main.ChangeScene(scene);
        evening.Until(scene);
    }

    [Fact]
    public void A_question_goes_from_its_writer_through_other_hands_into_a_strangers_match()
    {
        using var evening = new Evening();
        foreach (var name in (string[])["Marianne", "Gwendolyn", "Leopold"])
            evening.Order($$$"""{"do":"register","name":"{{{name}}}","email":"{{{name}}}@example.org","password":"Secret123","like":"reader","set":{"Trials":[],"QuestsDone":[{{{string.Join(',', Enumerable.Range(1, 500))}}}]}}""");

        // Marianne writes a question with a mistake.
        SitDown(evening, "Marianne");
        Go(evening, "Library_new_question");
        evening.Click("MCQ_BTN");
        evening.Type("QUESTION_BTN/Text", Written);
        foreach (var (number, answer) in ((int, string)[])[(1, "The tin dog"), (2, "The cat"), (3, "The owl"), (4, "The king")]) evening.Type($"ANSWER_BTN_{number}/Text", answer);
        evening.Click("mcqThemeButton");
        evening.Click(element => element.Argument == "pub", "for everybody");
        evening.Click(element => element.Argument == "ok", "OK");
        evening.Click($"statBtns/STAT{Topic}");
        evening.Click(element => element.Name == "okBtn" && element.Above<Library_dialog_error_theme>() is not null, "OK");
        evening.Click("OK_BTN");
        evening.Answer("library_newq_save_alert");
        evening.Answer("Library_command_text3");
        evening.Until("Library_stat");
        evening.Order("""{"do":"clock","ahead":350}"""); // meanwhile three computer players look for duplicates

        // Gwendolyn answers the question in the library's quiz, votes that it could be better, and improves it.
        SitDown(evening, "Gwendolyn");
        Go(evening, "Library_mini_quiz");
        evening.Click("startPage/GO_BTN");
        Assert.Equal(Written, Library_helper.qTestData["old"]["question"]);
        evening.Click("mcqAnswer1Btn");
        evening.Click("notGoodBtn");
        evening.Click("LIKE_BTN");
        evening.Answer("library_miniquiz_send_save");
        evening.Wait(.1); // the message appears before the server has the answer
        evening.Order("""{"do":"company"}""");
        evening.Order("""{"do":"player","userid":$me,"set":{"Library":{"Review":0,"LastReview":"reading"}}}"""); // her next task is an improvement
        evening.Wait(.5);
        Go(evening, "Library_question_mark_vote");
        evening.Until(() => Library_helper.qMarkData["old"]["question"] == Written, "the same question");
        evening.Type("newQuestionBtn/Text", Better);
        evening.Type("commentBtn", "It begins like a sentence now.");
        evening.Click("Toggle_newgood");
        evening.Click("commandPaneliFixIt/OK_BTN");
        evening.Answer("library_qmark_save_alert");
        evening.Answer("Library_command_text2");
        evening.Order("""{"do":"company"}""");

        SitDown(evening, "Leopold");
        evening.Order($$"""{"do":"match","userid":$me,"gametype":33,"topics":{{1 << (Topic - 1)}} }""");
        evening.Until(() => evening.Screen == Main.MatchScene && GameEngineV2Main.gameData is not null, "the match");
        evening.Play(() => GameEngineV2Main.gameData?.question?.question == Better);

        SitDown(evening, "Marianne");
        Go(evening, "Library_stat");
        evening.Until(() => evening.Reads("library_stat_send_2"), "what became of her question");
        Assert.Contains(evening.Texts, text => text.Contains(Better));
    }

    /// <summary>After a power cut an unfinished question must still be there, except for what was typed in the last seconds.</summary>
    [Fact]
    public void A_killed_game_costs_no_more_than_the_last_words()
    {
        using var evening = new Evening();
        evening.Order("""{"do":"account","userid":$me,"set":{"IsGuest":false}}""");
        evening.Order("""{"do":"player","userid":$me,"like":"reader","set":{"Trials":[]}}""");
        Go(evening, "Library_new_question");
        evening.Click("MCQ_BTN");
        evening.Type("QUESTION_BTN/Text", "Which king had three");
        evening.Type("ANSWER_BTN_1/Text", "The tin one");
        evening.Wait(3);
        evening.Order("""{"do":"account","userid":$me,"set":{"IsGuest":true}}"""); // so that the client's stored guest login still works
        var settings = Path.Combine(evening.ClientFolder, "settings.json");
        var left = File.ReadAllText(settings);
        evening.End();
        File.WriteAllText(settings, left); // undoes what the regular end has written
        evening.Begin();
        evening.Until(() => Main.clientState == "CLIENT_READY" && evening.Screen == "HomeScene", "home");
        evening.Wait(1);
        Go(evening, "Library_new_question");
        Assert.Equal(("Which king had three", "The tin one"), (evening.Shown<TextField>("QUESTION_BTN/Text").Value, evening.Shown<TextField>("ANSWER_BTN_1/Text").Value));
    }

    /// <summary>Players minimise the window to look something up. Their unfinished question must be kept.</summary>
    [Fact]
    public void Neither_a_minimised_window_nor_a_lost_line_costs_a_text()
    {
        using var evening = new Evening();
        evening.Order("""{"do":"account","userid":$me,"set":{"IsGuest":false}}""");
        evening.Order("""{"do":"player","userid":$me,"like":"reader","set":{"Trials":[]}}""");
        Go(evening, "Library_new_question");
        evening.Click("GUESS_BTN");
        evening.Type("QUESTION_BTN/Text", "How many scales has");
        evening.Order("""{"do":"account","userid":$me,"set":{"IsGuest":true}}"""); // so that the client's stored guest login still works
        foreach (var trouble in (Action[])[Minimise, evening.LoseConnection])
        {
            trouble();
            evening.Until(() => Main.clientState == "CLIENT_READY" && evening.Screen != "WaitingScene", "the game again");
            evening.Wait(1);
            Go(evening, "Library_new_question");
            Assert.Equal("How many scales has", evening.Shown<TextField>("QUESTION_BTN/Text").Value);
        }

        void Minimise()
        {
            Main.instance.OnApplicationPause(true);
            evening.Until("WaitingScene");
            Main.instance.OnApplicationPause(false);
        }
    }
}
