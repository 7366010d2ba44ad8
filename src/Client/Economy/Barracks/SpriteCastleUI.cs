using Vexillora.Client.Miniatures.Castles;

namespace Vexillora.Client.Economy;

/// <summary>Small image of the castle that comes with a soldier level.</summary>
public sealed class SpriteCastleUI : Component
{
    public int level;

    public void Draw(int _level) => Node.GetOrAdd<SpriteCastle>().Draw(level = Math.Clamp(_level, 1, BarrackV2_helper.castleMaxLvl));
}
