/*
 * Builds the node tree of a match's 3D world once, when Area3D is created. CreateScenes fills the
 * fields for scenes, cameras and lights, and Created then copies them into the lists that the
 * switching methods loop over, so it has to run before those lists are made. Afterwards
 * SwitchCamera and ShowBattleground only turn these nodes on and off.
 */
using System.Numerics;
using Vexillora.Client.Map.Battlegrounds;
using Vexillora.Client.Miniatures.Land;
using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Map;

/// <summary>
/// Part of Area3D that creates the 3D scenes of a match: for waiting, the map, and the battlegrounds, where the players who answer a question
/// fight.
/// </summary>
public sealed partial class Area3D
{
    /// <summary>Positions of the waiting scene and of the battlegrounds. They are so far from the map that no camera sees another scene.</summary>
    static readonly Vector3 WaitingPosition = new(0, 0, 200), BattlegroundsPosition = new(0, 0, -200);

    void CreateScenes()
    {
        var waiting = Node.Add(new Node3D("Waiting") { Position = WaitingPosition });
        mainWaitingArea = waiting.Add(new Node3D("mainWaitingArea"));
        // Has to be a sibling of its camera, as in the other scenes: SwitchCamera turns off all
        // lights, then turns on those under the chosen camera's parent.
        mainLight = waiting.Add(new Light3D("mainLight") { Lighting = Assets3D.Lightings["day"] });
        mainCamera = waiting.Add(new Camera3D("Main Camera") { Background = new(.08f, .06f, .05f, 1) });

        var map = Node.Add(new Node3D("Map"));
        mapArea = map.Add<MapArea>();
        mapAreaLight = map.Add(new Light3D("mapAreaLight") { Lighting = Assets3D.Lightings["map"] });
        (mapAreaCamera_16x9, mapAreaCamera_4x3) = (MapCamera("mapAreaCamera_16x9", MapView.HalfHeight), MapCamera("mapAreaCamera_4x3", 5.6f));
        mapAreaCamera = mapAreaCamera_16x9;

        battlegroundsArea = Node.Add(new Node3D("battlegroundsArea") { Position = BattlegroundsPosition });
        // Cameras and light stand beside battlegroundsArea, not in it, because ShowBattleground
        // deactivates that node whenever no fight is shown.
        var around = Node.Add(new Node3D("Battlegrounds") { Position = BattlegroundsPosition });
        battlegroundsAreaLight = around.Add(new Light3D("battlegroundsAreaLight") { Lighting = Assets3D.Lightings["day"] });
        battlegroundsAreaCamera_16x9 = around.Add(new Camera3D("battlegroundsAreaCamera_16x9"));
        battlegroundsAreaCamera_4x3 = around.Add(new Camera3D("battlegroundsAreaCamera_4x3"));
        battlegroundsAreaCamera = battlegroundsAreaCamera_16x9;
        mcqAreas3Long = AddBattleground("mcqAreas3Long");
        mcqWar1Long = AddBattleground("mcqWar1Long");
        mcqWar2 = AddBattleground("mcqWar2");
        mcqCoop = AddBattleground("mcqCoop");
        gqAreas2 = AddBattleground("gqAreas2");
        gqAreas3 = AddBattleground("gqAreas3");
        gqWar2 = AddBattleground("gqWar2");

        // Leaves out the layer of the soldiers at the map's lower edge, which their own camera
        // draws as an overlay.
        Camera3D MapCamera(string name, float halfHeight)
        {
            var camera = new Camera3D(name)
            {
                HalfHeight = halfHeight,
                Position = MapView.MiddleInMatch + MapView.ToPlayer * 20,
                Near = 5,
                Far = 40,
                Background = new(.16f, .11f, .08f, 1),
                LayerMask = Layers.All & ~VxSoldier.PlayerboxCharacters,
                IsCoveredUntilFinished = true,
            };
            // Zoom later moves the camera by the same offset from its new middle but doesn't turn
            // it, so this direction stays.
            map.Add(camera).LookAt(MapView.MiddleInMatch);
            return camera;
        }
    }

    /// <summary>
    /// Creates a hidden battleground. The prefix "gq" selects GQArea, so "gqWar2" gets one, and any
    /// other name gets MCQArea.
    /// </summary>
    Node3D AddBattleground(string name)
    {
        var battleground = battlegroundsArea.Add(new Node3D(name));
        battleground.SetActive(false);
        if (name.StartsWith("gq", StringComparison.Ordinal)) battleground.Add<GQArea>();
        else battleground.Add<MCQArea>();
        return battleground;
    }
}
