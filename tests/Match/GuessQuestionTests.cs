namespace Vexillora.Match.Tests;

/// <summary>Questions whose answer is a number, played with pointer and keys.</summary>
public class GuessQuestionTests : Questions
{
    const string Asked = """{"question":"In which year did the first powered aeroplane fly?","good":0,"theme":4,"flags":0,"p1ans":-1,"p2ans":-1,"p3ans":-1}""";

    [Fact]
    public void Pictures()
    {
        Tell(Game(31, "AREAS", "SELECTION"), 1);
        Tell($$"""{"type":"game","phase":"GQANSWER","duration":18000,"p2":{"action":true},"p3":{"action":true},"question":{{Asked}} }""", 3);
        Click("numberPanel/1");
        Click("numberPanel/9");
        Wait(.2);
        Photo("gq");
        Photo("gq-4x3", 1024, 768);
        Click("numberPanel/0");
        Click("numberPanel/0");
        Click("OK");
        Wait(.2);
        Tell("""{"type":"info","info":"action","action":"guess","userid":2002,"value":-1,"seconds":6}""");
        Photo("gq-answered");
        Tell("""{"type":"game","phase":"GQEVALUATE","duration":4500,"question":{"good":1903,"p1ans":1900,"p2ans":1925,"p3ans":1895},"p1":{"action":false,"order":1,"accuracy":93,"anstime":6210},"p2":{"action":false,"order":3,"anstime":3100},"p3":{"action":false,"order":2,"anstime":12345}}""", 2.2);
        Photo("gq-result");
        Photo("gq-result-4x3", 1024, 768);
        Tell("""{"type":"game","state":"WAR","phase":"SHOWMARKER","p1":{"selection":15,"order":0},"p2":{"order":0},"p3":{"order":0}}""", .2);
        Tell($$"""{"type":"game","phase":"GQANSWER","duration":18000,"boosters":"AVER,RANG","p1":{"action":true},"p2":{"action":true},"question":{{Asked}} }""", 3);
        Click("rangBooster");
        Tell("""{"type":"booster","booster":"rang","minimum":1890,"maximum":1940}""", .4);
        Photo("gq-war");
        Tell("""{"type":"game","phase":"GQEVALUATE","duration":4500,"question":{"good":1903,"p1ans":1900,"p2ans":-1,"p3ans":-1},"p1":{"action":false,"order":1,"accuracy":93,"anstime":6210},"p2":{"action":false,"order":2,"anstime":18000}}""", 2.2);
        Photo("gq-war-result");
    }
}
