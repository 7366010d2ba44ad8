using System.Text;

namespace Vexillora.Client.Core;

/// <summary>
/// Events from outside wait in one queue until the next frame. The queue is the only door between the network and the game,
/// so any thread may add to it.
/// </summary>
public sealed partial class Main
{
    public readonly record struct Task(string name, byte[] data);

    static readonly Lock queueDoor = new();
    public static Queue<Task> taskList = new();

    public static void AddTask(string name, string text = "")
    {
        var task = new Task(name, Encoding.UTF8.GetBytes(text));
        lock (queueDoor) taskList.Enqueue(task);
    }

    public static string GetTaskString(string name, byte[] data) => Encoding.UTF8.GetString(data);

    static bool TakeTask(out Task task)
    {
        lock (queueDoor) return taskList.TryDequeue(out task);
    }

    static void DropTasks()
    {
        lock (queueDoor) taskList = new();
    }

    /// <summary>
    /// Announces an event: every active object that has a method of this name is called before this returns.
    /// </summary>
    public static void BroadcastToAll(string name, object? argument = null) => World.Current.Broadcast(name, argument);

    /// <summary>Sets the state word and the text that the waiting scene shows, which has the same key unless another is named.</summary>
    public static void SetClientState(string word, string? textKey = null)
    {
        clientState = word;
        clientStateText = Lang.Get(textKey ?? word);
    }
}
