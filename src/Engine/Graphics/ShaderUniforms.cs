using System.Numerics;

namespace Vexillora.Engine.Graphics;

/// <summary>Shader uniforms by name, as set by a material, a light or a single object.</summary>
public sealed class ShaderUniforms
{
    enum Kind { Number, Vector3, Vector4, Array, Texture }

    struct Value
    {
        public string Name;
        public Kind Kind;
        public Vector4 Vector;
        public object? Reference;
    }

    Value[] values = [];
    int count;

    /// <summary>Increases with every change, so that objects with these values are drawn again.</summary>
    public int Version { get; private set; }

    public IEnumerable<string> Names => values.Take(count).Select(v => v.Name);

    public void Set(string name, float value) => SetValue(name, Kind.Number, new(value, 0, 0, 0));
    public void Set(string name, Vector3 value) => SetValue(name, Kind.Vector3, new(value, 0));
    public void Set(string name, Vector4 value) => SetValue(name, Kind.Vector4, value);

    /// <summary>Sets an array, which isn't copied. After changing its elements, set it again, so that objects with these values are redrawn.</summary>
    public void Set(string name, Vector4[] value) => SetValue(name, Kind.Array, default, value);

    public void Set(string name, Texture value) => SetValue(name, Kind.Texture, default, value);

    /// <summary>Returns a number or vector, padded with zeros; null if the value was never set or is of another type.</summary>
    public Vector4? Get(string name)
    {
        var index = Array.FindIndex(values, 0, count, v => v.Name == name);
        return index < 0 || values[index].Reference is not null ? null : values[index].Vector;
    }

    public ShaderUniforms Copy() => new() { values = [.. values], count = count };

    void SetValue(string name, Kind kind, Vector4 vector, object? reference = null)
    {
        var index = Array.FindIndex(values, 0, count, v => v.Name == name);
        if (index < 0)
        {
            if (count == values.Length) Array.Resize(ref values, Math.Max(4, count * 2));
            index = count++;
        }
        else if (reference is null && values[index].Reference is null && values[index].Vector == vector) return;
        Version++;
        values[index] = new Value { Name = name, Kind = kind, Vector = vector, Reference = reference };
    }

    /// <summary>Uploads textures to the graphics card. Returns false if the frame's time limit was reached.</summary>
    internal bool TryUpload(FrameBudget budget)
    {
        for (var i = 0; i < count; i++)
        {
            if (values[i].Reference is not Texture { IsOnGpu: false } texture) continue;
            _ = texture.OnGpu;
            if (budget.IsOver) return false;
        }
        return true;
    }

    internal void Apply(ShaderProgram program)
    {
        for (var i = 0; i < count; i++)
        {
            ref var v = ref values[i];
            switch (v.Kind)
            {
                case Kind.Number: program.Set(v.Name, v.Vector.X); break;
                case Kind.Vector3: program.Set(v.Name, new Vector3(v.Vector.X, v.Vector.Y, v.Vector.Z)); break;
                case Kind.Vector4: program.Set(v.Name, v.Vector); break;
                case Kind.Array: program.Set(v.Name, (Vector4[])v.Reference!); break;
                default: program.Set(v.Name, ((Texture)v.Reference!).OnGpu); break;
            }
        }
    }
}
