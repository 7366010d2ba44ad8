using System.Text.Json.Nodes;
using Vexillora.Server.Players;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Ranklists;

/// <summary>Sample data of a championship that takes place in a real hall, with Hungarian players: its ranking list and description.</summary>
static class LiveChampionship
{
    /// <summary>Name by which clients request the championship's ranking list.</summary>
    public const string List = "rl_livechamp";

    /// <summary>
    /// Values of the championship's sample ranking list: number of players, points of the winner, difference in points between successive places, and
    /// number of successive places with equally many stars.
    /// </summary>
    const int PlayerCount = 30, WinnerPoints = 2400, PointsPerPlace = 57, PlacesPerMark = 2;
    static readonly int Hungarian = Array.IndexOf([.. Languages.Ids], "hu");

    /// <summary>Returns the players in the championship's sample ranking list: the first 30 Hungarian ones.</summary>
    public static IEnumerable<Player> Players(IEnumerable<Player> all) => all.Where(player => player.Language == Hungarian).Take(PlayerCount);

    /// <summary>Returns the points for a place. The winner has place 0.</summary>
    public static int Points(int place) => WinnerPoints - PointsPerPlace * place;

    /// <summary>Returns the mark (stars, or skulls if negative) that the ranking list shows for a place. The winner has place 0.</summary>
    public static int Mark(int place) => 7 - place / PlacesPerMark;

    /// <summary>
    /// Adds the title, description and web page of the championship, which takes place in a real hall, to the message with its ranking list.
    /// </summary>
    /// <param name="server">Address of the server, which also has the web page.</param>
    public static void Describe(JsonObject message, Uri server)
    {
        message["title"] = "Élő bajnokság";
        message["desc1"] = "Harminc lovag, egy terem, egy kupa.";
        message["desc2"] = "Szombatonként délután háromkor kezdünk, és addig játszunk, amíg egyetlen vár áll.";
        message["desc3"] = "A döntőt bárki megnézheti.";
        message["link"] = new Uri(server, "pages/hu/live").ToString();
        message["close"] = 0;
    }
}
