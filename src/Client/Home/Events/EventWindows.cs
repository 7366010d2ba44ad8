namespace Vexillora.Client.Home;

/// <summary>Layout names of the event windows, as members of <see cref="Main"/>.</summary>
public static class EventWindows
{
    extension(Main main)
    {
        public string eventBlackFriday => nameof(EventWindowBlackFriday);
        public string eventNewYear => nameof(EventWindowNewYear);
        public string eventValentine => nameof(EventWindowValentine);
        public string eventDragonFoundation => nameof(EventDragonFoundation);
        public string eventEaster => nameof(EventWindowEaster);
        public string boardgameEvent => nameof(EventWindowBoardgame);

        public static void DrawBoardgameEvent() => Main.DrawEventWindow(Main.instance.boardgameEvent);
    }
}
