using System.Runtime.CompilerServices;

namespace Vexillora.Core.Tests;

/// <summary>Stands on the stage and writes down what it hears, as a screen would.</summary>
sealed class Witness : Component
{
    public readonly List<string> Heard = [];

    void Hear(object? argument = null, [CallerMemberName] string name = "") => Heard.Add(argument switch
    {
        null => name,
        string text => $"{name}={text}",
        string?[] texts => $"{name}={string.Join(',', texts)}",
        _ => name,
    });

    void FilteredName() => Hear();
    void OnMyAccountSoldiersData(JsonValue data) => Hear(data);
    void OnRoomPublicSend() => Hear();
    void OnMassgameCreate() => Hear();
    void OnMassgameJoin() => Hear();
    void OnSelectVipskin(string outcome) => Hear(outcome);
    void OnBuySoldier(string outcome) => Hear(outcome);
    void OnUnlockCastle(string outcome) => Hear(outcome);
    void OnSelectCastle(string outcome) => Hear(outcome);
    void SetSavePointsDatas_updated(string error) => Hear(error);
    void OnSeasonQListInfo(JsonValue data) => Hear(data);
    void HandleBackendClanResponse(string?[] answer) => Hear(answer);
    void ClanPromoteResponse() => Hear();
    void ClanDemoteResponse() => Hear();
    void OnClanExchange() => Hear();
    void OnClanMergeRequestSuccess() => Hear();
    void OnClanMergeRejectSuccess() => Hear();
    void OnClanMergeAcceptSuccess() => Hear();
    void OnClanMergeRevokeSuccess() => Hear();
    void OnQMarkSkipCallback() => Hear();
    void OnQReadSkipCallback() => Hear();
    void OnQVoteSkipCallback() => Hear();
    void OnQDupliSkipCallback() => Hear();
    void OnQMarkSaveCallback() => Hear();
    void OnQDuplingSaveCallback() => Hear();
    void OnQVoteSaveCallback() => Hear();
    void OnQSendSaveCallback() => Hear();
    void OnQSendSavePrivateCallback() => Hear();
    void OnQDeletePrivateQuesionDoneCallback() => Hear();
}
