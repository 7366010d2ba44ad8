using System.Globalization;
using System.Text.Json.Nodes;

namespace Vexillora.Server.Testing;

/// <summary>Lets tests change the server's date, so that days, weeks and seasons end on demand.</summary>
sealed class ClockTestOrders(Realm realm)
{
    /// <summary>
    /// Sets the server's date for tests: to "at", such as 2026-07-05T23:59:50Z, or forward by "ahead" seconds. If neither is given, the real date
    /// returns.
    /// </summary>
    [TestOrder("clock")]
    public JsonObject Move(TestOrder order)
    {
        realm.Time.MoveTo(OrderedDate(order));
        foreach (var session in realm.Online.ToArray()) realm.RollOverAndSendMyData(session.Player!);
        return new JsonObject { ["now"] = realm.Time.GetUtcNow().ToString("yyyy-MM-ddTHH:mm:ssZ", CultureInfo.InvariantCulture) };
    }

    /// <summary>Returns the date to which a test wants to set the server's clock; null for the real date.</summary>
    DateTimeOffset? OrderedDate(TestOrder order)
    {
        if (order.Has("at")) return ParseDate(order.Text("at"));
        return order.Has("ahead") ? realm.Time.GetUtcNow().AddSeconds(order.Number("ahead")) : null;
    }

    static DateTimeOffset ParseDate(string text) =>
        DateTimeOffset.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out var moment) && moment.Year is >= 2024 and < 2100
            ? moment
            : throw new ArgumentException($"\"{text}\" is no date between 2024 and 2099. One looks like 2026-07-05T23:59:50Z.");
}
