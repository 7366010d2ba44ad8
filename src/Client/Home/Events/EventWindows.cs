namespace Vexillora.Client.Home;

/// <summary>Extends <see cref="Main"/> with properties that return the layout names of the event windows.</summary>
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
