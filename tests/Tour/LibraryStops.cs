using Vexillora.Client.Core;
using Vexillora.Client.Library;
using Vexillora.Client.Net;
using Vexillora.Engine;

namespace Vexillora.Tour;

/// <summary>Takes screenshots of the question library, where players write and review questions.</summary>
static class LibraryStops
{
    const string Desk = "Library_question_mark_vote";
    const int Soldier = 11;

    /// <summary>
    /// Gives the player access to the library, and resets what is stored about his questions and reviews. "card" is JSON with other values for it,
    /// such as <c>"Reviews":20,</c> (with the comma).
    /// </summary>
    static void PrepareReader(Guide guide, string card = "")
    {
        if (Main.myData["soldier"] != Soldier)
        {
            guide.OpenHome();
            guide.RunTestOrder("""{"do":"account","set":{"IsGuest":false}}""");
            guide.RunTestOrder("""{"do":"player","like":"reader","set":{"Name":"Rowena","Trials":[]}}""");
            guide.WaitUntil("the way into the library", () => Main.myData["soldier"] == Soldier);
            guide.CollectRewards(); // the new level earns a reward
        }
        guide.RunTestOrder($$"""{"do":"player","like":"reader","set":{"Library":{ {{card}} "Today":{{DateTimeOffset.UtcNow.ToUnixTimeSeconds() / 86400}} } } }""");
    }

    /// <summary>
    /// Gives the player a question to review, and opens it. The other parameters are those of the test order "task"; src/Server/Testing/SCRIPTS.md
    /// lists their values.
    /// </summary>
    static void OpenTask(Guide guide, string kind, int type, string fault, string reason = "")
    {
        var number = (int)guide.RunTestOrder($$"""{"do":"task","kind":"{{kind}}","qtype":{{type}},"fault":"{{fault}}","reason":"{{reason}}"}""")["qid"]!;
        guide.WaitUntil("the task", () => Main.myData["question_" + kind] == number);
        guide.Open(kind switch { "testing" => "Library_mini_quiz", "rating" => "Library_question_rating", _ => Desk });
        guide.WaitUntil("the question", () => Library_helper.qSendData["qid"] == number);
    }

    public static void LibraryReview(Guide guide)
    {
        PrepareReader(guide);
        OpenTask(guide, "marking", 1, "swap");
        guide.TakeScreenshot("Library-mark");
        guide.Click("Toggle_newgood");
        guide.Click(e => e.Name == "SWAP" && e.Active, "SWAP");
        guide.Type("commentBtn", "The right answer was the second one.");
        guide.TakeScreenshot("Library-mark-better");
        guide.Click("OK_BTN");
        guide.TakeScreenshot("Library-mark-sent");
        guide.Click(e => e.Name == "OK_BTN" && e.FindAbove<AlertDialog>() is not null, "OK");
        guide.WaitUntil("the thanks", () => !Library_helper.qMarkData.Exists && guide.IsOpen("AlertDialog"));
        guide.TakeScreenshot("Library-mark-thanks", 1.2);
        OpenTask(guide, "marking", 2, "number");
        guide.TakeScreenshot("Library-mark-number");
        guide.Click("Toggle_troll");
        guide.TakeScreenshot("Library-mark-mischief");
        OpenTask(guide, "marking", 1, "letter", "global");
        guide.TakeScreenshot("Library-translate");
        OpenTask(guide, "voting", 1, "topic", "newgood");
        guide.TakeScreenshot("Library-vote");
        guide.Click(e => e.Name == "Toggle_newgood" && e.Active, "Toggle_newgood");
        guide.TakeScreenshot("Library-vote-better");
        OpenTask(guide, "voting", 2, "number", "unfit");
        guide.TakeScreenshot("Library-vote-report");
        guide.Click(e => e.Name == "Toggle_troll" && e.Active, "Toggle_troll");
        guide.TakeScreenshot("Library-vote-mischief");
        OpenTask(guide, "dupling", 1, "twin");
        guide.TakeScreenshot("Library-twins");
        OpenTask(guide, "reading", 1, "letter");
        guide.TakeScreenshot("Library-reading");
    }

