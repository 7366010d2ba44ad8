using System.Text.Json.Nodes;
using Vexillora.Server.Company;
using Vexillora.Server.Players;

namespace Vexillora.Server.Friends;

/// <summary>How residents treat whoever wants to be their friend.</summary>
sealed class FriendlyResidents(Realm realm, Residents residents, FriendBook book, Letters letters)
{
    [After("friend_invite", 5, 30)]
    public void Accept(Player me, Deed deed)
    {
        if (book.Invitation(deed.For, me.Id) is { } invitation) residents.Send(me, "friend_accept", new JsonObject { ["code"] = invitation.Code });
    }

    /// <summary>His first letter says what he is. Where he understands nothing, he says once which words he knows.</summary>
    [After("friend_message", 4, 15)]
    public void Answer(Player me, Deed deed)
    {
        var you = realm.Players.Find(deed.For)!;
        var said = letters.Between(me.Id, you.Id).Where(letter => letter.Sender == me.Id).Select(letter => letter.Text).ToArray();
        var answer = Speech.Answer((string?)deed.Asked["message"] ?? "", me, you);
        if (answer == "") answer = Speech.Say("words", you);
        if (answer == Speech.Say("words", you) && Array.Exists(said, text => text.EndsWith(answer))) return;
        if (said.Length == 0 && answer != Speech.Say("tin", you)) answer = $"{Speech.Say("tin", you)} {answer}";
        residents.Send(me, "friend_message", new JsonObject { ["friendid"] = you.Id, ["message"] = answer });
    }
}
