namespace Vexillora.Server.Matches;

/// <summary>Creates the bots that fill the teams of a mass duel. They need names, because each team's best members are shown at the end.</summary>
static class MassDuelBots
{
    const int FirstId = 3, Ids = 96; // bots have the ids from 3 to 98

    static readonly string[] Names =
    [
        "Ada", "Bruno", "Cleo", "Dario", "Edda", "Falk", "Greta", "Hugo", "Ines", "Jonas", "Kira", "Luca", "Mira", "Nils", "Orla",
        "Pablo", "Quinn", "Rosa", "Sami", "Tilda", "Ugo", "Vera", "Wanda", "Xenia", "Yara", "Zeno", "Anouk", "Balint", "Csilla", "Dragan",
    ];

    public static Member Create(int number, Random random)
    {
        var level = random.Pick(Rules.Bots);
        var name = "Robot " + Names[number % Names.Length] + (number < Names.Length ? "" : $" {number / Names.Length + 1}");
        return new Member(new PlayerInfo(FirstId + number % Ids, name) { Soldier = level.Soldier }, level);
    }
}
