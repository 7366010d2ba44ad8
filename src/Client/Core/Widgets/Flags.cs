namespace Vexillora.Client.Core;

/// <summary>Shows the flag of a language.</summary>
public sealed class Flags : Component
{
    protected override void Created() => CreateIcons();

    /// <summary>
    /// Creates an icon for each language's flag, unless they exist already. All are hidden until <see cref="Draw"/> shows one of them.
    /// </summary>
    void CreateIcons()
    {
        if (Node.Children.Count > 0) return;
        foreach (var id in Lang.langIds.Skip(1)) Node.Add(new Icon(id) { IconName = "flags/" + id, Width = Length.Rest, Height = Length.Rest }).SetActive(false);
    }

    public void Draw(string langid)
    {
        CreateIcons(); // the flag may be drawn before Created has run
        foreach (var flag in Node.Children) flag.SetActive(flag.Name == langid);
    }

    /// <summary>Shows the flag of a language; pale if "active" is false.</summary>
    public void Draw2(string langid, bool active)
    {
        Draw(langid);
        if (Node.Children.FirstOrDefault(flag => flag.Name == langid) is Icon shown) shown.Opacity = active ? 1 : .3f;
    }

    /// <summary>Shows the flag of a language, which flashes and briefly grows.</summary>
    public void DrawWithFlash(string langid)
    {
        Draw(langid);
        foreach (var flag in Node.Children.OfType<Icon>().Where(flag => flag.ActiveSelf)) Shake.FlashAndScale(flag);
    }
}
