namespace Vexillora.Client.Match;

/// <summary>
/// Card of a booster, which helps with the current question. It turns face up when the question appears, can be used until two
/// seconds before the end, and then turns back.
/// </summary>
public sealed class BoosterCard : Component
{
    /// <summary>Time before the end of the question at which the card turns face down.</summary>
    const double SecondsBeforeEnd = 2;

    /// <summary>Name of a booster in the server's offers, method that tells the server that it is used, and its sound.</summary>
    sealed record Booster(string Word, Action Send, Func<SoundManager, SoundClip?> Sound);

    static readonly Dictionary<string, Booster> all = new()
    {
        ["half"] = new("HALF", ConnectionManager.SendCoopGameHalfBooster, sounds => sounds.boosterHalfSound),
        ["answ"] = new("ANSW", ConnectionManager.SendCoopGameAnswBooster, sounds => sounds.boosterAnswSound),
        ["aver"] = new("AVER", ConnectionManager.SendGameAvgBooster, sounds => sounds.boosterAvgSound),
        ["rang"] = new("RANG", ConnectionManager.SendGameRangBooster, sounds => sounds.boosterRangSound),
    };

    Tween? turning;

    /// <summary>
    /// Name of the booster: "half" removes two wrong answers, "answ" shows what others chose, "aver" suggests a number, and "rang" shows a
    /// range that contains the right number.
    /// </summary>
    public string Kind => ((Element)Node).Argument;

    Card Card => Node.GetAll<Card>().First();

    protected override void Hidden() => turning?.Stop();

    /// <summary>
    /// Shows the card if the player can use the booster now, otherwise hides it. "offers" lists all usable boosters, such as "HALF,ANSW:FREE"
    /// (":FREE" if it costs no card); "seconds" is the time left for the question.
    /// </summary>
    public void Offer(string offers, double seconds)
    {
        turning?.Stop();
        var booster = all[Kind];
        var isOffered = offers.Contains(booster.Word);
        Node.SetActive(isOffered);
        if (!isOffered) return;
        Card.SetType(Kind).SetValue(offers.Contains(booster.Word + ":FREE") ? "free" : "1");
        Card.DrawBackSide();
        if (seconds <= SecondsBeforeEnd) return;
        Card.TurnFrontSide(false);
        turning = World.Tweens.Start(Node, new Sequence().Wait(seconds - SecondsBeforeEnd).Call(Card.TurnBackSide));
    }

    /// <summary>Hides the card at once.</summary>
    public void Withdraw()
    {
        turning?.Stop();
        Node.SetActive(false);
    }

    /// <summary>Tells the server that the player uses the booster. Returns false if its card isn't face up.</summary>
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
