namespace Vexillora.Client.Core;

/// <summary>Shows a player's level, from 1 to 25, as a number on a shield. The shield's design depends on the level, too.</summary>
public sealed class ShieldLvL : Component
{
    /// <summary>Designs of the shield. Each is used for five of the 25 levels.</summary>
    static readonly string[] tiers = ["bronze", "silver", "gold", "league", "legend"];

    public int lvl = 1;

    /// <summary>Shows the level that a player reaches with this number of season points.</summary>
    public void Draw(int score) => DrawLvL(CoopUtil.GetSeasonLevel(score));

    public void LvlPlus() => DrawLvL(lvl + 1);
    public void LvlMinus() => DrawLvL(lvl - 1);

    public void DrawLvL(int level)
    {
        lvl = Math.Clamp(level, 1, SoldierLevels.Highest);
        Node.Need<Icon>("Shield").IconName = "levels/" + tiers[(lvl - 1) * tiers.Length / SoldierLevels.Highest];
        Node.SetText("Level", lvl.ToString());
    }
}

/// <summary>Shows a player's level (1 to 25) on a shield. Stars or skulls below it show how well he did in a match or on a day.</summary>
public sealed class ShieldLvLStars : Component
{
    ShieldLvL Shield => Node.GetAll<ShieldLvL>().First();
    StarsForBox Stars => Node.GetAll<StarsForBox>().First();

    /// <summary>Shows the level that a player reaches with this number of season points.</summary>
    public void DrawShield(int score) => Shield.Draw(score);
    public void DrawShieldLvl(int lvl) => Shield.DrawLvL(lvl);
    public void DrawStars(int score) => Stars.DrawStars(score);
    public void HideAll() => Stars.HideAll();
}

/// <summary>Shows the result of a match or day: up to seven stars, skulls if the result is bad (below 0), or an empty star for 0.</summary>
public sealed class StarsForBox : Component
{
    /// <summary>Shows a result.</summary>
    /// <param name="score">Number of stars; negative for skulls, 0 for an empty star.</param>
    public void DrawStars(int score)
    {
        var (picture, count) = score switch
        {
            0 => ("star-empty", 1),
            > 0 => ("star", score),
            _ => ("skull", -Math.Max(score, -99)),
        };
        var size = Theme.Number(((Element)Node).Argument);
        Node.DestroyChildren();
        for (var i = 0; i < Math.Min(count, 7); i++) Node.Add(new Icon { IconName = picture, Size = size });
    }

    /// <summary>Removes all stars and skulls.</summary>
    public void HideAll() => Node.DestroyChildren();
}

/// <summary>
/// Shows the result of a day or tournament as an icon. Results go from -7 (seven skulls) to 7 (seven stars); for any other number, the icon is
/// hidden.
/// </summary>
public sealed class ResultMark : Component
{
    public const int Highest = 7;

    public void Draw(int score)
    {
        var mark = Node.Children.FirstOrDefault() as Icon ?? Node.Add(new Icon { Width = Length.Rest, Height = Length.Rest });
        mark.SetActive(Math.Abs(score) <= Highest);
        mark.Name = "D" + score;
        mark.IconName = "scores/" + Math.Clamp(score, -Highest, Highest);
    }
}
