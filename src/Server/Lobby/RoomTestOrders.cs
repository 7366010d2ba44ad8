using Vexillora.Server.Players;
using Vexillora.Server.Questions;
using Vexillora.Server.Simulation;
using Vexillora.Server.Testing;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Lobby;

/// <summary>Creates sample rooms for developers and tests.</summary>
sealed class RoomTestOrders(FriendlyRooms rooms, ComputerPlayers computerPlayers)
{
    /// <summary>First id of the invented players who own sample rooms when there aren't enough computer players.</summary>
    const int FirstInventedId = 100_000_000;

    /// <summary>Opens as many public rooms as "count" says, of all kinds and languages.</summary>
    [TestOrder("rooms")]
    public void Open(TestOrder order)
    {
        int[] kinds = [32, 22, 12, 42];
        foreach (var number in Enumerable.Range(0, order.Number("count")))
        {
            // If there are more rooms than computer players, the other hosts only borrow a computer player's name.
            var like = computerPlayers.All[number % computerPlayers.All.Count];
            var host = number < computerPlayers.All.Count ? like
                : new Player { Id = FirstInventedId + number, Name = like.Name, Language = like.Language, Soldier = like.Soldier, Season = like.Season };
            var kind = kinds[number % kinds.Length];
            var map = kind switch { 42 => "", 12 => "FANTASY", _ => Languages.Maps[host.Language] };
            var room = rooms.Open(host, new RoomRules(kind, map, new QuestionSource { Topics = QuestionStore.EveryTopic }, HasHumanLord: false));
            room.IsPublic = true;
            rooms.UpdatePublicEntry(room);
        }
    }
}
