using System.Globalization;

namespace Vexillora.Client.Economy;

/// <summary>Shows how many cards and gems of each kind the player owns. Each slot in the layout has the name of its kind, such as "half" or "ruby".</summary>
static class OwnedCards
{
    const float Ghost = .28f;

    static IEnumerable<Element> Slots(Element stock) => [.. stock.GetAll<Card>().Select(card => (Element)card.Node.Parent!)];

    public static void Draw(Element stock)
    {
        foreach (var place in Slots(stock))
        {
            var card = place.Need<Card>("card");
            card.SetType(place.Name);
            card.Node.Get<Button>()?.Remove();
            if (place.Name == "vipdragon") DrawVip(place, card);
            else if (place.Name is "emerald" or "sapphire" or "ruby")
            {
                card.SetValue(Count(Main.myData[place.Name]));
                place.Get<Button>()?.Remove();
            }
            else DrawCards(place, card);
            card.DrawFrontSide();
        }
    }

    static string Count(JsonValue number) => number.Int.ToString(CultureInfo.InvariantCulture);

    /// <summary>Shows how many cards of a kind the player owns, and the price if he has none.</summary>
    static void DrawCards(Element place, Card card)
    {
        var count = Count(Main.myData["boosters"][place.Name]);
        card.SetValue(count);
        ((Element)card.Node).Opacity = count == "0" ? Ghost : 1;
        place.Show("Price", count == "0");
        place.SetText("Price/Value", CoopUtil.FormatNumbers(Config.PriceOf(place.Name)));
    }

    static void DrawVip(Element place, Card card)
    {
        card.SetValue("free");
        var until = Main.myData["vip_expire"].Long;
        var isVip = CoopUtil.GetTimeDiff(until) > 0;
        place.Show("TimeCountdown", isVip);
        place.Show("Plus", !isVip);
        place.Need<TimeCoundown>("TimeCountdown").targetTime = CoopUtil.GetTimeFromEpoch(until);
        if (isVip) place.Get<Button>()?.Remove();
        else place.GetOrAdd<Button>().OnClick(() => OpenProfile(1));
    }

    /// <summary>
    /// Opens a page of the player's own profile: 1 for the Dragon Order (membership of paying players), 3 for excluding a topic from his
    /// questions.
    /// </summary>
    public static void OpenProfile(int page)
    {
        ProfileV2_my.startPage = page;
        Main.ChangeScene("ProfileV2_my");
    }

    /// <summary>Marks the chosen slot with a check mark; null only removes the mark.</summary>
    public static void SelectSlot(Element stock, Node? chosen)
    {
        foreach (var place in Slots(stock)) place.Show("Checkmark", place == chosen);
    }
}
