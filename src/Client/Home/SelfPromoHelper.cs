namespace Vexillora.Client.Home;

/// <summary>The picture with which the makers point to something of their own.</summary>
public sealed class SelfPromoHelper
{
    public static readonly SelfPromoHelper instance = new();

    public void StartLoading() { }
}
