namespace Vexillora.Server.Matches;

/// <summary>A step of the advisor who explains a newcomer's match: who speaks, what he shows, what he says.</summary>
/// <param name="Picture">The illustration: "castle", "guess", "land", "choice", "attack", "defend", "boosters" or "lord".</param>
public sealed record Advice(string Pose, string Picture, string English, string Hungarian, string German)
{
    public string TextFor(int langId) => langId switch { 2 => Hungarian, 8 => German, _ => English };
}

/// <summary>All that the advisor has to say, by the moment at which he says it.</summary>
static class Advices
{
    public static readonly IReadOnlyDictionary<string, Advice> Steps = new Dictionary<string, Advice>
    {
        ["short/AREAS"] = new("ADVISOR_TALK", "castle",
            "Welcome, commander! This castle is yours. Guard its three towers: without them the game is over.",
            "Üdvözlünk, parancsnok! Ez a vár a tiéd. Vigyázz a három tornyára: nélkülük vége a játéknak.",
            "Willkommen, Feldherr! Diese Burg gehört dir. Hüte ihre drei Türme: Ohne sie ist das Spiel vorbei."),
        ["GUESS"] = new("ADVISOR_TALK_2", "guess",
            "Now guess a number. You needn't know it exactly: the closest guess wins, and if two are equally close, the faster one.",
            "Most egy számot kell tippelned. Nem baj, ha nem tudod pontosan: a legközelebbi tipp nyer, egyforma távolságnál a gyorsabb.",
            "Schätze jetzt eine Zahl. Du musst sie nicht genau wissen: Die nächste gewinnt, bei gleichem Abstand die schnellere."),
        ["LAND"] = new("ADVISOR_TALK", "land",
            "Choose free land next to yours. The more land you have, the more points, and the more ways to attack later.",
            "Válassz szabad területet a tieid mellett. Minél több a földed, annál több a pontod, és annál több felé támadhatsz később.",
            "Wähle freies Land neben deinem. Je mehr Land, desto mehr Punkte, und desto mehr Wege zum Angriff."),
        ["ATTACK"] = new("ADVISOR_TALK_2", "attack",
            "It is your turn to attack. Choose foreign land next to yours. Once you have conquered it, it counts 400 points, whatever it counts now. A castle brings everything its owner has.",
            "Te támadsz! Válassz idegen területet a tieid mellett. Ha meghódítod, 400 pontot ér, akármennyit ér most. Egy vár mindent hoz, amije a gazdájának van.",
            "Du greifst an! Wähle fremdes Land neben deinem. Hast du es erobert, zählt es 400 Punkte, egal was es jetzt zählt. Eine Burg bringt alles, was ihr Besitzer hat."),
        ["CHOICE"] = new("ADVISOR_TALK", "choice",
            "Four answers, one is right. Take your time: here it counts what you know, not how fast you are.",
            "Négy válasz, egy helyes. Ne siess: itt az számít, amit tudsz, nem a gyorsaság.",
            "Vier Antworten, eine stimmt. Lass dir Zeit: Hier zählt, was du weißt, nicht wie schnell du bist."),
        ["TIE"] = new("ADVISOR_TALK", "guess",
            "You both knew it! Now the better guess wins the fight.",
            "Mindketten tudtátok! Most a jobb tipp nyeri a csatát.",
            "Ihr habt es beide gewusst! Jetzt gewinnt die bessere Schätzung den Kampf."),
        ["DEFEND"] = new("ADVISOR_TALK_2", "defend",
            "They are attacking you! Answer right and you hold your land, with 100 points on top.",
            "Megtámadtak! Ha jól válaszolsz, megvéded a földedet, és 100 pontot kapsz hozzá.",
            "Du wirst angegriffen! Antworte richtig, dann hältst du dein Land und bekommst 100 Punkte dazu."),
        ["BOOSTERS"] = new("MESSENGER_TALK_1", "boosters",
            "You will see signs on the map: wings take you to land far away, and a fortress makes your own land harder to take. Here they are free.",
            "Jeleket látsz majd a térképen: a szárnyakkal távoli földet is elérsz, az erőd pedig a sajátodat védi. Itt mindkettő ingyen van.",
            "Gleich siehst du Zeichen auf der Karte: Mit Flügeln erreichst du fernes Land, und eine Festung schützt dein eigenes. Hier kosten sie nichts."),
        ["coop/AREAS"] = new("ADVISOR_TALK", "lord",
            "You two against the Dark Lord! While you take land, one right answer of the two is enough.",
            "Ketten a Sötét Úr ellen! Amíg földet foglaltok, elég, ha egyikőtök jól válaszol.",
            "Ihr zwei gegen den Dunklen Fürsten! Solange ihr Land nehmt, genügt eine richtige Antwort von beiden."),
        ["coop/WAR"] = new("ADVISOR_TALK_2", "lord",
            "In the war you must both be right, to conquer as well as to defend.",
            "A háborúban mindkettőtöknek jól kell válaszolnia, támadáskor és védekezéskor is.",
            "Im Krieg müsst ihr beide richtig antworten, beim Erobern wie beim Verteidigen."),
    };
}
