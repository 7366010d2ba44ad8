namespace Vexillora.Client.DevTools;

/// <summary>Developer screen that shows all controls of the engine, for trying them out.</summary>
[DeveloperScreen]
public sealed partial class Gallery : Component
{
    static readonly string[] Names = ["Rowena", "Barnabás", "Łucja", "Мирослава", "عبد الرحمن", "Jean-Baptiste de la Tour", "Żółć 🏰", "Otto", "Ağrı Dağı"];
    static readonly string[] Flags = ["hu", "pl", "us", "tr", "fr", "de", "cz", "ro", "ru"];
    /// <summary>Names of the theme's colours for the sample leagues and prizes.</summary>
    static readonly string[] LeagueColors = ["legend", "league", "goldtier", "silver", "bronze"];
    static readonly string[] SampleMessages =
    [
        "Well played!", "That castle was mine for exactly one round, and I want it back before the sun goes down.",
        "مرحبا، هل نلعب مرة أخرى؟", "Давай ещё раз 🙂", "No <b>markup</b> in what players write.",
        "Wer von euch weiß eigentlich, in welchem Jahr die Donaudampfschifffahrtsgesellschaft gegründet wurde? Ich habe es schon dreimal falsch geraten und jedes Mal ein Gebiet verloren.",
    ];

    readonly List<(string Text, bool IsOwn)> messages = [.. Enumerable.Range(0, 60).Select(i => (SampleMessages[i * 5 % SampleMessages.Length], i % 4 == 3))];

    VirtualList players = null!, chat = null!;
    ScrollArea prizes = null!;
    Element glyphs = null!;
    Dropdown year = null!;
    TextField message = null!;
    /// <summary>Text that was last typed or chosen in one of the sample controls, and the sample slider's value in percent.</summary>
    Text written = null!, percent = null!;
    Gauge round = null!;
    Bar fill = null!;
    Slider volume = null!;
    int selectedPlayer = -1;

    protected override void Created()
    {
        year.Options = [.. Enumerable.Range(0, 60).Select(i => $"{2026 - i}")];
        DrawIcons(UserInterface.Current!.Painter.Icons);
        ShowCastle();
        ShowArms3D();
        DrawPlayers();
        DrawChat();
        chat.JumpTo(messages.Count - 1, 1);
        prizes.Fill("prize", [.. Enumerable.Range(1, 25)], (card, level) =>
        {
            card.Tint = LeagueColors[level % 5];
            card.SetText("Text", $"Level {level}");
            var icon = level % 2 == 0 ? "coin" : "ruby";
            card.Need<Icon>("Icon").IconName = level % 3 == 0 ? "chest" : icon;
        });
    }

    void DrawIcons(IconSet icons) => glyphs.Fill("glyph", [.. icons.Names], (cell, name) =>
    {
        cell.Need<Icon>("Icon").IconName = name;
        cell.SetText("Text", name[(name.IndexOf('/') + 1)..]);
    });

    void DoNothing() { }
    void answer1() { } // called by the template "answer"

    /// <summary>Shows what the developer has typed into a text field, with the number of letters.</summary>
    void ShowText(string text) => written.Value = text == "" ? "…" : $"{text.Length} letters: {text}";
    void ShowOption(Dropdown dropdown) => written.Value = $"{dropdown.Value} (number {dropdown.SelectedIndex})";
    void RestartCountdown(Countdown countdown) => countdown.SecondsLeft = 10;
    /// <summary>Lowers the value of the sample slider, and of the sample progress bars, by 20 % of the range.</summary>
    void Decrease() => ChangeValue(-.2f);
    /// <summary>Raises the value of the sample slider, and of the sample progress bars, by 20 % of the range.</summary>
    void Increase() => ChangeValue(.2f);

    void ChangeValue(float difference)
    {
        volume.Value += difference;
        fill.FillTo(volume.Value);
        round.FillTo(volume.Value);
        percent.Value = $"{volume.Value:P0}";
    }

    /// <summary>Shows the value of the sample slider (0 to 1) in both progress bars, and as a percentage.</summary>
    void ShowValue(float value)
    {
        fill.Value = value;
        round.Value = value;
        percent.Value = $"{value:P0}";
    }

    void ScrollToFirst() => players.ScrollTo(0);
    /// <summary>Scrolls to the middle of the list, which has 10,000 sample rows.</summary>
    void ScrollToMiddle() => players.ScrollTo(5000, .5f);
    void ScrollToLast() => players.ScrollTo(9999);

    void DrawPlayers() => players.Fill([.. Enumerable.Range(0, 10_000)], i => i % 50 == 0 ? "league" : "ranked", (row, i) =>
    {
        if (i % 50 == 0)
        {
            row.Tint = LeagueColors[i / 50 % 5];
            row.SetText("Text", $"League {i / 50 + 1}");
            return;
        }
        row.SetText("Place", $"{i}.");
        row.SetText("Name", Names[i * 7 % Names.Length]);
        row.SetText("Points", $"{10_000 - i}");
        row.Need<Icon>("Flag").IconName = "flags/" + Flags[i % Flags.Length];
        row.Get<Button>()!.Selected = i == selectedPlayer;
    });

    void SelectPlayer(Button button)
    {
        if (players.ItemOf(button.Node) is < 0) return;
        selectedPlayer = players.ItemOf(button.Node);
        players.Refresh();
    }

    void DrawChat() => chat.Fill(messages, line => line.IsOwn ? "answered" : "said", (row, line) =>
    {
        row.SetText("Text", line.Text);
        if (!line.IsOwn) row.SetText("Name", Names[line.Text.Length % Names.Length]);
    });

    void SendMessage()
    {
        if (message.Value == "") return;
        messages.Add((message.Value, true));
        message.Value = "";
        DrawChat();
        chat.ScrollTo(messages.Count - 1, 1);
        message.Focus();
    }
}
