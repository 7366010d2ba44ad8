using Vexillora.Client.Core;
using Vexillora.Client.Home;
using Vexillora.Client.Net;

namespace Vexillora.Tour;

/// <summary>Takes screenshots of the screen that accompanies the printed board game, and of the promotion image.</summary>
static class BoardGameStops
{
    public static void BoardGame(Guide guide)
    {
        guide.ChangePlayer("""{"Trials":[],"Flags":0}""");
        guide.Wait(1);
        guide.Show("SeasonQListBoardgameScene");
        guide.RunTestOrder("""{"do":"player","set":{"Flags":1073741824} }""");
        guide.WaitUntil("the questions", () => guide.IsOpen("startPageGo"));
        guide.TakeScreenshot("BoardGame-start", 1);
        guide.Type("guessInputField", "1456");
        foreach (var (button, page) in new[] { ("getMcqGo", "mcqGo"), ("getGqGo", "gqGo") })
        {
            guide.Click(button);
            guide.WaitUntil("a question", () => guide.IsOpen(page));
            guide.TakeScreenshot("BoardGame-" + page);
            guide.Click("EvalBtn");
            guide.TakeScreenshot("BoardGame-" + page + "-answer", 1);
        }
    }

    public static void Promotion(Guide guide)
    {
        guide.OpenHome();
        // The server usually configures no promotion image, so this sets one.
        var configuration = ConnectionManager.connectionConfigJson;
        configuration["promo_img_" + Lang.langId] = new Uri(new Uri(configuration["promo_url_" + Lang.langId].Text), "/pictures/promotion.jpg").ToString();
        guide.Game.World.All<SelfPromoHelper>().Single().StartLoading();
        guide.WaitUntil("the picture", () => SelfPromoHelper.sprite is not null);
        guide.Show("SelfPromoScene");
        guide.Click("closeBtn");
        guide.WaitUntil("home", () => guide.Game.World.ActiveScene.Name == "HomeScene");
    }
}
