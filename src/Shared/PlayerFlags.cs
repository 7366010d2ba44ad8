namespace Vexillora.Shared;

/// <summary>Settings and permissions of a player.</summary>
[Flags]
public enum PlayerFlags : long
{
    /// <summary>
    /// Whether the player has used the free save that VIPs (paying players) get each day. A save replaces a weak match of the day with a better one.
    /// </summary>
    FreeVipSaveUsed = 1L << 0,

    /// <summary>
    /// Whether the player has used today's free save, for which his clan has paid. A save replaces a weak match of the day with a better one.
    /// </summary>
    FreeClanSaveUsed = 1L << 1,

    OptionalQuestsAvailable = 1L << 2,
    Developer = 1L << 3,
    ChatBanned = 1L << 6,

    /// <summary>
    /// Whether the player has already chosen between opponents of his own language and of all languages. Until then, clients ask him.
    /// </summary>
    MatchingChosen = 1L << 7,

    /// <summary>Whether the player only wants opponents who speak his language.</summary>
    OwnLanguageOnly = 1L << 8,

    /// <summary>Whether the client measures delays in matches and reports them.</summary>
    LagLog = 1L << 9,

    /// <summary>Whether the player has changed the name that he chose first, which is possible only once.</summary>
    NameChanged = 1L << 11,

    NoClanInvitations = 1L << 12,
    NoFriendInvitations = 1L << 13,

    /// <summary>Whether the player has already held the one tournament that he can create per season.</summary>
    OwnTournamentUsed = 1L << 16,

    /// <summary>Whether the player doesn't want to test new questions.</summary>
    NoMiniQuiz = 1L << 18,

    /// <summary>Whether the player wants to translate questions into English.</summary>
    Translator = 1L << 19,

    /// <summary>Whether the player can host matches for an audience.</summary>
    Streamer = 1L << 20,

    /// <summary>Whether the server wants to recommend a clan to the player. His client then requests the recommendation.</summary>
    ClanRecommended = 1L << 21,

    /// <summary>Whether the player has registered or logged in with a mailed code, and must still choose a password.</summary>
    NeedsPassword = 1L << 22,

    /// <summary>Whether the player has changed the sex that he chose first, which is possible only once.</summary>
    SexChanged = 1L << 23,

    /// <summary>Whether the player has redeemed the gift code that comes in the box of the real board game.</summary>
    BoardGame = 1L << 30,

    /// <summary>Whether the player has already chosen between normal maps and maps that look like parchment.</summary>
    MapStyleChosen = 1L << 32,

    /// <summary>Whether the player wants maps that look like parchment.</summary>
    ParchmentMap = 1L << 33,
}
