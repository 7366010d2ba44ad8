using System.Text.Json.Serialization;
using Vexillora.Server.Data;
using Vexillora.Server.Players;

namespace Vexillora.Server.Clans;

/// <summary>Players who stand together, with all that outlives them.</summary>
sealed class Clan : Document
{
    public const int MostMembers = 40;

    /// <summary>The best players of a season whose points count.</summary>
    const int Counted = 30;

    public string Name { get; set; } = "";
    public string Intro { get; set; } = "";
    public long Shield { get; set; }
    public int Language { get; set; }
    public long Founded { get; set; }
    public JoinMode JoinMode { get; set; }

    /// <summary>The lowest level that gets in, 0 where only invitations count.</summary>
    public int JoinLevel { get; set; }
    public ClanFlags Flags { get; set; }

    /// <summary>The week that Gold is of, by the calendar's number.</summary>
    public int Week { get; set; }
    public int Gold { get; set; }
    public int GoldBefore { get; set; }
    public int GoldBest { get; set; }
    public long GoldTotal { get; set; }
    public long Treasury { get; set; }

    public int PointsBefore { get; set; }
    public int PointsBest { get; set; }

    public List<Member> Members { get; set; } = [];

    /// <summary>Who has asked to come in and who was invited, each with the moment. Both hold a place free.</summary>
    public Dictionary<int, long> Requests { get; set; } = [];
    public Dictionary<int, long> Invitations { get; set; } = [];

    /// <summary>Until when a booster is free for the members: half, answ, aver, rang, build, wings, save.</summary>
    public Dictionary<string, long> Free { get; set; } = [];

    /// <summary>The clan that was asked to join forces, and the one that has asked; 0 for none.</summary>
    public int OfferTo { get; set; }
    public int OfferFrom { get; set; }

    [JsonIgnore]
    public int Places => MostMembers - Members.Count - Requests.Keys.Union(Invitations.Keys).Count();

    [JsonIgnore]
    public bool HasOffer => OfferTo + OfferFrom > 0;

    public Member? Find(int player) => Members.Find(member => member.Id == player);

    public int Points(int season) => Members.Select(member => member.PointsIn(season)).OrderDescending().Take(Counted).Sum();

    public void Earn(Member member, int gold)
    {
        member.Gold += gold;
        Gold += gold;
        GoldTotal += gold;
        Treasury += gold;
        GoldBest = Math.Max(GoldBest, Gold);
    }
}

sealed class Member
{
    public int Id { get; set; }
    public Rank Rank { get; set; }
    public long Joined { get; set; }
    public int Gold { get; set; }
    public int GoldBefore { get; set; }

    /// <summary>The season that he was last seen in, his points in it and in the one before.</summary>
    public int Season { get; set; }
    public int Points { get; set; }
    public int PointsBefore { get; set; }

    /// <summary>A resident's matches that are in the clan's gold already.</summary>
    public int Matches { get; set; }

    public int PointsIn(int season) => season == Season ? Points : season == Season - 1 ? PointsBefore : 0;

    /// <summary>Takes over how he stands now. True when that is new.</summary>
    public bool Follow(SeasonCount season)
    {
        if ((season.Number, season.Points) == (Season, Points)) return false;
        if (season.Number != Season) PointsBefore = PointsIn(season.Number - 1);
        (Season, Points) = (season.Number, season.Points);
        return true;
    }
}

enum Rank { Soldier, Officer, Deputy, Leader }

enum JoinMode { Invitation, Request, Open }

/// <summary>Bit by bit as clients read them.</summary>
[Flags]
enum ClanFlags { NameChanged = 1, NameChecked = 2, NoOffers = 4, NeverMerges = 8 }
