using System.Globalization;

namespace Vexillora.Client.Economy;

/// <summary>
/// Shows how many cards and gems of each kind the player owns. In the layout, each slot has the name of a kind, such as "half" or "ruby".
/// </summary>
static class OwnedCards
{
    /// <summary>Opacity of cards that the player doesn't have.</summary>
    const float MissingCardOpacity = .28f;

    static IEnumerable<Element> FindSlots(Element parent) => [.. parent.GetAll<Card>().Select(card => (Element)card.Node.Parent!)];

    public static void Draw(Element parent)
    {
        foreach (var slot in FindSlots(parent))
        {
            var card = slot.Need<Card>("card");
            card.SetType(slot.Name);
            card.Node.Get<Button>()?.Remove();
            if (slot.Name == "vipdragon") DrawVip(slot, card);
            else if (slot.Name is "emerald" or "sapphire" or "ruby")
            {
                card.SetValue(FormatCount(Main.myData[slot.Name]));
                slot.Get<Button>()?.Remove();
            }
            else DrawCards(slot, card);
            card.DrawFrontSide();
        }
    }

    static string FormatCount(JsonValue number) => number.Int.ToString(CultureInfo.InvariantCulture);

    /// <summary>Shows how many cards of a kind the player owns. If he has none, shows their price.</summary>
    static void DrawCards(Element slot, Card card)
    {
        var count = FormatCount(Main.myData["boosters"][slot.Name]);
        card.SetValue(count);
        ((Element)card.Node).Opacity = count == "0" ? MissingCardOpacity : 1;
        slot.Show("Price", count == "0");
        slot.SetText("Price/Value", CoopUtil.FormatNumbers(Prices.OfCard(slot.Name)));
    }

    /// <summary>Shows how long the player's membership of the Dragon Order (paying players) lasts, or a button to join.</summary>
    static void DrawVip(Element slot, Card card)
    {
        card.SetValue("free");
        var until = Main.myData["vip_expire"].Long;
        var isVip = CoopUtil.GetTimeDiff(until) > 0;
        slot.Show("TimeCountdown", isVip);
        slot.Show("Plus", !isVip);
        slot.Need<TimeCoundown>("TimeCountdown").targetTime = CoopUtil.GetTimeFromEpoch(until);
        if (isVip) slot.Get<Button>()?.Remove();
        else slot.GetOrAdd<Button>().OnClick(() => OpenProfile(1));
    }

    /// <summary>
    /// Opens a page of the player's own profile: 1 for membership of the Dragon Order (paying players), 3 for excluding a topic from his
    /// questions.
    /// </summary>
    public static void OpenProfile(int page)
    {
        ProfileV2_my.startPage = page;
        Main.ChangeScene("ProfileV2_my");
    }

    /// <summary>Marks the chosen card with a check mark, and removes it from all others. If "chosen" is null, no card is marked.</summary>
    public static void SelectSlot(Element parent, Node? chosen)
    {
        foreach (var slot in FindSlots(parent)) slot.Show("Checkmark", slot == chosen);
    }
}
