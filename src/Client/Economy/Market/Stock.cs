using System.Globalization;

namespace Vexillora.Client.Economy;

/// <summary>The cards that a player owns, each on a place that bears the name of its kind: save cards, boosters, the Dragon Order's, gems.</summary>
static class Stock
{
    const float Ghost = .28f;

    static IEnumerable<Element> Places(Element stock) => [.. stock.GetAll<Card>().Select(card => (Element)card.Node.Parent!)];

    public static void Draw(Element stock)
    {
        foreach (var place in Places(stock))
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

    /// <summary>An empty place shows what a card costs.</summary>
    static void DrawCards(Element place, Card card)
    {
        var count = Count(Main.myData["boosters"][place.Name]);
        card.SetValue(count);
        ((Element)card.Node).Opacity = count == "0" ? Ghost : 1;
        place.Show("Price", count == "0");
        place.Say("Price/Value", CoopUtil.FormatNumbers(Config.PriceOf(place.Name)));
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

    /// <summary>The own profile: page 1 leads into the Dragon Order, page 3 to the topics.</summary>
    public static void OpenProfile(int page)
    {
        ProfileV2_my.startPage = page;
        Main.ChangeScene("ProfileV2_my");
    }

    /// <summary>Puts the check mark on one place, or on none.</summary>
    public static void Mark(Element stock, Node? chosen)
    {
        foreach (var place in Places(stock)) place.Show("Checkmark", place == chosen);
    }
}
