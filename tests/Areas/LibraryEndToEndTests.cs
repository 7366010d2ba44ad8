using Vexillora.Client.Library;

namespace Vexillora.Areas.Tests;

/// <summary>Tests the question library, with the real client and server.</summary>
public class LibraryEndToEndTests
{
    const string Written = "which animal guards the gate of our tin castle", Better = "Which animal guards the gate of our tin castle?";
    const int Topic = 3;

    /// <summary>Restarts the client and logs in as another registered player.</summary>
    static void RestartAs(GameSession session, string name)
    {
        Storage.Settings.Delete("loginAuth");
        session.CloseClient();
        session.StartClient();
        session.WaitUntil("AccountManagement");
        Storage.Settings.Set("tos", "ok");
        AccountManagement_helper.ACC_SendExcitingEmailLogin(name + "@example.org", "Secret123");
        session.WaitUntil(() => Main.clientState == "CLIENT_READY" && session.Screen == "HomeScene" && Main.myData["name"] == name, name + "’s home");
        session.Wait(1); // until the scene transition has ended
    }

    static void Go(GameSession session, string scene)
    {
        Main.ChangeScene(scene);
        session.WaitUntil(scene);
    }

    [Fact]
    public void A_question_is_written_reviewed_by_others_and_asked_in_a_match()
    {
        using var session = new GameSession();
        foreach (var name in (string[])["Marianne", "Gwendolyn", "Leopold"])
            session.RunTestOrder($$$"""{"do":"register","name":"{{{name}}}","email":"{{{name}}}@example.org","password":"Secret123","like":"reader","set":{"Trials":[],"QuestsDone":[{{{string.Join(',', Enumerable.Range(1, 500))}}}]}}""");

        // Marianne writes a question with a mistake.
        RestartAs(session, "Marianne");
        Go(session, "Library_new_question");
        session.Click("MCQ_BTN");
        session.Type("QUESTION_BTN/Text", Written);
        foreach (var (number, answer) in ((int, string)[])[(1, "The tin dog"), (2, "The cat"), (3, "The owl"), (4, "The king")]) session.Type($"ANSWER_BTN_{number}/Text", answer);
        session.Click("mcqThemeButton");
        session.Click(element => element.Argument == "pub", "for everybody");
        session.Click(element => element.Argument == "ok", "OK");
        session.Click($"statBtns/STAT{Topic}");
        session.Click(element => element.Name == "okBtn" && element.FindAbove<Library_dialog_error_theme>() is not null, "OK");
        session.Click("OK_BTN");
        session.AnswerMessageBox("library_newq_save_alert");
        session.AnswerMessageBox("Library_command_text3");
        session.WaitUntil("Library_stat");
        session.RunTestOrder("""{"do":"clock","ahead":350}"""); // meanwhile three computer players look for duplicates

        // Gwendolyn answers the question in the library's quiz, votes that it could be better, and improves it.
        RestartAs(session, "Gwendolyn");
        Go(session, "Library_mini_quiz");
        session.Click("startPage/GO_BTN");
        Assert.Equal(Written, Library_helper.qTestData["old"]["question"]);
        session.Click("mcqAnswer1Btn");
        session.Click("notGoodBtn");
        session.Click("LIKE_BTN");
        session.AnswerMessageBox("library_miniquiz_send_save");
        session.Wait(.1); // the message appears before the server has the answer
        session.RunTestOrder("""{"do":"company"}""");
        session.RunTestOrder("""{"do":"player","userid":$me,"set":{"Library":{"Review":0,"LastReview":"reading"}}}"""); // so that Gwendolyn is asked to improve a question next
        session.Wait(.5);
        Go(session, "Library_question_mark_vote");
        session.WaitUntil(() => Library_helper.qMarkData["old"]["question"] == Written, "the same question");
        session.Type("newQuestionBtn/Text", Better);
        session.Type("commentBtn", "It begins like a sentence now.");
        session.Click("Toggle_newgood");
        session.Click("commandPaneliFixIt/OK_BTN");
        session.AnswerMessageBox("library_qmark_save_alert");
        session.AnswerMessageBox("Library_command_text2");
        session.RunTestOrder("""{"do":"company"}""");

        RestartAs(session, "Leopold");
        session.RunTestOrder($$"""{"do":"match","userid":$me,"gametype":33,"topics":{{1 << (Topic - 1)}} }""");
        session.WaitUntil(() => session.Screen == Main.MatchScene && GameEngineV2Main.gameData is not null, "the match");
        session.Play(() => GameEngineV2Main.gameData?.question?.question == Better);

        RestartAs(session, "Marianne");
        Go(session, "Library_stat");
        session.WaitUntil(() => session.IsTextShown("library_stat_send_2"), "what became of her question");
        Assert.Contains(session.Texts, text => text.Contains(Better));
    }

    /// <summary>After a power cut an unfinished question must still be there, except for what was typed in the last seconds.</summary>
    [Fact]
    public void A_crash_loses_only_the_last_seconds_of_an_unfinished_question()
    {
        using var session = new GameSession();
        session.RunTestOrder("""{"do":"account","userid":$me,"set":{"IsGuest":false}}""");
        session.RunTestOrder("""{"do":"player","userid":$me,"like":"reader","set":{"Trials":[]}}""");
        Go(session, "Library_new_question");
        session.Click("MCQ_BTN");
        session.Type("QUESTION_BTN/Text", "Which king had three");
        session.Type("ANSWER_BTN_1/Text", "The tin one");
        session.Wait(3);
        session.RunTestOrder("""{"do":"account","userid":$me,"set":{"IsGuest":true}}"""); // so that the client's stored guest login still works
        var settings = Path.Combine(session.ClientFolder, "settings.json");
        var left = File.ReadAllText(settings);
        session.CloseClient();
        File.WriteAllText(settings, left); // a crash wouldn't have saved what the client writes when it is closed
        session.StartClient();
        session.WaitUntil(() => Main.clientState == "CLIENT_READY" && session.Screen == "HomeScene", "home");
        session.Wait(1);
        Go(session, "Library_new_question");
        Assert.Equal(("Which king had three", "The tin one"), (session.GetShown<TextField>("QUESTION_BTN/Text").Value, session.GetShown<TextField>("ANSWER_BTN_1/Text").Value));
    }

    /// <summary>Players minimise the window to look something up. Their unfinished question must be kept.</summary>
    [Fact]
    public void An_unfinished_question_survives_minimising_and_a_reconnect()
    {
        using var session = new GameSession();
        session.RunTestOrder("""{"do":"account","userid":$me,"set":{"IsGuest":false}}""");
        session.RunTestOrder("""{"do":"player","userid":$me,"like":"reader","set":{"Trials":[]}}""");
        Go(session, "Library_new_question");
        session.Click("GUESS_BTN");
        session.Type("QUESTION_BTN/Text", "How many scales has");
        session.RunTestOrder("""{"do":"account","userid":$me,"set":{"IsGuest":true}}"""); // so that the client's stored guest login still works
        foreach (var trouble in (Action[])[Minimise, session.LoseConnection])
        {
            trouble();
            session.WaitUntil(() => Main.clientState == "CLIENT_READY" && session.Screen != "WaitingScene", "the game again");
            session.Wait(1);
            Go(session, "Library_new_question");
            Assert.Equal("How many scales has", session.GetShown<TextField>("QUESTION_BTN/Text").Value);
        }

        void Minimise()
        {
            Main.instance.OnApplicationPause(true);
            session.WaitUntil("WaitingScene");
            Main.instance.OnApplicationPause(false);
        }
    }
}