    /// <summary>Takes screenshots of the review page while a task is loading, and when none is left for today.</summary>
    public static void LibraryIdle(Guide guide)
    {
        PrepareReader(guide);
        var number = (int)guide.RunTestOrder("""{"do":"task","kind":"marking"}""")["qid"]!;
        guide.WaitUntil("a task", () => Main.myData["question_marking"] == number);
        guide.RunTestOrder("""{"do":"answer","command":"qmark_load"}""");
        guide.Open(Desk);
        guide.TakeScreenshot("Library-loading", 1.3);
        PrepareReader(guide, "\"Reviews\":20,");
        guide.WaitUntil("nothing to do", () => ((string[])["marking", "voting", "dupling", "reading"]).All(kind => Main.myData["question_" + kind] == 0));
        guide.Open(Desk);
        guide.TakeScreenshot("Library-nothing", 1.2);
    }

    /// <summary>Opens the library from the home screen, and each page from there. Only registered players can enter.</summary>
    public static void LibraryDoor(Guide guide)
    {
        PrepareReader(guide);
        var guest = ConnectionManager.loginAuth;
        ConnectionManager.loginAuth = "EMAIL";
        guide.OpenHome();
        guide.Wait(1);
        guide.Click("fm_library");
        guide.WaitUntil("the library", () => guide.Game.World.ActiveScene.Name == "Library_stat" && Library_helper.libraryStatData.Exists);
        ConnectionManager.loginAuth = guest;
        foreach (var (book, scene) in ((string, string)[])[("QUESTION_MARK_VOTE", "Library_question_mark_vote"), ("MY_QUESTIONS", "Library_my_questions"), ("NEW_QUESTION", "Library_new_question")])
        {
            guide.Wait(1);
            guide.Click(book);
            guide.WaitUntil(scene, () => guide.Game.World.ActiveScene.Name == scene);
        }
    }

    public static void LibraryHall(Guide guide)
    {
        const string work = """
            "Points":{"mark":25,"vote":112,"send":40,"tran":8,"test":31,"rate":4},"Fame":3,"History":[
            {"Action":"send","Result":1,"Rating":3,"Question":"Which <b>river</b> flows through Vienna, Budapest and Belgrade before it reaches the Black Sea?","Points":10},
            {"Action":"mark","Result":2,"Rating":2,"Question":"How many bones does a grown-up person have?","Points":0},
            {"Action":"vote","Result":1,"Rating":3,"Question":"Who painted the Night Watch?","Points":2},{"Action":"mark","Result":5,"Rating":1,"Question":"Who was first?","Points":0}],
            """;
        foreach (var (name, card) in ((string, string)[])
        [
            ("new", ""), ("work", work), ("back", "\"Bans\":1,\"IsOnTrial\":true,"), ("closed", "\"Bans\":1,\"BannedUntil\":4102444800,"), ("closed-for-good", "\"Bans\":3,"),
        ])
        {
            PrepareReader(guide, card);
            Library_helper.libraryStatData = JsonValue.Missing;
            guide.Open("Library_stat");
            guide.WaitUntil("the points", () => Library_helper.libraryStatData.Exists);
            guide.TakeScreenshot("Library-hall-" + name, 2);
        }
    }

