namespace Vexillora.Client.Match;

/// <summary>Banner that announces the next stage of the match, such as the distribution of free land.</summary>
public sealed class UICanvasStateChangesWindow : Component
{
    /// <summary>The banner, and its icons for the stages of the match, of which only the current one is shown.</summary>
    Element Banner = null!, stateGos = null!;
    Text Title = null!;

    public void Draw()
    {
        if (GameEngineV2Main.gameData is not { } game) return;
        UICanvas.ShowChildGameObject(stateGos, game.state);
        var isKnown = stateGos.Elements.Any(picture => picture.ActiveSelf);
        Banner.SetActive(isKnown);
        if (!isKnown) return;
        SoundManager.Play(SoundManager.instance.roundBarSound);
        if (game.phase != "STATECHANGE") return;
        Title.Value = Lang.Get("statechange_" + game.state.ToLowerInvariant());
        Banner.Open();
        if (Lang.langId == "hu") Announce(game.state);
    }

    static void Announce(string state)
    {
        var voices = SoundManager.voices;
        SoundManager.PlayNarration(state switch
        {
            "BASES" => voices.bases,
            "AREAS" => voices.spreading,
            "REST" => voices.expand,
            "WAR" => voices.battle,
            _ => null,
        });
    }
}
