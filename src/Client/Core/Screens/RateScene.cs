namespace Vexillora.Client.Core;

/// <summary>Screen on which the player rates the game with up to five stars and an optional comment.</summary>
public sealed class RateScene : Component
{
    Element Stars = null!;
    TextField Comment = null!;
    Button SendButton = null!;
    int stars;

    [HandlesMessage("rate")]
    static void Open(JsonValue message)
    {
        Main.rateData = message;
        Main.ChangeScene(nameof(RateScene));
    }

    protected override void Created() => Show(0);

    void OnStar(string number) => Show(int.Parse(number));

    /// <summary>Sets and shows how many stars the player gives the game.</summary>
    void Show(int count)
    {
        stars = count;
        foreach (var star in Stars.Elements.OfType<Icon>()) star.IconName = int.Parse(star.Name) <= stars ? "star" : "star-empty";
        SendButton.Enabled = stars > 0;
    }

    void Send()
    {
        ConnectionManager.SendRating(stars, Comment.Value);
        Leave();
    }

    void Later() => Leave();

    static void Leave()
    {
        ConnectionManager.SendRate(Main.rateData["id"].Int);
        Main.ChangeScene("HomeScene");
    }
}
