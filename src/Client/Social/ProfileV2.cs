namespace Vexillora.Client.Social;

/// <summary>Another player's profile, which lies on top of the screen below.</summary>
public static class ProfileV2_external
{
    public static int externalUserId;

    /// <summary>"request" or "invited" when it is opened from these lists of the own clan, else empty.</summary>
    public static string externalUserType = "";
}

/// <summary>The player's own profile.</summary>
public static class ProfileV2_my
{
    /// <summary>The page with which it opens.</summary>
    public static int startPage;

    /// <summary>The player has confirmed to leave a topic out.</summary>
    public static void TopicExclusionAlertCallback() { }
}
