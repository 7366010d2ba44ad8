namespace Vexillora.Match.Tests;

/// <summary>Questions with four answers, played with pointer and keys.</summary>
public class ChoiceQuestionTests : Questions
{
    const string Asked = """{"question":"Which besieged city was relieved in 1683 when the winged cavalry charged down the hill at the last moment?","a1":"Constantinople","a2":"Vienna","a3":"Buda","a4":"Belgrade","good":0,"theme":1,"flags":0,"p1ans":0,"p2ans":0,"p3ans":0}""";

    [Fact]
    public void Pictures()
    {
        Tell(Game(31, "WAR", "SELECTION"), 1);
        Tell("""{"type":"game","phase":"SHOWMARKER","p1":{"selection":15}}""", .2);
        Tell($$"""{"type":"game","phase":"MCQANSWER","duration":14000,"boosters":"HALF,ANSW:FREE","p2":{"action":true},"question":{{Asked}} }""", 3);
        Photo("mcq");
        Photo("mcq-4x3", 1024, 768);
        Tell("""{"type":"booster","booster":"half","wrongs":[1,3]}""", .4);
        Photo("mcq-half");
        Tell("""{"type":"booster","booster":"answ","answers":[10,58,12,20]}""", 1);
        Click("A2");
        Wait(.1);
        Photo("mcq-pressed");
        Tell($$"""{"type":"info","info":"action","action":"answer","userid":{{Me}},"value":2,"good":0,"seconds":3}""");
        Photo("mcq-answered");
        Tell("""{"type":"game","phase":"MCQEVALUATE","duration":4000,"p1":{"action":false},"p2":{"action":false},"question":{"good":2,"p1ans":2,"p2ans":4}}""", 1);
        Photo("mcq-result");
        Photo("mcq-result-4x3", 1024, 768);
    }
}
