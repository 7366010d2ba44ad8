using System.Numerics;

namespace Vexillora.Engine.Graphics;

/// <summary>Shader uniforms by name, as set by a material, a light or a single object.</summary>
public sealed class ShaderUniforms
{
    enum Kind { Number, Vector3, Vector4, Row, Texture }

    struct Value
    {
        public string Name;
        public Kind Kind;
        public Vector4 Vector;
        public object? Thing;
    }

    Value[] values = [];
    int count;

    /// <summary>Increases with every change, so that objects with these values are drawn again.</summary>
    public int Version { get; private set; }

    public IEnumerable<string> Names => values.Take(count).Select(v => v.Name);

    public void Set(string name, float value) => Put(name, Kind.Number, new(value, 0, 0, 0));
    public void Set(string name, Vector3 value) => Put(name, Kind.Vector3, new(value, 0));
    public void Set(string name, Vector4 value) => Put(name, Kind.Vector4, value);

    /// <summary>Sets an array. It isn't copied, so later changes to its elements take effect.</summary>
    public void Set(string name, Vector4[] value) => Put(name, Kind.Row, default, value);

    public void Set(string name, Texture value) => Put(name, Kind.Texture, default, value);

    /// <summary>Returns a number or vector, padded with zeros; null if the value was never set or is of another type.</summary>
    public Vector4? Get(string name)
    {
        var place = Array.FindIndex(values, 0, count, v => v.Name == name);
        return place < 0 || values[place].Thing is not null ? null : values[place].Vector;
    }

    public ShaderUniforms Copy() => new() { values = [.. values], count = count };

    void Put(string name, Kind kind, Vector4 vector, object? thing = null)
    {
        var place = Array.FindIndex(values, 0, count, v => v.Name == name);
        if (place < 0)
        {
            if (count == values.Length) Array.Resize(ref values, Math.Max(4, count * 2));
            place = count++;
        }
        else if (thing is null && values[place].Thing is null && values[place].Vector == vector) return;
        Version++;
        values[place] = new Value { Name = name, Kind = kind, Vector = vector, Thing = thing };
    }

    /// <summary>Uploads the textures among the values to the graphics card, one after the other, until the time limit.</summary>
    /// <returns>Whether all textures are uploaded.</returns>
    internal bool TryUpload(FrameBudget budget)
    {
        for (var i = 0; i < count; i++)
        {
            if (values[i].Thing is not Texture { IsOnGpu: false } texture) continue;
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
                case Kind.Row: program.Set(v.Name, (Vector4[])v.Thing!); break;
                default: program.Set(v.Name, ((Texture)v.Thing!).OnGpu); break;
            }
        }
    }
}
