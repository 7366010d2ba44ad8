using System.Globalization;
using SkiaSharp;
using Vexillora.Client.Places;

namespace Vexillora.Client.Economy;

/// <summary>
/// Window with the reward cards of the next seven days. The player can take today's card after a ranked match. Members of the Dragon Order
/// (paying players) and players with a login streak get a second card.
/// </summary>
public sealed class DailyCardRewardsWindow : Component
{
    /// <summary>Name of the frame around the bonus card, which is the second card of a day.</summary>
    const string Bonus = "BonusCardHighlight";

    /// <summary>Id of the animation that shakes the clicked card until the server's reply arrives.</summary>
    const string Motion = "ShakeCard";

    /// <summary>Id of the animation that swings today's card.</summary>
    const string Breeze = "card in the breeze";

    /// <summary>Footer for players who aren't in the Dragon Order (paying players), and footer for its members.</summary>
    Element notDragonFooter = null!, isDragonFooter = null!;
    Text notDragonFooterText1 = null!, notDragonFooterText2 = null!, isDragonFooterText1 = null!;
    HorizontalCardScroller HorizontalCardScroller = null!;
    Element CONTENT = null!, Chest = null!;

    /// <summary>Frame of the card that the player has clicked to collect it; null if he hasn't clicked a card.</summary>
    Element? clickedItem;

    /// <summary>
    /// Name of the frame around the card that the player has clicked: "CardHighlight" for today's normal card, "BonusCardHighlight" for the bonus
    /// card.
    /// </summary>
    string clickedItemType = "";

    /// <summary>The visible reward cards as JSON. If the server sends different ones, a new day has begun.</summary>
    string shownRewards = "";

    /// <summary>Whether the server has sent a reward, but the window hasn't updated its cards yet.</summary>
    bool rewardArrived;

    /// <summary>
    /// The card that the player collects: the name of its element, its kind and value, such as "gold" and "2000", and the id of the server's reward
    /// that contains it (0 until the reward arrives).
    /// </summary>
    (string ElementName, string Kind, string Value, int Reward) requestedCard;

    Element Today => HorizontalCardScroller.cards[0];

    /// <summary>Reward cards of the next days, from today on.</summary>
    static JsonValue Days => Main.myData["market"]["cardrewards"];

    protected override void Created() => MarketScene.instance?.MoveCamera("lanterns");

    protected override void FirstFrame() => Draw();

    void Draw()
    {
        notDragonFooterText1.Value = Lang.Get("dailycardreward_w_1");
        notDragonFooterText2.Value = Lang.Get("profile_scene_create_vip_txt");
        isDragonFooterText1.Value = Lang.Get("dailycardreward_w_2");
        var isDragon = AccountManagement_helper.GetMyAccountRank() == "dragon";
        isDragonFooter.SetActive(isDragon);
        notDragonFooter.SetActive(!isDragon);
        Main.BroadcastToAll("ON_VXSOLDIER_ROTATE_DISABLE");
        DrawScroller();
    }

    /// <summary>Returns the kind and the value of the first card in a text such as "gold:2000,ruby:1". Both are empty if the text is empty.</summary>
    public static (string Kind, string Value) FirstCard(string reward)
    {
        var parts = reward.Replace("\"", "").Split(':');
        return (parts[0].Split(',')[0], (parts.ElementAtOrDefault(1) ?? "").Split(',')[0]);
    }

    void DrawScroller()
    {
        clickedItem = null;
        clickedItemType = "";
        World.Tweens.Stop(Motion);
        HorizontalCardScroller.ClearAll();
        var days = Days;
        shownRewards = days.ToString();
        for (var day = 0; day < days.Count; day++) HorizontalCardScroller.AddOne(MakeDay(days[day], day));
        HorizontalCardScroller.ScrollTo(days.Count - 1, true);
        HorizontalCardScroller.ScrollTo(0, false);
    }

