namespace Vexillora.Server.Simulation;

/// <summary>
/// Creates the names of computer players: a first name that is common in their language, and a number behind "№", which no person's name
/// can contain.
/// </summary>
static class Names
{
    /// <summary>By language id: common first names of men and of women, separated by spaces.</summary>
    static readonly Dictionary<string, (string Men, string Women)> FirstNames = new()
    {
        ["xe"] = ("Arthur Edgar Felix Henry Oscar Rupert", "Alice Clara Edith Flora Ivy Mabel"),
        ["us"] = ("Austin Carter Dallas Hank Jesse Wyatt", "Daisy Dolly Georgia Hazel Josie Peggy"),
        ["hu"] = ("Bálint Csaba Gergő Lóránt Matyi Zsolt", "Boglárka Emőke Ilka Márta Piroska Zsófi"),
        ["ro"] = ("Andrei Bogdan Costin Horia Mircea Radu", "Anca Doina Ileana Mirela Oana Sanda"),
        ["xs"] = ("Alonso Bruno Diego Gaspar Hugo Tomás", "Alba Carmen Elvira Inés Lola Pilar"),
        ["es"] = ("Álvaro Curro Fermín Íñigo Jaime Rodrigo", "Blanca Candela Jimena Macarena Nuria Rocío"),
        ["bg"] = ("Асен Боян Веселин Калоян Огнян Стоян", "Биляна Дафина Елица Калина Радка Яна"),
        ["ru"] = ("Борис Глеб Егор Кузьма Матвей Степан", "Варвара Глаша Дуня Зоя Марфа Раиса"),
        ["cz"] = ("Bořek Hynek Jiří Matěj Vašek Zdeněk", "Běta Hanka Jitka Květa Liduška Růžena"),
        ["de"] = ("Anton Emil Fritz Gustav Konrad Ludwig", "Frieda Greta Hedwig Lotte Martha Wilma"),
        ["rs"] = ("Bogdan Dušan Lazar Miloš Relja Vuk", "Danica Desanka Jelica Milica Rada Zorka"),
        ["si"] = ("Andraž Blaž Gašper Jernej Matjaž Žiga", "Alenka Breda Mojca Neža Urška Zala"),
        ["fr"] = ("Anatole Basile Gaston Lucien Marcel Rémi", "Colette Fleur Joséphine Léonie Margot Odette"),
        ["pl"] = ("Bartosz Bolek Kazik Mieszko Wojtek Ziemek", "Basia Bronka Halina Jagna Kasia Wanda"),
        ["tr"] = ("Barış Cem Emre Kaan Orhan Yiğit", "Ayşe Defne Elif Gönül Leyla Zeynep"),
        ["br"] = ("Beto Caio Davi João Otávio Zeca", "Aline Bia Dalva Iara Luzia Rosa"),
        ["ar"] = ("Bautista Facundo Lautaro Nahuel Ramiro Santino", "Catalina Guadalupe Malena Milagros Paloma Valentina"),
    };

    /// <summary>Creates a computer player's name, such as "Arthur №6".</summary>
    /// <param name="language">Number of the language (see <see cref="Languages"/>).</param>
    /// <param name="sex">1 for male, 2 for female.</param>
    /// <param name="number">Number of the computer player among those of his language, from 1.</param>
    public static string Of(int language, int sex, int number)
    {
        var (men, women) = FirstNames[Languages.Ids[language]];
        var names = (sex == 1 ? men : women).Split(' ');
        return $"{names[number % names.Length]} №{number}";
    }
}
