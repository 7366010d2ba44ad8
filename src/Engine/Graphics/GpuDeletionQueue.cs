using System.Collections.Concurrent;

namespace Vexillora.Engine.Graphics;

/// <summary>
/// Deletes OpenGL objects that are no longer used. The garbage collector finds them on its own thread, but only the window's thread may
/// delete them, so they wait here.
/// </summary>
static unsafe class GpuDeletionQueue
{
    static readonly ConcurrentQueue<(GpuObjectKind Kind, uint Id)> Waiting = new();

    public static void Add(GpuObjectKind kind, uint id) => Waiting.Enqueue((kind, id));

    public static void Clear()
    {
        if (Waiting.IsEmpty) return;
        TextureUnits.Reset();
        while (Waiting.TryDequeue(out var entry))
        {
            var id = entry.Id;
            switch (entry.Kind)
            {
                case GpuObjectKind.Texture: Gl.DeleteTextures(1, &id); break;
                case GpuObjectKind.Buffer: Gl.DeleteBuffers(1, &id); break;
                case GpuObjectKind.VertexArray: Gl.DeleteVertexArrays(1, &id); break;
                case GpuObjectKind.Framebuffer: Gl.DeleteFramebuffers(1, &id); break;
                case GpuObjectKind.Renderbuffer: Gl.DeleteRenderbuffers(1, &id); break;
                default: Gl.DeleteProgram(id); break;
            }
        }
    }
}

enum GpuObjectKind { Texture, Buffer, VertexArray, Framebuffer, Renderbuffer, Program }
