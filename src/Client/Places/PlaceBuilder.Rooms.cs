using System.Numerics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Places;

/// <summary>Builds floors, walls, beams and windows.</summary>
public sealed partial class PlaceBuilder
{
    /// <summary>Builds floor boards that run towards the viewer.</summary>
    public void Boards(float wide, float deep, string finish = "floor-board", float board = .34f)
    {
        Mason.Block("soot", V(0, -.09f, 0), V(wide, .04f, deep));
        for (var x = -wide / 2; x < wide / 2; x += board)
        {
            var cut = (Random.NextSingle() - .5f) * deep * .6f; // each row has two boards, joined at a random position
            foreach (var (from, to) in new[] { (-deep / 2, cut), (cut, deep / 2) })
                Slab(finish, V(x + board / 2, -.06f - Random.NextSingle() * .008f, (from + to) / 2), V(board - .012f, .06f, to - from - .012f), soft: .012f);
        }
    }

    /// <summary>Builds a floor of uneven flagstones.</summary>
    public void Flagstones(float wide, float deep, string finish = "flagstone", float stone = .62f)
    {
        Mason.Block("soot", V(0, -.10f, 0), V(wide, .04f, deep));
        for (var z = -deep / 2; z < deep / 2;)
        {
            var row = stone * (.8f + .35f * Random.NextSingle());
            for (var x = -wide / 2 - stone * Random.NextSingle(); x < wide / 2;)
            {
                var length = stone * (.8f + .8f * Random.NextSingle());
                Slab(finish, V(x + length / 2, -.07f - Random.NextSingle() * .014f, z + row / 2), V(length - .03f, .07f, row - .03f), soft: .03f);
                x += length;
            }
            z += row;
        }
    }

    /// <summary>How far the timber of a wall stands out from its plaster, in metres.</summary>
    public const float Timber = .11f;

    /// <summary>Builds a plastered wall with a timber frame, facing the viewer. Objects that hang on it need z = <see cref="Timber"/>.</summary>
    /// <param name="field">Approximate distance between two posts, in metres.</param>
    public void TimberWall(float wide, float tall, float field = 1.7f, string plaster = "wall-plaster", string timber = "frame-wood", bool braced = true)
    {
        Slab(plaster, V(0, 0, -.10f), V(wide, tall, .20f), cell: .3f);
        for (var x = -wide / 2; x < wide / 2 - .05f;)
        {
            var length = MathF.Min(.45f + .4f * Random.NextSingle(), wide / 2 - x);
            Slab("wall-stone", V(x + length / 2, 0, .02f), V(length - .014f, .34f, .12f + .03f * Random.NextSingle()), soft: .03f, cell: .5f);
            x += length;
        }
        foreach (var y in (float[])[.34f, tall * .62f, tall - .16f]) Slab(timber, V(0, y, .03f), V(wide, .16f, .10f), soft: .02f);
        var fields = Math.Max(1, (int)MathF.Round(wide / field));
        for (var i = 0; i <= fields; i++)
        {
            var x = (i / (float)fields - .5f) * (wide - .18f);
            Slab(timber, V(x, .34f, .04f), V(.18f, tall - .34f, .12f), soft: .02f);
            if (!braced || i == fields) continue;
            var next = x + (wide - .18f) / fields;
            var (from, to) = i % 2 == 0 ? (x, next) : (next, x);
            Mason.Beam(timber, V(from, tall * .62f + .1f, .02f), V(float.Lerp(from, to, .8f), tall - .1f, .02f), .08f, .13f);
        }
    }

    /// <summary>Builds a wall of large stones in rows.</summary>
    public void StoneWall(float wide, float tall, string finish = "wall-stone", float stone = .62f)
    {
        Mason.Block("soot", V(0, 0, -.16f), V(wide, tall, .10f));
        var high = stone * .58f;
        for (float y = 0, row = 0; y < tall - .05f; y += high, row++)
        {
            var rest = MathF.Min(high, tall - y);
            for (var x = -wide / 2; x < wide / 2 - .02f;)
            {
                var length = MathF.Min(stone * (.75f + .6f * Random.NextSingle()), wide / 2 - x);
                if (wide / 2 - x - length < stone * .4f) length = wide / 2 - x;
                var stands = Random.NextSingle() * .035f;
                Slab(finish, V(x + length / 2, y, -.10f + stands / 2), V(length - .022f, rest - .022f, .18f + stands), soft: .035f, cell: .5f);
                x += length;
            }
        }
    }

    /// <summary>Builds the boards of a ceiling, and below them beams that run towards the viewer.</summary>
    public void Ceiling(float wide, float deep, float high, int beams = 5, string timber = "dark-wood")
    {
        Slab("old-board", V(0, high + .24f, 0), V(wide, .06f, deep), cell: .6f);
        for (var i = 0; i < beams; i++) Slab(timber, V((i + .5f) / beams * wide - wide / 2, high, 0), V(.24f, .25f, deep), soft: .035f, cell: .5f);
    }

