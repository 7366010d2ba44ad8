namespace Vexillora.Client.Quests;

/// <summary>Developer page that shows the colours for quest levels.</summary>
public sealed class QuestColors : Component, IQuestPage
{
    /// <summary>Area that shows the selected colour.</summary>
    Element IndexField = null!;
    Text pagerField = null!;

    /// <summary>Index of the selected colour in <see cref="QuestsV2Manager.tierColors"/>.</summary>
    public int tierColorIndex;

    public void Draw() => OnStepColor("");

    /// <summary>Shows the next ("plus") or previous ("minus") colour.</summary>
    public void OnStepColor(string direction)
    {
        var last = QuestsV2Manager.tierColors.Length - 1;
        tierColorIndex = Math.Clamp(tierColorIndex + direction switch { "plus" => 1, "minus" => -1, _ => 0 }, 0, last);
        pagerField.Value = $"{tierColorIndex}/{last}";
        IndexField.ColorTo(.3, QuestsV2Manager.tierColors[tierColorIndex]).With(Ease.InSine);
    }

    void Close() => QuestsV2.Close();
}
