using Vexillora.Client.Map.Areas;

namespace Vexillora.Client.Map;

/// <summary>
/// Part of MapAreaElement that shows the fortress, gifts, icons of booster cards that can be used here, and the name of a player who is choosing an
/// area.
/// </summary>
public sealed partial class MapAreaElement
{
    /// <summary>Icon of the gift (a booster card) that lies on this area; null if there is none.</summary>
    Node3D? mapEventGo;
    ParticleEffect? selectAreaVFX;

    void DrawHints()
    {
        DrawWings();
        DrawFortress();
        DrawBuild();
        if (Game.phase != "SELECTION") parts.MassGameSelection.SetActive(false);
        parts.Distribution.SetActive(false);
    }

    /// <summary>Seconds before the area shows that a booster card can be used on it. They differ, so that the areas do this one after another.</summary>
    double HintDelay => 1.5 + .05 * data.id;

    /// <summary>Lets the player click the area if he can use the booster card "wings" here, to attack distant land.</summary>
    void DrawWings()
    {
        parts.Wings.SetActive(false);
        if (!data.is_wings_available) return;
        parts.ClickArea.SetActive(true);
        clickable = true;
        CallLater(nameof(ShowWings), HintDelay);
    }

    /// <summary>Shows the icon of the booster card "wings", if the player can still use it to attack this area.</summary>
    public void ShowWings()
    {
        if (clickable && data.is_wings_available) ShowHint(parts.Wings);
    }

    void DrawFortress()
    {
        parts.FortressExplode.SetActive(false);
        if (data.fortress == parts.Fortress.ActiveSelf) return;
        parts.Fortress.SetActive(data.fortress);
        if (data.fortress)
        {
            if (Game.phase == "BUILDING") Play("build");
            return;
        }
        parts.FortressExplode.SetActive(true);
        SoundManager.Play(SoundManager.instance.castleCollapseSounds);
        CallLater(nameof(ClearFortress), 2);
    }

    /// <summary>Hides the explosion of a destroyed fortress.</summary>
    public void ClearFortress() => parts.FortressExplode.SetActive(false);

    /// <summary>Lets the player click the area if he can use the booster card "build" here, for a fortress or a tower.</summary>
    void DrawBuild()
    {
        parts.FortressIsAvailable.SetActive(false);
        parts.TowerBuild.SetActive(false);
        if (!data.is_fortress_available) return;
        if (data.is_base)
        {
            clickable = data.towers < 3;
            parts.TowerBuild.SetActive(clickable);
            parts.ClickArea.SetActive(clickable);
        }
        else if (!data.fortress)
        {
            clickable = true;
            parts.ClickArea.SetActive(true);
            CallLater(nameof(ShowFortressIsAvailable), HintDelay);
        }
    }

    /// <summary>Shows the pale preview of a fortress, if the player can still build it here with the booster card "build".</summary>
    public void ShowFortressIsAvailable()
    {
        if (clickable && data is { is_fortress_available: true, is_base: false }) ShowHint(parts.FortressIsAvailable);
    }

    /// <summary>
    /// Makes "hint" rise out of the ground: an icon or pale tower, which tells that the player can use a booster card on this area.
    /// </summary>
    void ShowHint(Node3D hint)
    {
        if (hint.ActiveSelf) return;
        hint.SetActive(true);
        var place = hint.Position;
        hint.Position = place with { Y = -1 };
        hint.MoveTo(place, .3);
        LiftUpAndColoriseTown(ActingPlayer?.color ?? "none");
    }

    /// <summary>Shows the gift (a booster card) that lies on this area, and removes it when a player has won the area.</summary>
    void DrawMapEvent()
    {
        var gift = Game.mapevent;
        var isHere = gift.area == data.id;
        if (isHere && gift.pnum == 0)
        {
            mapEventGo ??= parts.AddGift(gift.name);
            return;
        }
        if (mapEventGo is null) return;
        mapEventGo.Destroy();
        mapEventGo = null;
        if (!isHere) return; // somebody took it while the connection was lost
        Play("pickup");
        SoundManager.Play(SoundManager.instance.mySelection);
    }

    /// <summary>Shows the name of an opponent at his castle while he is choosing an area.</summary>
    void DrawNamePlate()
    {
        var isOpponentChoosing = Game.phase == "SELECTION" && ActingPlayer is { } acting && acting != GameEngineV2Main.myPlayer;
        var isShown = isOpponentChoosing && data.is_base && ActingPlayer == data.ownerData;
        parts.Timer.SetActive(isShown);
        if (isShown) parts.Timer.Draw(ActingPlayer!);
    }

    public void ShowChangeValueVFX() => Play("value");

    ParticleEffect Play(string effect) => ParticleEffect.Play(parts.Town, Assets3D.Effects[effect], new(0, MapMeshes.Floor, 0));

    void RemoveSelectEffect()
    {
        if (selectAreaVFX is { IsDestroyed: false } effect) effect.Node.Destroy();
        selectAreaVFX = null;
    }
}
