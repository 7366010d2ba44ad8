using System.Globalization;

namespace Vexillora.Client.Quests;

/// <summary>Small label with a number, which marks a position on a progress bar.</summary>
public sealed class QuestsV2PointBubble : Component
{
    /// <summary>
    /// Shows a score. "direction" is where the label points ("up" or "down"). "iconType" is "icon" for the icon "iconName", "shield" for the soldier
    /// level "shieldLvl", or empty for neither.
    /// </summary>
    public void Draw(int score, string iconType, string iconName, int shieldLvl, string direction)
    {
        if (direction is "up" or "down")
        {
            Node.Show("bubbleUp", direction == "up");
            Node.Show("bubbleDown", direction == "down");
            Node.Need<Element>("line").ShiftY = direction == "up" ? 3 : -4;
        }
        Node.SetText("scoreText", score.ToString(CultureInfo.InvariantCulture));
        if (iconType is not ("icon" or "shield" or "")) return;
        var icons = Node.Need<Element>("icons");
        var shield = Node.Need<ShieldLvL>("shield");
        icons.SetActive(iconType == "icon");
        shield.Node.SetActive(iconType == "shield");
        if (iconType == "icon") foreach (var icon in icons.Elements) icon.SetActive(icon.Name == iconName);
        if (iconType == "shield") shield.DrawLvL(shieldLvl);
    }
}
