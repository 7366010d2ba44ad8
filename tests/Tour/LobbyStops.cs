namespace Vexillora.Tour;

/// <summary>Playing with friends: the inn's hall, its rooms, mass duels and the run over the islands.</summary>
static class LobbyStops
{
    public static void Hub(Guide guide)
    {
        guide.Become("""{"Trials":[]}""");
        guide.Open("FriendlyGameMainScene");
        guide.Photograph("Hub", 1.5);
        guide.Click("publicRoomsBtn");
        guide.Photograph("Hub-rooms", 1.5);
        guide.Order("""{"do":"rooms","count":40}""");
        guide.Wait(4);
        guide.Until("more rooms", () => guide.Game.World.Find<Engine.Text>("Num")?.Value.Length > 1);
        guide.Click("refreshBtn");
        guide.Photograph("Hub-many-rooms", 1.5);
        guide.Open("FriendlyGameMainSceneV1");
        guide.Until("the list", () => guide.IsOpen("publicRoomsPanel"));
        guide.Photograph("Hub-first", 1.5);
    }
}
