/*
 * Puts the longest questions and answers of a language into the match screen and checks in several
 * window sizes that the typesetter reports no text that doesn't fit.
 */
namespace Vexillora.Match.Tests;

public class QuestionTextTests : QuestionTest
{
    /// <summary>
    /// Reads every file of the language, keeps the lines with this mark and cuts off the mark and
    /// the character after it. The longest come first, four at most; the test needs four answers
    /// and one question.
    /// </summary>
    static string[] Lines(string language, char mark) =>
        [.. Directory.GetFiles(Path.Combine(AppContext.BaseDirectory, "Questions", "Data", language)).SelectMany(File.ReadLines).Where(line => line.StartsWith(mark)).Select(line => line[2..]).OrderByDescending(text => text.Length).Take(4)];

    [Theory]
    [InlineData("us", "xe"), InlineData("de", "de"), InlineData("hu", "hu")]
    public void The_longest_texts_fit_in_every_window(string questions, string language)
    {
        Lang.langId = language;
        var answers = Lines(questions, '-');
        // All players give the right answer, 2, so the evaluation has to fit every marker beside
        // the same long text.
        var asked = JsonRecord.Write(new GameQuestion { question = Lines(questions, '?')[0], a1 = answers[0], a2 = answers[1], a3 = answers[2], a4 = answers[3], theme = 9, good = 2, p1ans = 2, p2ans = 2, p3ans = 2 });
        ReceiveAndWait(MakeFirstMessage(31, "WAR", "SELECTION"), 1);
        ReceiveAndWait("""{"type":"game","phase":"SHOWMARKER","p1":{"selection":15},"p2":{"name":"WWWWilhelmina MMM"}}""", .2);
        foreach (var phase in (string[])["MCQANSWER", "MCQEVALUATE", "GQANSWER", "GQEVALUATE"])
        {
            ReceiveAndWait($$"""{"type":"game","phase":"{{phase}}","duration":9000,"boosters":"HALF,ANSW,AVER,RANG","question":{{asked}}}""", 2.5);
            foreach (var (width, height) in new[] { (1280, 720), (1024, 768), (1680, 720) })
            {
                Ui.Resize(width, height);
                // Cleared after resizing and before everything is drawn again, so that the list
                // only holds misfits of this size.
                Ui.Painter.Typesetter.Misfits.Clear();
                using var surface = SkiaSharp.SKSurface.Create(new SkiaSharp.SKImageInfo(width, height));
                Ui.RedrawAll();
                Ui.Draw(surface.Canvas);
                Assert.Empty(Ui.Painter.Typesetter.Misfits);
            }
            SaveScreenshot($"{phase.ToLowerInvariant()}-{language}");
            SaveScreenshot($"{phase.ToLowerInvariant()}-{language}-21x9", 1680, 720);
        }
    }
}
