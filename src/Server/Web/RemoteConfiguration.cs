using System.Text.Json.Nodes;

namespace Vexillora.Server.Web;

/// <summary>The configuration that clients load before they connect: the server's address, web pages, and enabled features.</summary>
static class RemoteConfiguration
{
    /// <summary>Creates the configuration of the server at the given address.</summary>
    /// <param name="hasNews">
    /// Whether a season or holiday has just begun. Only then do clients show the image "promotion.jpg", which links to the news page.
    /// </param>
    public static JsonObject Of(Uri address, bool hasNews)
    {
        string Page(string name) => new Uri(address, name).ToString();

        var configuration = new JsonObject
        {
            ["server_address"] = $"ws://{address.Authority}/game",
            ["server_port"] = address.Port,
            ["tester_address"] = $"ws://{address.Authority}/game",
            ["network_latency_threshold"] = 5000,
            ["connActionTreshold"] = 1000,
            ["maintenance"] = false,
            ["message_url"] = "",
            ["minimal_client_version"] = "1.0.0",
            ["minimal_client_version_google"] = "1.0.0",
            ["minimal_client_version_apple"] = "1.0.0",
            ["client_log_days"] = 3,

            ["ad_provider"] = "admob",
            ["advert_google"] = true,
            ["advert_apple"] = true,
            ["adtracking"] = true,
            ["interstitialMaxErrorCounter"] = 3,
            ["rewardedMaxErrorCounter"] = 3,

            ["event_vip_skins"] = "SOCCERS",
            ["season_event_design"] = "",
            ["extra_event_design"] = "",
            ["extra_event_design_lang"] = "",
            ["massgame_create"] = true,
            ["boardgame_market_url"] = Page("pages/xe/shop"),
            ["home_play_menu_test_version"] = 2,
        };
        foreach (var language in Languages.Ids.Skip(1))
        {
            configuration["blog_url_" + language] = Page($"pages/{language}/news");
            configuration["help_url_" + language] = Page($"pages/{language}/rules");
            configuration["clan_help_url_" + language] = Page($"pages/{language}/clans");
            configuration["new_question_help_url_" + language] = Page($"pages/{language}/questions");
            configuration["promo_img_" + language] = hasNews ? Page("pictures/promotion.jpg") : "";
            configuration["promo_url_" + language] = Page($"pages/{language}/news");
        }
        return configuration;
    }
}