    /// <summary>Builds a window with luminous panes, a deep frame and a sill.</summary>
    /// <param name="glass">Surface material of the panes, or "night" or "day" for a view of the land outside.</param>
    /// <param name="snow">Whether snow lies on the sill and in the corners.</param>
    public void Window(float wide, float tall, string glass = "night", bool snow = false, string frame = "frame-wood")
    {
        if (glass is "night" or "day") Outside(wide, tall, glass);
        else Mason.Plate(glass, .02f, new(-wide / 2, 0), new(wide / 2, 0), new(wide / 2, tall), new(-wide / 2, tall));
        foreach (var x in sides) Slab(frame, V(x * (wide / 2 + .05f), -.04f, 0), V(.12f, tall + .12f, .24f), soft: .02f);
        Slab(frame, V(0, tall, 0), V(wide + .30f, .13f, .27f), soft: .02f);
        Slab(frame, V(0, -.10f, .04f), V(wide + .40f, .10f, .34f), soft: .02f);
        Slab(frame, V(0, 0, .025f), V(.055f, tall, .06f), soft: .01f);
        Slab(frame, V(0, tall * .56f, .025f), V(wide, .055f, .06f), soft: .01f);
        if (!snow) return;
        foreach (var (x, y, r) in new[] { (-.5f, 0f, 1.0f), (-.22f, 0f, .7f), (.5f, 0f, .85f), (.27f, 0f, .55f), (-.5f, .595f, .55f), (.5f, .595f, .6f) })
            Mason.Within(Matrix4x4.CreateScale(1, .55f, .25f) * Matrix4x4.CreateTranslation(x * (wide - .1f), tall * y + .01f, .02f),
                () => Mason.Ball("snow", default, wide * .16f * r, 1, 12));
    }

    /// <summary>Adds a visible ray of light that falls from a window into the room. Width and height are those of the window.</summary>
    /// <param name="way">Direction and length of the ray: metres to the right, upwards and into the room.</param>
    public void Ray(float wide, float tall, Vector3 way, string light = "ray")
    {
        // several crossing sheets look like a solid ray from every side
        foreach (var share in (float[])[.3f, .7f])
        {
            Sheet(V(-wide / 2, tall * share, .04f), V(wide, 0, 0));
            Sheet(V((share - .5f) * wide, 0, .04f), V(0, tall, 0));
        }

        void Sheet(Vector3 from, Vector3 side)
        {
            const int steps = 6;
            var f = LightRays.Finish(light);
            var across = Vector3.Cross(side, way);
            int Corner(int u, int v) => LightRays.Point(from + side * (u + (u - .5f) * .3f * v / steps) + way * v / steps, across, new(u, v / (float)steps), f);
            for (var v = 0; v < steps; v++) LightRays.Quad(Corner(0, v), Corner(1, v), Corner(1, v + 1), Corner(0, v + 1));
        }
    }

    /// <summary>Whether a window already shows the moon or the sun. All other windows leave it out.</summary>
    bool isSkyLit;

    /// <summary>Builds the view from a window in thin layers: sky, hills, firs, and the moon or the sun.</summary>
    void Outside(float wide, float tall, string hour)
    {
        SurfaceFinish top = Mason.Finish(hour + "-sky"), low = Mason.Finish(hour + "-horizon");
        int Corner(float x, float y, SurfaceFinish f) => Mason.Point(V(x * wide / 2, y, .006f), Vector3.UnitZ, default, f);
        Mason.Quad(Corner(-1, 0, low), Corner(1, 0, low), Corner(1, tall, top), Corner(-1, tall, top));
        var (light, hill) = hour == "night" ? ("moon", "night-snow") : ("sun", "day-hill");
        if (!isSkyLit) Mason.At(wide * .24f, tall * .78f, .006f, 0, () => Mason.Plate(light, .004f, Ring(wide * .085f)));
        isSkyLit = true;
        for (var i = 0; i < 14 && hour == "night"; i++)
        {
            var (x, y) = ((Random.NextSingle() - .5f) * wide * .9f, tall * (.5f + .45f * Random.NextSingle()));
            Mason.At(x, y, .006f, 0, () => Mason.Plate("moon", .002f, Ring(.005f + .006f * Random.NextSingle(), 4)));
        }
        var shift = Random.NextSingle() * 6;
        foreach (var (layer, high, wave) in new[] { (0, .34f, shift), (1, .20f, shift * 2 + 1) })
        {
            float Height(float x) => tall * (high + .06f * MathF.Sin(x * 5 + wave));
            for (var i = 0; i < 6; i++)
            {
                var x = ((i + .2f + .6f * Random.NextSingle()) / 6 - .5f) * wide * .94f;
                var size = (.10f + .09f * layer) * (.7f + .5f * Random.NextSingle()) * tall;
                Mason.At(x, Height(x) - size * .1f, .012f + layer * .012f, 0,
                    () => Mason.Plate(hour + "-fir", .003f, new(-size * .22f, 0), new(size * .22f, 0), new(0, size)));
            }
            Vector2[] ridge = [.. Enumerable.Range(0, 9).Select(i => (i / 8f - .5f) * wide).Select(x => new Vector2(x, Height(x)))];
            Mason.At(0, 0, .014f + layer * .012f, 0, () => Mason.Plate(hill, .003f, [new(-wide / 2, 0), .. ridge, new(wide / 2, 0)]));
        }
    }

    static Vector2[] Ring(float r, int sides = 20) => OutdoorParts.Ring(r, sides);

    /// <summary>Builds a part of a wall where the plaster has fallen off the bricks.</summary>
    public void Bricks(int rows = 4, int across = 3)
    {
        for (var row = 0; row < rows; row++)
            for (var i = 0; i < across - (row == 0 || row == rows - 1 ? 1 : 0); i++)
            {
                var x = (i - across / 2f + (row % 2) * .5f) * .235f + (Random.NextSingle() - .5f) * .02f;
                Mason.Block("brick", V(x, row * .105f, .004f), V(.22f, .092f, .035f + .015f * Random.NextSingle()), soft: .012f);
            }
    }
}
