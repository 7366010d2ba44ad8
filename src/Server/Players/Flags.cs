namespace Vexillora.Server.Players;

/// <summary>Settings and permissions of a player. Clients read the same bits.</summary>
[Flags]
enum Flags : long
{
    FreeVipSaveUsed = 1L << 0,
    FreeClanSaveUsed = 1L << 1,
    OptionalQuestsAvailable = 1L << 2,
    Developer = 1L << 3,
    ChatBanned = 1L << 6,
    MatchingChosen = 1L << 7,
    OwnLanguageOnly = 1L << 8,
    LagLog = 1L << 9,
    NameChanged = 1L << 11,
    NoClanInvitations = 1L << 12,
    NoFriendInvitations = 1L << 13,
    OwnTournamentUsed = 1L << 16,
    NoMiniQuiz = 1L << 18,
    Translator = 1L << 19,
    Streamer = 1L << 20,
    ClanRecommended = 1L << 21,
    NeedsPassword = 1L << 22,
    SexChanged = 1L << 23,
    BoardGame = 1L << 30,
    MapStyleChosen = 1L << 32,
    ParchmentMap = 1L << 33,
}
