namespace Vexillora.Client.Quests;

/// <summary>
/// Part of the reward screen: asks the player to rate the game. Five stars open the game's page in the store, fewer stars ask for a comment.
/// </summary>
public sealed partial class RewardSceneV2
{
    /// <summary>Highest number of stars that the player can give the game.</summary>
    const int Stars = 5;

    /// <summary>The request to rate the game, and its parts: the text field for a comment, the text above the stars, and the stars.</summary>
    Element rating = null!, ratingCommentGo = null!, RatingInfo = null!, RatingStars = null!;

    /// <summary>Number of stars (1 to 5) with which the player rates the game; 0 until he has chosen them.</summary>
    public int actRating;

    public string ratingComment = "";

    public void DrawRating()
    {
        Show("rating1");
        ShowRatingPage(isComment: false);
        actRating = 0;
        SayRating(0);
        DrawRatingStars(0);
    }

    /// <summary>Shows the text field for the player's comment on the game, or the stars with which he rates it.</summary>
    void ShowRatingPage(bool isComment)
    {
        ratingCommentGo.SetActive(isComment);
        RatingInfo.SetActive(!isComment);
        RatingStars.SetActive(!isComment);
    }

    /// <summary>
    /// Sets the text above the stars with which the player rates the game. It thanks him for five stars, and otherwise asks for his rating.
    /// </summary>
    void SayRating(int star) => ((Text)RatingInfo).SetKey(star == Stars ? "reward_rating_2" : "reward_rating_1");

    void DrawRatingStars(int count)
    {
        foreach (var (i, star) in RatingStars.Elements.OfType<Icon>().Index()) star.IconName = i < count ? "star" : "star-empty";
    }

    void OnRatingStarClick(int star)
    {
        actRating = star;
        DrawRatingStars(star);
        SayRating(star);
    }

    /// <summary>
    /// Disables the OK button while the player is asked to rate the game and hasn't chosen any stars or written the required comment.
    /// </summary>
    protected override void Frame()
    {
        PlaceSignpostLabels();
        var isRating = state.StartsWith("rating", StringComparison.Ordinal) && RewardKind == "RATING";
        var isCommentMissing = state == "rating4" && ratingComment == "";
        if (isRating) okBtn.Enabled = actRating > 0 && !isCommentMissing;
    }

    void OnRatingOk()
    {
        switch (state)
        {
            case "rating1" when actRating == Stars:
                OpenMarket();
                SendRating();
                break;
            case "rating1" when actRating > 0:
                state = "rating4";
                ShowRatingPage(isComment: true);
                break;
            case "rating4" when ratingComment != "": SendRating(); break;
        }
    }

    void CommentChanged(string input) => ratingComment = input;

    void SendRating()
    {
        if (actRating == Stars) ratingComment = "5stars";
        ConnectionManager.SendRating(actRating, ratingComment);
        ForgetRating();
        if (actRating == Stars) Leave();
        else Main.AlertDraw("", Lang.Get("reward_rating_3"), true, false, nameof(SEND_RATING_CALLBACK));
    }

    /// <summary>Clears the request to rate the game. The server doesn't store it like a reward, so no confirmation is needed.</summary>
    void ForgetRating()
    {
        Main.ForgetReward(reward);
        reward = JsonValue.Missing;
        okBtn.Enabled = false;
    }

    /// <summary>Leaves this screen after the player has closed the message that thanks him for his rating.</summary>
    [OnOk("SEND_RATING_CALLBACK")]
    void SEND_RATING_CALLBACK() => Leave();

    static void OpenMarket()
    {
        if (Main.store is "" or "GOOGLE") WebAddress.Open(Main.marketurl_android);
        if (Main.store == "APPLE") WebAddress.Open(Main.marketurl_ios);
    }

    void OnRatingCloseClick()
    {
        ForgetRating();
        Leave();
    }
}
