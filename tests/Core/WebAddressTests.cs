namespace Vexillora.Core.Tests;

public sealed class WebAddressTests : ClientTest
{
    readonly List<string> opened = [];
    readonly Action<Uri> browser = WebAddress.Browser;

    public WebAddressTests() => WebAddress.Browser = uri => opened.Add(uri.ToString());

    public override void Dispose()
    {
        WebAddress.Browser = browser;
        base.Dispose();
    }

    [Fact]
    public void Links_in_texts_open_the_servers_pages_in_the_players_language()
    {
        Lang.langId = "de";
        WebAddress.Open(Lang.Get("tos_url_1", "hu")!);
        WebAddress.Open(Main.marketurl_android);

        Assert.Equal(["https://vexillora.example/pages/hu/terms#use", "https://vexillora.example/pages/de/news"], opened);
    }

    [Theory]
    [InlineData("file:///etc/passwd")]
    [InlineData("rules.html")]
    [InlineData("calc.exe")]
    [InlineData("")]
    public void Other_addresses_than_web_addresses_are_not_opened(string address)
    {
        WebAddress.Open(address);

        Assert.Empty(opened);
    }
}
