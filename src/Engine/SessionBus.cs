using System.Runtime.InteropServices;

namespace Vexillora.Engine;

/// <summary>Calls services of the Linux desktop through D-Bus.</summary>
static partial class SessionBus
{
    const string Gio = "libgio-2.0.so.0", Glib = "libglib-2.0.so.0", Gobject = "libgobject-2.0.so.0";
    const int G_BUS_TYPE_SESSION = 2, Timeout = 5000; // milliseconds

    /// <summary>Whether the desktop has a session bus. Without one, calls take long to fail.</summary>
    public static bool IsAvailable =>
        Environment.GetEnvironmentVariable("DBUS_SESSION_BUS_ADDRESS") is { Length: > 0 }
        || File.Exists(Path.Combine(Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR") ?? "/nowhere", "bus"));

    /// <summary>
    /// Returns the unique D-Bus name of the program that offers a service, in the form "(':1.42',)"; "" if there is none. It changes when the program
    /// restarts.
    /// </summary>
    public static string GetNameOwner(string service)
    {
        try
        {
            return Call("org.freedesktop.DBus", "GetNameOwner", ToVariant(service));
        }
        catch (IOException)
        {
            return "";
        }
    }

    /// <summary>Calls a service's method and returns its reply as text, such as "(42,)".</summary>
    /// <param name="arguments">Results of <see cref="ToVariant(string)"/> and similar methods.</param>
    public static string Call(string service, string method, params nint[] arguments)
    {
        var bus = Connect();
        try
        {
            var tuple = g_variant_new_tuple(arguments, (nuint)arguments.Length);
            var answer = g_dbus_connection_call_sync(bus, service, "/" + service.Replace('.', '/'), service, method, tuple, 0, 0, Timeout, 0, out var error);
            ThrowIfError(error);
            var text = g_variant_print(answer, 0);
            g_variant_unref(answer);
            return text;
        }
        finally
        {
            Disconnect(bus);
        }
    }

    /// <summary>Returns the program's only connection to the bus. It closes when <see cref="Disconnect"/> has been called as often as this method.</summary>
    public static nint Connect()
    {
        var bus = g_bus_get_sync(G_BUS_TYPE_SESSION, 0, out var error);
        ThrowIfError(error);
        g_dbus_connection_set_exit_on_close(bus, 0); // otherwise the end of the bus would also end the game
        return bus;
    }

    public static void Disconnect(nint bus) => g_object_unref(bus);

    public static nint ToVariant(string text) => g_variant_new_string(text);
    public static nint ToVariant(uint number) => g_variant_new_uint32(number);
    public static nint ToVariant(int number) => g_variant_new_int32(number);

    /// <summary>Returns a value that is written in GVariant's text format, such as "@as []" for an empty list of texts.</summary>
    public static nint ParseVariant(string constant)
    {
        var value = g_variant_parse(0, constant, 0, 0, out var error);
        ThrowIfError(error);
        return value;
    }

    static void ThrowIfError(nint error)
    {
        if (error == 0) return;
        var message = Marshal.PtrToStringUTF8(Marshal.ReadIntPtr(error, 8));
        g_error_free(error);
        throw new IOException(message);
    }

    [LibraryImport(Gio)]
    private static partial nint g_bus_get_sync(int kind, nint cancel, out nint error);

    [LibraryImport(Gio)]
    private static partial void g_dbus_connection_set_exit_on_close(nint bus, int exits);

    [LibraryImport(Gio, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint g_dbus_connection_call_sync(
        nint bus, string name, string path, string part, string method, nint arguments, nint answerType, int flags, int patience, nint cancel, out nint error);

    [LibraryImport(Glib, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint g_variant_new_string(string text);

    [LibraryImport(Glib)]
    private static partial nint g_variant_new_uint32(uint number);

    [LibraryImport(Glib)]
    private static partial nint g_variant_new_int32(int number);

    [LibraryImport(Glib, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint g_variant_parse(nint type, string text, nint limit, nint end, out nint error);

    [LibraryImport(Glib)]
    private static partial nint g_variant_new_tuple([In] nint[] children, nuint count);

    [LibraryImport(Glib, StringMarshalling = StringMarshalling.Utf8)]
    private static partial string g_variant_print(nint value, int withTypes);

    [LibraryImport(Glib)]
    private static partial void g_variant_unref(nint value);

    [LibraryImport(Gobject)]
    private static partial void g_object_unref(nint value);

    [LibraryImport(Glib)]
    private static partial void g_error_free(nint error);
}
