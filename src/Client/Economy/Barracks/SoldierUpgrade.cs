namespace Vexillora.Client.Economy;

/// <summary>Window that announces a new level of the player's soldier.</summary>
public sealed class SoldierUpgrade : Component
{
    /// <summary>
    /// Whether the player has earned the new level with season points, instead of buying it. Such a level also brings a reward, which is announced
    /// next.
    /// </summary>
    [ResetOn(ResetEvent.Login)] public static bool normalUpgrade;

    /// <summary>Heading of the window, and the title that the player gets with the new level, such as "Gatekeeper".</summary>
    Text text1 = null!, text2 = null!;
    Element Window = null!;

    protected override void FirstFrame()
    {
        Draw();
        Window.Open();
        Particles.Play(Window, "confetti");
        SoundManager.Play(SoundManager.instance.reward_zene_fx);
    }

    /// <summary>Updates the level, because the reply to a purchase may arrive before the player's new data.</summary>
    void OnMyDataChanged() => Draw();

    void Draw()
    {
        var level = Main.myData["soldier"].Int;
        var reward = Main.rewardData;
        if (reward["reward"] == "LEVELUP" && int.TryParse(reward["info"].Text.Split(',')[0], out var points)) level = CoopUtil.GetSeasonLevel(points);
        text1.Value = Lang.Get("reward_scene_lvlup_title");
        text2.Value = Lang.Get("season_lvl_title_" + level);
        Node.Need<ShieldLvL>("SHIELD_LVL").DrawLvL(level);
    }

    void OnClose()
    {
        if (normalUpgrade)
        {
            Main.TraceLog("Normal upgrade");
            normalUpgrade = false;
            TutorialV2.Show(new TutorialV2DefaultData
            {
                id = "soldier_normal_upgrade",
                message = Lang.Get("soldier_normal_upgrade"),
                character = "ADVISOR_TALK",
            }, false);
        }
        Node.Destroy();
    }
}
