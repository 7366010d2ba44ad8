namespace Vexillora.Client.Match;

/// <summary>
/// A booster for the present question. Its card turns up as soon as the question is there, can be used while it is face up, and
/// turns back before the time is over.
/// </summary>
public sealed class BoosterCard : Component
{
    const double LastChance = 2;

    sealed record Booster(string Word, Action Send, Func<SoundManager, SoundClip?> Sound);

    static readonly Dictionary<string, Booster> all = new()
    {
        ["half"] = new("HALF", ConnectionManager.SendCoopGameHalfBooster, sounds => sounds.boosterHalfSound),
        ["answ"] = new("ANSW", ConnectionManager.SendCoopGameAnswBooster, sounds => sounds.boosterAnswSound),
        ["aver"] = new("AVER", ConnectionManager.SendGameAvgBooster, sounds => sounds.boosterAvgSound),
        ["rang"] = new("RANG", ConnectionManager.SendGameRangBooster, sounds => sounds.boosterRangSound),
    };

    Tween? turning;

    /// <summary>"half", "answ", "aver" or "rang".</summary>
    public string Kind => ((Element)Node).Argument;

    Card Card => Node.GetAll<Card>().First();

    protected override void Hidden() => turning?.Stop();

    /// <summary>Shows the card if the player may use it now; "offers" is the match's list, such as "HALF,ANSW:FREE".</summary>
    public void Offer(string offers, double seconds)
    {
        turning?.Stop();
        var booster = all[Kind];
        var isOffered = offers.Contains(booster.Word);
        Node.SetActive(isOffered);
        if (!isOffered) return;
        Card.SetType(Kind).SetValue(offers.Contains(booster.Word + ":FREE") ? "free" : "1");
        Card.DrawBackSide();
        if (seconds <= LastChance) return;
        Card.TurnFrontSide(false);
        turning = World.Tweens.Start(Node, new Sequence().Wait(seconds - LastChance).Call(Card.TurnBackSide));
    }

    public void Withdraw()
    {
        turning?.Stop();
        Node.SetActive(false);
    }

    /// <summary>Asks the server for its effect; false when the card isn't face up.</summary>
    public bool Use()
    {
        if (Card.state != "front") return false;
        var booster = all[Kind];
        SoundManager.Play(booster.Sound(SoundManager.instance));
        booster.Send();
        GameLagLogger.UserActionBooster("UserActionBooster" + char.ToUpperInvariant(Kind[0]) + Kind[1..], 0);
        return true;
    }
}