    public static void LibraryWriting(Guide guide)
    {
        PrepareReader(guide, "\"Sent\":5,");
        guide.Open("Library_new_question");
        guide.TakeScreenshot("Library-kind", 1.2);
        guide.Click("GUESS_BTN");
        guide.TakeScreenshot("Library-write-number");
        guide.Click("restart");
        guide.Click("MCQ_BTN");
        Write(guide, "QUESTION_BTN", "Which king of a small country in the mountains was so fond of chess that he had his whole garden laid out like a board?");
        foreach (var answer in (int[])[1, 2, 3, 4]) Write(guide, $"ANSWER_BTN_{answer}", $"King Maximilian the {answer}th of Mountainland");
        guide.TakeScreenshot("Library-write");
        guide.Click("mcqThemeButton");
        guide.TakeScreenshot("Library-public");
        guide.Click(e => e.Argument == "pub" && e.Active, "pub");
        guide.Click(e => e.Argument == "ok" && e.Active, "ok");
        guide.TakeScreenshot("Library-topic", 1);
        guide.Click(e => e.Name == "STAT4" && e.Parent?.Name == "statBtns", "STAT4");
        guide.TakeScreenshot("Library-topic-chosen", 1);
        guide.Click("okBtn");
        guide.TakeScreenshot("Library-written", 1);
        guide.Click("OK_BTN");
        guide.TakeScreenshot("Library-send");
    }

    static void Write(Guide guide, string line, string text)
    {
        guide.Click(e => e.Name == "Text" && e.Active && e.Parent?.Name == line, line);
        guide.TypeText(text);
    }

    /// <summary>Takes a screenshot of a library window that only the developer panel opens.</summary>
    public static void LibraryErrorType(Guide guide)
    {
        if (!guide.Open("StartScene")) return;
        Main.DrawEventWindow("Library_dialog_error_type");
        guide.WaitUntil("the window", () => guide.IsOpen("toggle1"));
        guide.Wait(.5);
        guide.Click("toggle1");
        guide.TakeScreenshot("Library-error-type");
        guide.Click("closeBtn");
    }

    public static void LibraryOwn(Guide guide)
    {
        PrepareReader(guide);
        guide.Open("Library_my_questions");
        guide.TakeScreenshot("Library-own-none", 1.2);
        for (var number = 1; number <= 12; number++)
        {
            ConnectionManager.SendSaveNewPrivateQuestion(JsonValue.Parse($$"""{"qid":0,"qtype":1,"question":"What does our cat number {{number}} like best of all the things that we have ever put into her bowl?","a1":"Fish","a2":"Milk","a3":"Mice","a4":"Us","active":{{(number % 3 == 0 ? "false" : "true")}} }"""));
            guide.Wait(.1);
        }
        guide.Open("Library_my_questions");
        guide.WaitUntil("the questions", () => Library_helper.qPrivData["list"].Count == 12);
        guide.TakeScreenshot("Library-own", 1.2);
        guide.Click("BG_ACTIVE");
        guide.TakeScreenshot("Library-own-open");
    }

    public static void LibraryQuiz(Guide guide)
    {
        PrepareReader(guide);
        OpenTask(guide, "testing", 1, "letter");
        guide.TakeScreenshot("Library-quiz-start");
        guide.Click("GO_BTN");
        guide.TakeScreenshot("Library-quiz");
        guide.Click("mcqAnswer2Btn");
        guide.TakeScreenshot("Library-quiz-answered");
        guide.Click("oldGoodBtn");
        guide.TakeScreenshot("Library-quiz-like");
        guide.Click("LIKE_BTN");
        guide.TakeScreenshot("Library-quiz-thanks");
        guide.Click("OK_BTN");
        guide.TakeScreenshot("Library-quiz-next");
        OpenTask(guide, "testing", 2, "number");
        guide.Click("GO_BTN");
        foreach (var key in "125") guide.Click(e => e.Name == key.ToString() && e.Parent?.Name == "guessNumPad", key.ToString());
        guide.Click("ENTER");
        guide.TakeScreenshot("Library-quiz-number");
        OpenTask(guide, "rating", 1, "swap");
        guide.TakeScreenshot("Library-scales");
        guide.Click("newGoodBtn");
        guide.Click("OK_BTN");
    }
}