    /// <summary>Creates the element with the reward cards of a day: 0 is today, 1 is tomorrow, and so on.</summary>
    Element MakeDay(JsonValue entry, int day)
    {
        var item = GameClient.Layouts.Get(nameof(DailyCardRewardsWindow)).Make("cardItem");
        item.Name = "day " + day;
        var isToday = day == 0;
        var level = entry["bonuslevel"].Text;
        foreach (var mark in item.Need<Element>("Streak").Elements) mark.SetActive(mark.Name == level);
        item.SetText("StreakText", level);

        var card = FirstCard(entry["cardreward"].Text);
        var bonus = FirstCard(entry["bonusreward"].Text);
        DrawCard("Card", card, isToday && card.Kind != "");
        DrawCard("BonusCard", bonus, isToday && bonus.Kind != "" && card.Kind == "");

        if (entry["nobonus"].Bool)
            foreach (var part in (string[])["BonusCard", "BonusCardPipe"]) item.Show(part, false);

        item.Show("highlight", isToday);
        if (isToday && card.Kind != "") Swing(item.Need<Element>("Hanging"));
        item.Show("HasDailyGame", isToday && !HomeSceneV2.HasPlayedToday);
        item.SetText("HasDailyGame/Text", Lang.Get("daily_card_reward_alert"));
        item.Show("TimeCountdown", !isToday);
        item.Need<TimeCoundown>("TimeCountdown").targetTime = GameClient.Options.Clock.GetUtcNow().UtcDateTime.Date.AddDays(day);
        return item;

        void DrawCard(string name, (string Kind, string Value) goods, bool canBeTaken)
        {
            var face = item.Need<Card>(name);
            face.SetType(goods.Kind).SetValue(goods.Value);
            if (goods.Kind == "") face.DrawBackSide(); else face.DrawFrontSide();
            item.Show(name + "Pipe", goods.Kind == "");
            item.Show(name + "Highlight", canBeTaken);
        }
    }

    /// <summary>Swings today's card gently every few seconds.</summary>
    void Swing(Element card)
    {
        const float maxAngle = 5, halfHeight = 70;
        World.Tweens.Start(card, new Tween(2.4, () => t =>
        {
            card.Rotation = maxAngle * (1 - t) * MathF.Sin(t * 3 * MathF.Tau);
            card.ShiftX = -halfHeight * MathF.Sin(card.Rotation * MathF.PI / 180);
        })).With(Ease.Linear).After(1.5).Loop().Id(Breeze);
    }

    /// <summary>Asks the server for the card that the player has clicked, and shakes the card until the reward arrives.</summary>
    void OnCardClick(Button highlight)
    {
        if (clickedItem is not null) return;
        clickedItem = (Element)highlight.Node;
        clickedItemType = clickedItem.Name;
        Main.TraceLog("DailyCardRewardsWindow: OnCardClick: " + clickedItemType);
        var elementName = clickedItemType.Replace("Highlight", "");
        var card = Today.Need<Card>(elementName);
        requestedCard = (elementName, card.mytype, card.myvalue, 0);
        ShakeCard((Element)clickedItem.Parent!);
        SendCardReward();
    }

    void ShakeCard(Element card)
    {
        const float strength = 2.5f;
        StopShakeCard();
        World.Tweens.Stop(Breeze);
        card.Rotation = 0;
        World.Tweens.Shake(card, "place", .2, () => () => (card.ShiftX, card.ShiftY) = (0, 0), t =>
            (card.ShiftX, card.ShiftY) = (strength * MathF.Sin(t * 5 * MathF.Tau), strength * MathF.Cos(t * 3 * MathF.Tau))).Loop().Id(Motion);
    }

    void StopShakeCard() => World.Tweens.Stop(Motion);

    /// <summary>Asks the server for the clicked card, which is either today's normal card or the bonus card.</summary>
    void SendCardReward() => ConnectionManager.SendCardReward2(clickedItemType == Bonus);

    void OnRewardData()
    {
        StopShakeCard();
        rewardArrived = true;
        if (requestedCard.ElementName is not null && Main.rewardData["reward"] == "CARDREWARD") requestedCard.Reward = Main.rewardData["id"].Int;
    }

    /// <summary>Redraws the cards if the player has received the clicked one, or if a new day has begun.</summary>
    void OnMyDataChanged()
    {
        var isTaken = clickedItem is not null && Days[0][clickedItemType == Bonus ? "bonusreward" : "cardreward"] == "";
        var isNewDay = clickedItem is null && shownRewards != Days.ToString();
        if (!rewardArrived && !isTaken && !isNewDay) return;
        rewardArrived = false;
        DrawScroller();
    }

    /// <summary>Redraws the cards after the server has refused to give the player the clicked one.</summary>
    void OnCardRewardRefused()
    {
        requestedCard = default;
        DrawScroller();
    }

