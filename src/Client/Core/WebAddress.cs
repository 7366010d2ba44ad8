using System.Diagnostics;

namespace Vexillora.Client.Core;

/// <summary>Opens pages in the player's browser. Addresses come from outside, so only plain web addresses are let through.</summary>
public static class WebAddress
{
    const string OfServer = "#SERVER", InLanguage = "#LANG";

    /// <summary>The last address that no browser would open; the player can copy it.</summary>
    public static string unopened = "";

    /// <summary>Hands an address to the system; tests put a list in its place.</summary>
    public static Action<Uri> Browser { get; set; } = OpenWithSystem;

    public static bool IsWebAddress(string address, out Uri uri) =>
        Uri.TryCreate(address, UriKind.Absolute, out uri!) && uri.Scheme is "http" or "https" && uri.Host != "";

    /// <summary>Understands plain web addresses, "#SERVER/…" for what lies on the server that the game plays on, and "#LANG" in an address that exists in each language.</summary>
    public static bool Find(string address, out Uri uri)
    {
        if (address.StartsWith(OfServer) && IsWebAddress(Visit.ConfigAddress, out var configuration))
            address = configuration.GetLeftPart(UriPartial.Authority) + address[OfServer.Length..];
        return IsWebAddress(address.Replace(InLanguage, Lang.langId), out uri);
    }

    /// <summary>Opens an address, or a page of the server that the game plays on: the texts name those "#SERVER/…".</summary>
    public static void Open(string address)
    {
        if (!Find(address, out var uri))
        {
            Log.Warn($"\"{address}\" is no web address, so it isn't opened.");
            return;
        }
        try
        {
            Browser(uri);
        }
        catch (Exception e) when (e is System.ComponentModel.Win32Exception or InvalidOperationException or FileNotFoundException)
        {
            Show(uri, e.Message);
        }
    }

    /// <summary>What can't be opened here can be read elsewhere.</summary>
    static void Show(Uri uri, string reason)
    {
        Log.Warn($"No browser could be opened for {uri}: {reason}");
        unopened = uri.AbsoluteUri;
        Main.AlertDraw("", Lang.Get("address_unopened") + "\n" + unopened, true, true, "COPY_ADDRESS");
    }

    [OnOk("COPY_ADDRESS")]
    static void Copy() => Clipboard.Text = unopened;

    // The address is one argument of its own; no shell ever reads it.
    static void OpenWithSystem(Uri uri)
    {
        var start = OperatingSystem.IsWindows() ? new ProcessStartInfo("rundll32.exe", ["url.dll,FileProtocolHandler", uri.AbsoluteUri])
            : new ProcessStartInfo(OperatingSystem.IsMacOS() ? "open" : "xdg-open", [uri.AbsoluteUri]);
        if (Process.Start(start) is not { } opener) return;
        if (OperatingSystem.IsWindows())
        {
            opener.Dispose();
            return;
        }
        // On Linux and macOS the opener tells by its exit whether there is a browser at all.
        var world = World.Current;
        opener.EnableRaisingEvents = true;
        opener.Exited += (_, _) =>
        {
            var code = opener.ExitCode;
            opener.Dispose();
            if (code != 0) world.Later(() => Show(uri, $"{start.FileName} ended with {code}"));
        };
    }
}
