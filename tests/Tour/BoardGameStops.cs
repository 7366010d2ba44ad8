using Vexillora.Client.Core;
using Vexillora.Client.Home;
using Vexillora.Client.Net;

namespace Vexillora.Tour;

/// <summary>Takes screenshots of the screen that accompanies the printed board game, and of the promotion image.</summary>
static class BoardGameStops
{
    public static void BoardGame(Guide guide)
    {
        guide.Become("""{"Trials":[],"Flags":0}""");
        guide.Wait(1);
        guide.Show("SeasonQListBoardgameScene");
        guide.Order("""{"do":"player","set":{"Flags":1073741824} }""");
        guide.Until("the questions", () => guide.IsOpen("startPageGo"));
        guide.Photograph("BoardGame-start", 1);
        guide.Type("guessInputField", "1456");
        foreach (var (button, page) in new[] { ("getMcqGo", "mcqGo"), ("getGqGo", "gqGo") })
        {
            guide.Click(button);
            guide.Until("a question", () => guide.IsOpen(page));
            guide.Photograph("BoardGame-" + page);
            guide.Click("EvalBtn");
            guide.Photograph("BoardGame-" + page + "-answer", 1);
        }
    }

    public static void Promotion(Guide guide)
    {
        guide.ComeHome();
        // The server usually configures no promotion image, so this sets one.
        var configuration = ConnectionManager.connectionConfigJson;
        configuration["promo_img_" + Lang.langId] = new Uri(new Uri(configuration["promo_url_" + Lang.langId].Text), "/pictures/promotion.jpg").ToString();
        guide.Game.World.All<SelfPromoHelper>().Single().StartLoading();
        guide.Until("the picture", () => SelfPromoHelper.sprite is not null);
        guide.Show("SelfPromoScene");
        guide.Click("closeBtn");
        guide.Until("home", () => guide.Game.World.ActiveScene.Name == "HomeScene");
    }
}
