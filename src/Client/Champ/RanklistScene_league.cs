namespace Vexillora.Client.Champ;

/// <summary>Season ranking for the player's language.</summary>
[DeveloperScreen]
public sealed class RanklistScene_league() : SingleRanklist("rl_season")
{
    protected override void Created() => LoadData();

    protected override void OnFillItem(int index, Element row) => RankRows.DrawSeason(row, act_data_list[index], IsGlobal);
}
