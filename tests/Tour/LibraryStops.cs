using Vexillora.Client.Core;

namespace Vexillora.Tour;

/// <summary>The question library.</summary>
static class LibraryStops
{
    const string Old = """{"theme":1,"question":"Roman soldiers called it “the tortoise”. What were they doing?","a1":"Making a shell of their shields","a2":"Marching as slowly as they could","a3":"Digging themselves into the ground","a4":"Carrying their tents on their backs"}""";
    const string New = """{"theme":2,"question":"Roman soldiers called it “the tortoise”. What did they do?","a1":"They made a shell of their shields","a2":"Marching as slowly as they could","a3":"Digging themselves into the ground","a4":"Carrying their tents on their backs"}""";
    const string OldNumber = """{"theme":4,"question":"How many bones does a grown-up person have?","good":206}""";
    const string NewNumber = """{"theme":4,"question":"How many bones does an adult have?","good":206}""";

    static void Enter(Guide guide) => guide.Become("""{"Trials":[],"Soldier":11,"Season":{"Points":60000,"Best":60000},"VipUntil":4102444800}""");

    public static void LibrarySheets(Guide guide)
    {
        Enter(guide);
        guide.Open("Library_question_mark_vote");
        guide.Photograph("Library-nothing", 1.2);
        Task(guide, "marking", "qmark", $$"""{"qtype":1,"old":{{Old}}}""");
        guide.Photograph("Library-mark");
        guide.Click("Toggle_newgood");
        guide.Photograph("Library-mark-better");
        guide.Click("BACK_BTN");
        guide.Click("Toggle_troll");
        guide.Photograph("Library-mark-mischief");
        Task(guide, "marking", "qmark", $$"""{"qtype":2,"old":{{OldNumber}}}""");
        guide.Photograph("Library-mark-number");
        Task(guide, "marking", "qmark", $$"""{"qtype":1,"reason":"global","old":{{Old}}}""");
        guide.Photograph("Library-translate");
        Task(guide, "voting", "qvote", $$"""{"qtype":1,"reason":"newgood","comment":"The first answer was no whole sentence.","old":{{Old}},"new":{{New}}}""");
        guide.Photograph("Library-vote");
        guide.Click(e => e.Name == "Toggle_newgood" && e.Active, "Toggle_newgood");
        guide.Photograph("Library-vote-better");
        Task(guide, "voting", "qvote", $$"""{"qtype":2,"reason":"unfit","comment":"Everybody knows that already.","old":{{OldNumber}},"new":{{OldNumber}}}""");
        guide.Photograph("Library-vote-report");
        Task(guide, "dupling", "qdupl", $$"""{"qtype":2,"old":{{OldNumber}},"new":{{NewNumber}}}""");
        guide.Photograph("Library-twins");
        Task(guide, "reading", "qread", $$"""{"qtype":1,"old":{{Old}},"new":{{New}}}""");
        guide.Photograph("Library-reading");
    }

    static void Task(Guide guide, string counter, string type, string task)
    {
        Main.ChangeMyData("question_" + counter, 5);
        guide.Open("Library_question_mark_vote");
        guide.Wait(.3);
        guide.Say(task.Insert(1, $"\"type\":\"{type}\","));
        Main.ChangeMyData("question_" + counter, 0);
    }

    public static void LibraryHall(Guide guide)
    {
        Enter(guide);
        foreach (var ban in (int[])[0, 5, 11, 13])
        {
            guide.Open("Library_stat");
            guide.Wait(.5);
            guide.Say($$"""
                {"type":"library","mark_points":25,"vote_points":112,"send_points":40,"tran_points":8,"test_points":31,"rate_points":4,"banncnt":{{ban}},"banned":{{DateTimeOffset.UtcNow.AddDays(2).ToUnixTimeSeconds()}},"troll":3,
                 "history":[{"action":"send","result":1,"rating":3,"question":"Which <b>river</b> flows through Vienna, Budapest and Belgrade?","points":10},{"action":"mark","result":2,"rating":2,"question":"How many bones does a grown-up person have?","points":0},
                 {"action":"vote","result":1,"rating":3,"question":"Who painted the Night Watch?","points":2},{"action":"mark","result":5,"rating":1,"question":"Who was first?","points":0}],"send_daily":5}
                """);
            guide.Photograph($"Library-hall-{ban}", 1.8);
        }
    }

    public static void LibraryWriting(Guide guide)
    {
        Enter(guide);
        guide.Open("Library_new_question");
        guide.Photograph("Library-kind", 1.2);
        guide.Click("MCQ_BTN");
        guide.Photograph("Library-write");
        guide.Type("pageNewQuestionMcq", "");
        guide.Click("mcqThemeButton");
        guide.Photograph("Library-public");
        guide.Click(e => e.Argument == "pub" && e.Active, "pub");
        guide.Click("okBtn");
        guide.Photograph("Library-topic", 1);
        guide.Click("STAT3");
        guide.Photograph("Library-topic-chosen", 1);
        guide.Click(e => e.Name == "okBtn" && e.Active, "okBtn");
        guide.Photograph("Library-written");
    }

    public static void LibraryOwn(Guide guide)
    {
        Enter(guide);
        guide.Open("Library_my_questions");
        guide.Wait(.5);
        guide.Say("""{"type":"qpriv","list":[]}""");
        guide.Photograph("Library-own-none");
        guide.Say("""{"type":"qpriv","list":[{"id":1,"qtype":1,"question":"What is our dog called?","a1":"Bodri","a2":"Morzsi","a3":"Bundás","a4":"Rex","active":true},{"id":2,"qtype":2,"question":"How many stairs lead up to our flat?","good":64,"active":false}]}""");
        guide.Photograph("Library-own");
        guide.Click("BG_ACTIVE");
        guide.Photograph("Library-own-open");
    }
}
