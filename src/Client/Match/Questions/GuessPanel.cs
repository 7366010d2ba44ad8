using System.Globalization;

namespace Vexillora.Client.Match;

/// <summary>
/// Panel with one player's guess. When the question has ended, it also shows the difference from the right answer, and the player's time.
/// </summary>
public sealed class GuessPanel : Component
{
    /// <summary>Width of a panel and distance between two panels, in layout units.</summary>
    public const float Width = 276, Gap = 16;

    /// <summary>Horizontal distance from the panel's centre to the texts that show how far the guess was off, and how long the player took.</summary>
    const float ResultOffset = 80;

    /// <summary>
    /// Difference between the guess and the right answer, time that the player took, frames that mark the best and the second best guess, and
    /// background.
    /// </summary>
    public Element Diff = null!, Time = null!, Highlite = null!, Highlite2 = null!, Background = null!;
    /// <summary>Icon for the rank of the guess, 1 or 2.</summary>
    public Icon Place = null!;
    public Text Name = null!, Guess = null!;

    /// <summary>The player who is shown; null while the panel is hidden.</summary>
    public GamePlayer? player;

    /// <summary>Whether the player hasn't guessed.</summary>
    bool isMissing;

    Element Panel => (Element)Node;

    protected override void Created() => Binding.Fill(this, Node);

    public void Hide()
    {
        player = null;
        Node.SetActive(false);
    }

    /// <summary>Shows a player who hasn't guessed yet, at position 1, 2 or 3 from the left.</summary>
    public void Draw(GamePlayer shownPlayer, string name, int slot)
    {
        Node.SetActive(true);
        player = shownPlayer;
        Panel.StopAnimation("move");
        Panel.X = PositionAt(slot - 1, 3);
        Panel.ShiftX = 0;
        Name.Value = name;
        Guess.Value = "...";
        GameEngineV2Main.SetUIPlayerColor(Background, shownPlayer.color);
        foreach (var part in (Element[])[Diff, Time, Highlite, Highlite2, Place])
        {
            part.SetActive(false);
            part.StopAnimation("move");
            part.ShiftX = 0;
        }
    }

    public void ShowGuess(int guess) => Guess.Value = guess < 0 ? "---" : guess.ToString(CultureInfo.InvariantCulture);

    /// <summary>Sets the texts for the guess, its difference from the right answer ("good"), and the player's time.</summary>
    public void ShowResult(int guess, int good, float milliseconds)
    {
        ShowGuess(guess);
        isMissing = guess < 0;
        Diff.SetText("Text", UICanvasGQWindow.CalcDiff(guess, good));
        Time.SetText("Text", (milliseconds / 1000).ToString("0.0#", Lang.Culture) + " " + Lang.Get("second"));
    }

    /// <summary>
    /// Moves the panel to the position for the rank of its guess, then shows the difference and the time. "place" is the rank (0 for the best, on the
    /// left), "count" the number of guesses.
    /// </summary>
    public void MoveToRank(int place, int count)
    {
        var after = .3 * (place + 1);
        Panel.MoveTo(PositionAt(place, count) - Panel.X, 0, .3).After(after);
        if (isMissing) return;
        foreach (var (part, x) in ((Element, float)[])[(Diff, -ResultOffset), (Time, ResultOffset)])
        {
            part.SetActive(true);
            part.Opacity = 0;
            part.FadeTo(1, .2).After(after + .3);
            part.MoveTo(x, 0, .3).After(after + .3);
        }
    }

    /// <summary>Marks this guess as the best one.</summary>
    public void ShowFirst()
    {
        Flashing.Start(Highlite, rest: 1, peak: .1f, times: 4, after: .6);
        ShowPlace(1);
    }

    /// <summary>Marks this guess as the second best.</summary>
    public void ShowSecond()
    {
        Highlite2.SetActive(true);
        ShowPlace(2);
    }

    /// <summary>Shows an icon for the rank of the guess, 1 or 2.</summary>
    void ShowPlace(int place)
    {
        Place.IconName = $"places/{place}";
        Place.SetActive(true);
    }

    static float PositionAt(int place, int count) => (place - (count - 1) / 2f) * (Width + Gap);
}
