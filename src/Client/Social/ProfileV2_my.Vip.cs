using System.Globalization;

namespace Vexillora.Client.Social;

/// <summary>
/// Part of the player's profile: the page about the Dragon Order (membership of paying players), which tells how long his membership lasts or how
/// he can join.
/// </summary>
public sealed partial class ProfileV2_my
{
    /// <summary>Ids of the armour for members of the Dragon Order (paying players), for male and female soldiers.</summary>
    const string MaleArmour = "LIGH0100", FemaleArmour = "LIGH0000";

    Element vipStatus = null!, vipOffer = null!, vipOptions = null!, shadow = null!;

    /// <summary>Whether the animation that advertises the Dragon Order (paying players) has already played.</summary>
    bool hasPreviewed;

    /// <summary>Price in gold of a membership in the Dragon Order (paying players).</summary>
    static int VipPrice => int.Parse(Lang.Get("profile_scene_my_player_vip_5_p"), CultureInfo.InvariantCulture);

    /// <summary>Shows how long the player's membership in the Dragon Order (paying players) lasts, or how he can join.</summary>
    void DrawMyDevelopmentPage()
    {
        vipStatus.SetActive(IsVip);
        vipOffer.SetActive(!IsVip && !IsGuest);
        vipOptions.SetActive(false);
        if (IsVip)
        {
            title.Value = Lang.Get("profile_scene_create_im_vip_title");
            var end = Lang.Get("profile_vip_expire").With("#c", CoopUtil.GetVipTimeExpire().ToString(Lang.Culture));
            var remaining = CoopUtil.FormatRemaining2(CoopUtil.GetTimeDiff(Main.myData["vip_expire"].Long));
            vipStatus.SetText("FIELD", $"{end}\n{remaining}");
            return;
        }
        if (IsGuest)
        {
            startPage = 0; // otherwise "back" would lead to this page, and from here to the account screen again
            Main.ChangeScene("AccountManagement");
            return;
        }
        title.Value = Lang.Get("profile_scene_create_vip_title");
        vipOffer.SetText("vipText", Lang.Get("profile_scene_create_vip_txt"));
        vipOffer.SetText("vipText2", Lang.Get("profile_scene_create_vip_txt2"));
        PreviewVip();
    }

    /// <summary>
    /// Shows the player's castle and soldier as they would look in the Dragon Order (paying players). The first time, a dragon's shadow passes.
    /// </summary>
    void PreviewVip()
    {
        Castle.DrawMyCastleVipPreview();
        Soldier.isVip = true;
        Soldier.DrawId(Soldier.gender == "female" ? FemaleArmour : MaleArmour);
        if (hasPreviewed) return;
        hasPreviewed = true;
        World.Tweens.Number(shadow, 0, 1, 2.6, t =>
        {
            shadow.Opacity = .3f * MathF.Sin(t * MathF.PI);
            shadow.ShiftX = -1050 + 1100 * t;
            shadow.ShiftY = -140 + 260 * t;
        }).With(Ease.Linear);
        var soldierNode = (Node3D)Soldier.Node;
        var yaw = soldierNode.Yaw;
        World.Tweens.Number(soldierNode, 0, 360, 1.4, turn => soldierNode.Yaw = yaw + turn).With(Ease.InOutCubic).After(.5);
    }

    /// <summary>Shows the price of a membership in the Dragon Order (paying players), which is called "development" internally.</summary>
    void OnDevelopmentClick()
    {
        vipOffer.SetActive(false);
        vipOptions.SetActive(true);
        vipOptions.SetText("5/time", Lang.Get("profile_scene_my_player_vip_5"));
        vipOptions.SetText("5/price", CoopUtil.FormatNumbers(VipPrice));
    }

    /// <summary>Asks the player to confirm the purchase of a premium membership, called "development" internally.</summary>
    /// <param name="option">Id of the offer. There is only one, with the id 10.</param>
    public void OnDevelopmentTimeClick(int option)
    {
        if (IsGuest)
        {
            startPage = VipPage;
            Main.ChangeScene(nameof(ProfileV2_my));
        }
        if (option != 10) return;
        if (Main.myData["gold"].Long < VipPrice)
        {
            var title = Lang.Get("AlertDraw_title_NOT_ENOUGH_GOLD_FOR_EXCHANGE");
            var text = Lang.Get("AlertDraw_msg_NOT_ENOUGH_GOLD_FOR_EXCHANGE");
            Main.AlertDraw(title, text, true, true, "NOT_ENOUGH_GOLD_FOR_EXCHANGE");
            return;
        }
        var offer = $"{Lang.Get("profile_scene_my_player_vip_5")} / {CoopUtil.FormatNumbers(VipPrice)} {Lang.Get("gold")}";
        Main.AlertDraw("", offer, true, true, "EXCHANGE_VIP");
    }

    [OnOk("EXCHANGE_VIP")]
    void OnExchangeVip()
    {
        if (ReplyRules.IsUnanswered("exchange")) return; // so that the player can't pay twice while the reply is awaited
        CoopUtil.DisableButtons();
        ConnectionManager.SendExchange("vip", 1);
    }

    void OnMoreInfoVipClick(string link)
    {
        var address = link switch
        {
            "more" => HelpPage("dragon-order"),
            "b1" => Lang.Get("tos_url_1"),
            _ => Lang.Get("tos_url_2"),
        };
        WebAddress.Open(address);
    }

    public void OnMoreInfoEmailClick() => WebAddress.Open(HelpPage("accounts"));

    /// <summary>Returns the address of a help page in the player's language.</summary>
    static string HelpPage(string name) => $"#SERVER/pages/#LANG/{name}";

    /// <summary>Logs the player out at once, despite the method's name.</summary>
    public void DelayedLogout() => Main.Logout();
}