    /// <summary>Animates how the card that the player collects flies into the treasure chest in this window.</summary>
    void Collect()
    {
        var card = Today.Need<Card>(requestedCard.ElementName).SetType(requestedCard.Kind).SetValue(requestedCard.Value);
        requestedCard = default;
        OnCardClickOnReward(card);
    }

    /// <summary>
    /// Animates how a card flies into the treasure chest. If the number on it is 2 to 5, that many copies fly one after another; otherwise only one.
    /// </summary>
    void OnCardClickOnReward(Card card)
    {
        const int few = 5;
        const float open = .55f, closed = .35f;
        Chest.ScaleTo(open).After(.5);
        Chest.ScaleTo(closed).After(1.5);
        if (!int.TryParse(card.myvalue, CultureInfo.InvariantCulture, out var number) || number > few) AnimateCard(card, card.myvalue, 0);
        else for (var index = 0; index < number; index++) AnimateCard(card, "1", .2 * index);
    }

    /// <summary>
    /// Animates a copy of a card, which grows in the middle of the window and then flies into the chest. It shows "value" and starts after "after"
    /// seconds.
    /// </summary>
    void AnimateCard(Card card, string value, double after)
    {
        const float width = 200, inTheMiddle = .6f; // larger than in the row, so that the card stays sharp when it grows
        var source = (Element)card.Node;
        var from = MiddleOf(source);
        var middle = MiddleOf(CONTENT);
        var chest = MiddleOf(Chest);
        var name = source.Name;
        var flying = GameClient.Layouts.Make(nameof(Card));
        flying.Width = width;
        flying.Height = width * 1.4f;
        flying.Anchor = "left top";
        flying.IsHitTestVisible = false;
        (flying.X, flying.Y) = (from.X - width / 2, from.Y - width * .7f);
        flying.Scale = source.Bounds.Width / width;
        flying.Opacity = 0;
        CONTENT.Add(flying);
        var copy = flying.Get<Card>()!.SetType(card.mytype).SetValue(value);
        copy.DrawBackSide();

        World.Tweens.Start(flying, new Sequence().Wait(after).Call(() =>
        {
            flying.Opacity = 1;
            copy.TurnFrontSide(false);
            flying.MoveTo(middle.X - from.X, middle.Y - from.Y, .2).With(Ease.OutBack);
            flying.ScaleTo(inTheMiddle, .2).With(Ease.OutBack);
        }).Wait(.5).Call(() =>
        {
            SoundManager.Play(SoundManager.instance.kartya_begyujtese_fx);
            flying.MoveTo(chest.X - from.X, chest.Y - from.Y, .5).With(Ease.InBack);
            flying.ScaleTo(0, .6).With(Ease.InBack);
        }).Wait(.8).Call(() =>
        {
            Today.Show(name + "Highlight", false);
            Today.Show(name + "Pipe", true);
            flying.Destroy();
        }));

        static SKPoint MiddleOf(Element element)
        {
            var middle = element.MiddleInPixels;
            var scale = GameClient.Interface.Scale;
            return new(middle.X / scale, middle.Y / scale);
        }
    }

    /// <summary>Opens the page of the player's profile where he can join the Dragon Order (paying players).</summary>
    void OnDragonFooterClick() => OwnedCards.OpenProfile(1);

    void OnCloseClick()
    {
        Main.BroadcastToAll("ON_VXSOLDIER_ROTATE_ENABLE");
        MarketScene.instance?.MoveCamera("market");
        Node.Destroy();
    }

    /// <summary>
    /// Keeps each card on the cord from which it hangs in the 3D scene. When the player has closed the message about a card that he has received,
    /// animates how the card flies into the chest.
    /// </summary>
    protected override void Frame()
    {
        if (requestedCard.Reward != 0 && Main.rewardData["id"].Int != requestedCard.Reward) Collect();
        if (MarketScene.instance?.place is not { } place) return;
        foreach (var (day, item) in HorizontalCardScroller.cards.Take(Market.Days).Index())
        {
            if (item.Bounds.IsEmpty) continue;
            var position = place.ToPagePoint(Market.CardPosition(day));
            (item.ShiftX, item.ShiftY) = (position.X - item.Bounds.MidX, position.Y - item.Bounds.Top);
        }
    }
}
