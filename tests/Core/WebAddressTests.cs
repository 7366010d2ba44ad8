namespace Vexillora.Core.Tests;

public sealed class WebAddressTests : Play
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
    public void Texts_lead_to_pages_of_the_own_server()
    {
        WebAddress.Open(Lang.Get("tos_url_1", "hu")!);

        Assert.Equal(["https://vexillora.example/pages/hu/terms#use"], opened);
    }

    [Theory]
    [InlineData("file:///etc/passwd")]
    [InlineData("rules.html")]
    [InlineData("calc.exe")]
    [InlineData("")]
    public void What_is_no_web_address_is_not_opened(string address)
    {
        WebAddress.Open(address);

        Assert.Empty(opened);
    }
}
