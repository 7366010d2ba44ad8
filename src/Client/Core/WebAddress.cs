using System.Diagnostics;

namespace Vexillora.Client.Core;

/// <summary>Opens web pages in the player's browser. Only http and https are allowed, because some addresses come from the server.</summary>
public static class WebAddress
{
    const string ServerPlaceholder = "#SERVER", LanguagePlaceholder = "#LANG";

    /// <summary>The last address for which no browser could be opened. The player can copy it instead.</summary>
    public static string unopened = "";

    /// <summary>Opens an address in the system's browser. Tests replace this function.</summary>
    public static Action<Uri> Browser { get; set; } = OpenWithSystem;

    public static bool IsWebAddress(string address, out Uri uri) =>
        Uri.TryCreate(address, UriKind.Absolute, out uri!) && uri.Scheme is "http" or "https" && uri.Host != "";

    /// <summary>Parses a web address and returns whether it is valid. "#SERVER" stands for the game's server, "#LANG" for the current language.</summary>
    public static bool TryParse(string address, out Uri uri)
    {
        if (address.StartsWith(ServerPlaceholder) && IsWebAddress(ServerVisit.ConfigAddress, out var configuration))
            address = configuration.GetLeftPart(UriPartial.Authority) + address[ServerPlaceholder.Length..];
        return IsWebAddress(address.Replace(LanguagePlaceholder, Lang.langId), out uri);
    }

    /// <summary>Opens a web address in the browser. "#SERVER" at its start stands for the game's server, "#LANG" for the current language.</summary>
    public static void Open(string address)
    {
        if (!TryParse(address, out var uri))
        {
            Log.Warn($"\"{address}\" isn't a web address, so it isn't opened.");
            return;
        }
        try
        {
            Browser(uri);
        }
        catch (Exception e) when (e is System.ComponentModel.Win32Exception or InvalidOperationException or FileNotFoundException)
        {
            OfferToCopy(uri, e.Message);
        }
    }

    /// <summary>Tells the player that no browser could be opened, and offers to copy the address. "reason" is only logged.</summary>
    static void OfferToCopy(Uri uri, string reason)
    {
        Log.Warn($"No browser could be opened for {uri}: {reason}");
        unopened = uri.AbsoluteUri;
        Main.AlertDraw("", Lang.Get("address_unopened") + "\n" + unopened, true, true, "COPY_ADDRESS");
    }

    [OnOk("COPY_ADDRESS")]
    static void Copy() => Clipboard.Text = unopened;

    // The address is passed as a single argument and not through a shell, which could execute parts of it.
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
        // On Linux and macOS, the helper program's exit code tells whether there is a browser.
        var world = World.Current;
        opener.EnableRaisingEvents = true;
        opener.Exited += (_, _) =>
        {
            var code = opener.ExitCode;
            opener.Dispose();
            if (code != 0) world.RunOnMainThread(() => OfferToCopy(uri, $"{start.FileName} ended with {code}"));
        };
    }
}
