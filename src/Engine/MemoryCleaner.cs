using System.Runtime.InteropServices;

namespace Vexillora.Engine;

/// <summary>
/// Returns unused memory to the operating system. The garbage collector doesn't see how large images and meshes are, and the C library of Linux
/// keeps freed memory.
/// </summary>
public static partial class MemoryCleaner
{
    const int M_TRIM_THRESHOLD = -1, M_MMAP_THRESHOLD = -3, M_ARENA_MAX = -8; // options of mallopt(), from malloc.h

    /// <summary>Minimum milliseconds between two garbage collections by <see cref="Collect"/>.</summary>
    const long CollectInterval = 20_000;

    /// <summary>Minimum milliseconds before <see cref="Collect"/> compacts the heap again, which briefly freezes the game.</summary>
    const long CompactInterval = 30_000;

    /// <summary>Milliseconds between a garbage collection and the return of memory to the system, because finalizers free some of it later.</summary>
    const int TrimDelay = 1500;

    /// <summary>Frees memory of the graphics driver that isn't needed at present. Set by the window.</summary>
    internal static Action FreeDriverMemory { get; set; } = () => { };

    static bool isAllocatorConfigured, mayHaveGarbage = true;
    static long lastCollection, lastCompaction = Environment.TickCount64;

    /// <summary>Makes the C library of Linux return large freed blocks to the system at once. Must be called before anything else.</summary>
    public static void ConfigureAllocator()
    {
        if (!OperatingSystem.IsLinux()) return;
        try
        {
            // Only blocks from 1 MB on are returned at once. Drivers allocate smaller ones for each frame, and the system would have to clear
            // their memory every time.
            isAllocatorConfigured = mallopt(M_MMAP_THRESHOLD, 1 << 20) + mallopt(M_TRIM_THRESHOLD, 32 << 20) + mallopt(M_ARENA_MAX, 4) > 0;
        }
        catch (Exception e) when (e is DllNotFoundException or EntryPointNotFoundException)
        {
            // a C library without mallopt(), such as musl
        }
    }

    /// <summary>Collects garbage in the background, at most every 20 seconds. Call it while nothing moves, such as after a change of screens.</summary>
    /// <param name="neverFreeze">
    /// Whether even a short freeze must be avoided, such as during a match. If false, <see cref="Compact"/> may run, which frees more memory.
    /// </param>
    public static void Collect(bool neverFreeze = false)
    {
        var now = Environment.TickCount64;
        if (now - lastCollection < CollectInterval) return;
        lastCollection = now;
        mayHaveGarbage = true;
        if (!neverFreeze && now - lastCompaction > CompactInterval)
        {
            Compact();
            return;
        }
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
        TrimLater();
    }

    /// <summary>
    /// Compacts the heap and returns free memory to the system. Call it while nothing moves, because the game freezes for about 50 milliseconds.
    /// </summary>
    public static void Compact()
    {
        if (!mayHaveGarbage) return; // Collect() hasn't been called since the last compaction
        lastCompaction = Environment.TickCount64;
        mayHaveGarbage = false;
        FreeDriverMemory();
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        TrimLater();
    }

    /// <summary>
    /// Returns free memory to the system a little later, when finalizers and the window's thread have released the objects that the garbage
    /// collection found unused.
    /// </summary>
    static void TrimLater()
    {
        if (isAllocatorConfigured) Task.Delay(TrimDelay).ContinueWith(_ => malloc_trim(0), TaskScheduler.Default);
    }

    [LibraryImport("libc")]
    private static partial int mallopt(int option, int value);

    [LibraryImport("libc")]
    private static partial int malloc_trim(nint keep);
}
