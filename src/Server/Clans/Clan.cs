using System.Text.Json.Serialization;
using Vexillora.Server.Data;
using Vexillora.Server.Players;

namespace Vexillora.Server.Clans;

/// <summary>A clan with its members and everything else that is stored about it.</summary>
sealed class Clan : Document
{
    public string Name { get; set; } = "";
    public string Intro { get; set; } = "";

    /// <summary>The clan's coat of arms as a number of 13 digits (see <see cref="ClanNames.CanHaveShield"/>).</summary>
    public long Shield { get; set; }

    /// <summary>Number of the clan's language (see <see cref="Languages"/>).</summary>
    public int Language { get; set; }

    /// <summary>When the clan was founded (Unix time in seconds).</summary>
    public long Founded { get; set; }

    /// <summary>How players join: by invitation only, after a request, or freely.</summary>
    public JoinMode JoinMode { get; set; }

    /// <summary>Lowest soldier level with which players can join without an invitation; 0 if they need one.</summary>
    public int JoinLevel { get; set; }
    public ClanFlags Flags { get; set; }

    /// <summary>Number of the week in which <see cref="Gold"/> was earned (see <see cref="Players.Calendar.WeekNumber"/>).</summary>
    public int Week { get; set; }

    /// <summary>Gold that the members have earned this week.</summary>
    public int Gold { get; set; }

    /// <summary>Gold that the members earned in the previous week.</summary>
    public int GoldBefore { get; set; }

    /// <summary>Most gold that the members have ever earned in one week.</summary>
    public int GoldBest { get; set; }

    /// <summary>Gold that the members have earned since the clan was founded.</summary>
    public long GoldTotal { get; set; }

    /// <summary>Gold with which the clan can buy days on which its members use a booster (a card that helps in matches) for free.</summary>
    public long Treasury { get; set; }

    /// <summary>Season points that the clan had at the end of the previous season.</summary>
    public int PointsBefore { get; set; }

    /// <summary>Most season points that the clan has ever had.</summary>
    public int PointsBest { get; set; }

    public List<Member> Members { get; set; } = [];

    /// <summary>By player id: when he asked to join (Unix time in seconds). Each request reserves a place in the clan.</summary>
    public Dictionary<int, long> Requests { get; set; } = [];

    /// <summary>By player id: when he was invited (Unix time in seconds). Each invitation reserves a place in the clan.</summary>
    public Dictionary<int, long> Invitations { get; set; } = [];

    /// <summary>By kind of booster card, such as "half" (removes two wrong answers): until when members can use it for free (Unix time in seconds).</summary>
    public Dictionary<string, long> Free { get; set; } = [];

    /// <summary>Id of the clan to which this one has offered to merge; 0 for none.</summary>
    public int OfferTo { get; set; }

    /// <summary>Id of the clan that has offered this one to merge; 0 for none.</summary>
    public int OfferFrom { get; set; }

    /// <summary>Number of players whom the clan can still admit. Requests and invitations reserve places.</summary>
    [JsonIgnore]
    public int FreePlaces => ClanRules.MaxMembers - Members.Count - Requests.Keys.Union(Invitations.Keys).Count();

    /// <summary>Whether the clan has made or received an offer to merge.</summary>
    [JsonIgnore]
    public bool HasOffer => OfferTo + OfferFrom > 0;

    public Member? Find(int player) => Members.Find(member => member.Id == player);

    /// <summary>Returns the clan's points in a season: the sum of its best members' season points.</summary>
    public int Points(int season) => Members.Select(member => member.PointsIn(season)).OrderDescending().Take(ClanRules.MembersCounted).Sum();

    /// <summary>Adds gold that a member has earned to his own counter and to those of the clan.</summary>
    public void Earn(Member member, int gold)
    {
        member.Gold += gold;
        Gold += gold;
        GoldTotal += gold;
        Treasury += gold;
        GoldBest = Math.Max(GoldBest, Gold);
    }
}

/// <summary>A clan's stored data about one of its members.</summary>
sealed class Member
{
    /// <summary>Id of the player.</summary>
    public int Id { get; set; }

    public Rank Rank { get; set; }

    /// <summary>When the member joined the clan (Unix time in seconds).</summary>
    public long Joined { get; set; }

    /// <summary>Gold that the member has earned for the clan this week.</summary>
    public int Gold { get; set; }

    /// <summary>Gold that the member earned for the clan in the previous week.</summary>
    public int GoldBefore { get; set; }

    /// <summary>Number of the season in which the member earned <see cref="Points"/>.</summary>
    public int Season { get; set; }

    /// <summary>Season points of the member in the season whose number is <see cref="Season"/>.</summary>
    public int Points { get; set; }

    /// <summary>Season points that the member earned in the previous season, whose number is <see cref="Season"/> - 1.</summary>
    public int PointsBefore { get; set; }

    /// <summary>
    /// For a computer player: number of ranked matches that he had played when the clan last got gold for them. Not used for people.
    /// </summary>
    public int Matches { get; set; }

    public int PointsIn(int season)
    {
        if (season == Season) return Points;
        return season == Season - 1 ? PointsBefore : 0;
    }

    /// <summary>Updates the season points that the clan has stored for the member. Returns whether they have changed.</summary>
    public bool UpdateSeason(SeasonCount season)
    {
        if ((season.Number, season.Points) == (Season, Points)) return false;
        if (season.Number != Season) PointsBefore = PointsIn(season.Number - 1);
        (Season, Points) = (season.Number, season.Points);
        return true;
    }
}

/// <summary>Rank of a member in his clan, lowest first.</summary>
enum Rank { Soldier, Officer, Deputy, Leader }

/// <summary>How players can join a clan: only with an invitation, by a request that the clan accepts, or without asking.</summary>
enum JoinMode { Invitation, Request, Open }
