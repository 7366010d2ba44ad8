using System.Numerics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Places;

/// <summary>Part of PlaceBuilder: floors, walls, beams and windows.</summary>
public sealed partial class PlaceBuilder
{
    /// <summary>Builds floor boards that run towards the viewer.</summary>
    public void Boards(float width, float depth, string finish = "floor-board", float board = .34f)
    {
        Static.Block("soot", V(0, -.09f, 0), V(width, .04f, depth));
        for (var x = -width / 2; x < width / 2; x += board)
        {
            var cut = (Random.NextSingle() - .5f) * depth * .6f; // each row has two boards, joined at a random position
            foreach (var (from, to) in new[] { (-depth / 2, cut), (cut, depth / 2) })
                Slab(finish, V(x + board / 2, -.06f - Random.NextSingle() * .008f, (from + to) / 2), V(board - .012f, .06f, to - from - .012f), soft: .012f);
        }
    }

    /// <summary>Builds a floor of uneven flagstones.</summary>
    public void Flagstones(float width, float depth, string finish = "flagstone", float stone = .62f)
    {
        Static.Block("soot", V(0, -.10f, 0), V(width, .04f, depth));
        for (var z = -depth / 2; z < depth / 2;)
        {
            var row = stone * (.8f + .35f * Random.NextSingle());
            for (var x = -width / 2 - stone * Random.NextSingle(); x < width / 2;)
            {
                var length = stone * (.8f + .8f * Random.NextSingle());
                Slab(finish, V(x + length / 2, -.07f - Random.NextSingle() * .014f, z + row / 2), V(length - .03f, .07f, row - .03f), soft: .03f);
                x += length;
            }
            z += row;
        }
    }

    /// <summary>How far a wall's timber frame stands out from its plaster, in metres. Objects that hang on the wall need this z coordinate.</summary>
    public const float Timber = .11f;

    /// <summary>Builds a plastered wall with a timber frame, facing the viewer.</summary>
    /// <param name="braced">Whether there are diagonal beams between the posts.</param>
    /// <param name="field">Approximate distance between two posts, in metres.</param>
    public void TimberWall(float width, float height, float field = 1.7f, string plaster = "wall-plaster", string timber = "frame-wood", bool braced = true)
    {
        Slab(plaster, V(0, 0, -.10f), V(width, height, .20f), cell: .3f);
        for (var x = -width / 2; x < width / 2 - .05f;)
        {
            var length = MathF.Min(.45f + .4f * Random.NextSingle(), width / 2 - x);
            Slab("wall-stone", V(x + length / 2, 0, .02f), V(length - .014f, .34f, .12f + .03f * Random.NextSingle()), soft: .03f, cell: .5f);
            x += length;
        }
        foreach (var y in (float[])[.34f, height * .62f, height - .16f]) Slab(timber, V(0, y, .03f), V(width, .16f, .10f), soft: .02f);
        var fields = Math.Max(1, (int)MathF.Round(width / field));
        for (var i = 0; i <= fields; i++)
        {
            var x = (i / (float)fields - .5f) * (width - .18f);
            Slab(timber, V(x, .34f, .04f), V(.18f, height - .34f, .12f), soft: .02f);
            if (!braced || i == fields) continue;
            var next = x + (width - .18f) / fields;
            var (from, to) = i % 2 == 0 ? (x, next) : (next, x);
            Static.Beam(timber, V(from, height * .62f + .1f, .02f), V(float.Lerp(from, to, .8f), height - .1f, .02f), .08f, .13f);
        }
    }

    /// <summary>Builds a wall of large stones in rows.</summary>
    public void StoneWall(float width, float height, string finish = "wall-stone", float stone = .62f)
    {
        Static.Block("soot", V(0, 0, -.16f), V(width, height, .10f));
        var rowHeight = stone * .58f;
        for (float y = 0, row = 0; y < height - .05f; y += rowHeight, row++)
        {
            var rest = MathF.Min(rowHeight, height - y);
            for (var x = -width / 2; x < width / 2 - .02f;)
            {
                var length = MathF.Min(stone * (.75f + .6f * Random.NextSingle()), width / 2 - x);
                if (width / 2 - x - length < stone * .4f) length = width / 2 - x;
                var relief = Random.NextSingle() * .035f;
                Slab(finish, V(x + length / 2, y, -.10f + relief / 2), V(length - .022f, rest - .022f, .18f + relief), soft: .035f, cell: .5f);
                x += length;
            }
        }
    }

    /// <summary>Builds the boards of a ceiling, and below them beams that run towards the viewer.</summary>
    public void Ceiling(float width, float depth, float height, int beams = 5, string timber = "dark-wood")
    {
        Slab("old-board", V(0, height + .24f, 0), V(width, .06f, depth), cell: .6f);
        for (var i = 0; i < beams; i++) Slab(timber, V((i + .5f) / beams * width - width / 2, height, 0), V(.24f, .25f, depth), soft: .035f, cell: .5f);
    }

    /// <summary>Builds a window with luminous panes, a deep frame and a sill.</summary>
    /// <param name="glass">Surface material of the panes, or "night" or "day" for a view of the land outside.</param>
    /// <param name="snow">Whether snow lies on the sill and in the corners.</param>
    public void Window(float width, float height, string glass = "night", bool snow = false, string frame = "frame-wood")
    {
        if (glass is "night" or "day") Outside(width, height, glass);
        else Static.Plate(glass, .02f, new(-width / 2, 0), new(width / 2, 0), new(width / 2, height), new(-width / 2, height));
        foreach (var x in sides) Slab(frame, V(x * (width / 2 + .05f), -.04f, 0), V(.12f, height + .12f, .24f), soft: .02f);
        Slab(frame, V(0, height, 0), V(width + .30f, .13f, .27f), soft: .02f);
        Slab(frame, V(0, -.10f, .04f), V(width + .40f, .10f, .34f), soft: .02f);
        Slab(frame, V(0, 0, .025f), V(.055f, height, .06f), soft: .01f);
        Slab(frame, V(0, height * .56f, .025f), V(width, .055f, .06f), soft: .01f);
        if (!snow) return;
        foreach (var (x, y, r) in new[] { (-.5f, 0f, 1.0f), (-.22f, 0f, .7f), (.5f, 0f, .85f), (.27f, 0f, .55f), (-.5f, .595f, .55f), (.5f, .595f, .6f) })
            Static.Within(Matrix4x4.CreateScale(1, .55f, .25f) * Matrix4x4.CreateTranslation(x * (width - .1f), height * y + .01f, .02f),
                () => Static.Ball("snow", default, width * .16f * r, 1, 12));
    }

    /// <summary>Adds a visible ray of light that falls from a window into the room. Width and height are those of the window.</summary>
    /// <param name="way">Direction and length of the ray: metres to the right, upwards and into the room.</param>
    /// <param name="light">Surface material of the ray, such as "ray".</param>
    public void Ray(float width, float height, Vector3 way, string light = "ray")
    {
        // several crossing sheets look like a solid ray from every side
        foreach (var fraction in (float[])[.3f, .7f])
        {
            Sheet(V(-width / 2, height * fraction, .04f), V(width, 0, 0));
            Sheet(V((fraction - .5f) * width, 0, .04f), V(0, height, 0));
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

    /// <summary>
    /// Whether the moon or the sun has been drawn behind a window of this room. It is drawn only once, although the room can have several windows.
    /// </summary>
    bool hasMoonOrSun;

    /// <summary>Builds the view from a window in thin layers: sky, hills, firs, and the moon or the sun. "hour" is "night" or "day".</summary>
    void Outside(float width, float height, string hour)
    {
        SurfaceFinish top = Static.Finish(hour + "-sky"), low = Static.Finish(hour + "-horizon");
        int Corner(float x, float y, SurfaceFinish f) => Static.Point(V(x * width / 2, y, .006f), Vector3.UnitZ, default, f);
        Static.Quad(Corner(-1, 0, low), Corner(1, 0, low), Corner(1, height, top), Corner(-1, height, top));
        var (light, hill) = hour == "night" ? ("moon", "night-snow") : ("sun", "day-hill");
        if (!hasMoonOrSun) Static.At(width * .24f, height * .78f, .006f, 0, () => Static.Plate(light, .004f, CirclePoints(width * .085f)));
        hasMoonOrSun = true;
        for (var i = 0; i < 14 && hour == "night"; i++)
        {
            var (x, y) = ((Random.NextSingle() - .5f) * width * .9f, height * (.5f + .45f * Random.NextSingle()));
            Static.At(x, y, .006f, 0, () => Static.Plate("moon", .002f, CirclePoints(.005f + .006f * Random.NextSingle(), 4)));
        }
        var shift = Random.NextSingle() * 6;
        foreach (var (layer, high, wave) in new[] { (0, .34f, shift), (1, .20f, shift * 2 + 1) })
        {
            float Height(float x) => height * (high + .06f * MathF.Sin(x * 5 + wave));
            for (var i = 0; i < 6; i++)
            {
                var x = ((i + .2f + .6f * Random.NextSingle()) / 6 - .5f) * width * .94f;
                var size = (.10f + .09f * layer) * (.7f + .5f * Random.NextSingle()) * height;
                Static.At(x, Height(x) - size * .1f, .012f + layer * .012f, 0,
                    () => Static.Plate(hour + "-fir", .003f, new(-size * .22f, 0), new(size * .22f, 0), new(0, size)));
            }
            Vector2[] ridge = [.. Enumerable.Range(0, 9).Select(i => (i / 8f - .5f) * width).Select(x => new Vector2(x, Height(x)))];
            Static.At(0, 0, .014f + layer * .012f, 0, () => Static.Plate(hill, .003f, [new(-width / 2, 0), .. ridge, new(width / 2, 0)]));
        }
    }

    static Vector2[] CirclePoints(float r, int sides = 20) => OutdoorParts.CirclePoints(r, sides);

    /// <summary>Builds a part of a wall where the plaster has fallen off the bricks.</summary>
    public void Bricks(int rows = 4, int across = 3)
    {
        for (var row = 0; row < rows; row++)
            for (var i = 0; i < across - (row == 0 || row == rows - 1 ? 1 : 0); i++)
            {
                var x = (i - across / 2f + (row % 2) * .5f) * .235f + (Random.NextSingle() - .5f) * .02f;
                Static.Block("brick", V(x, row * .105f, .004f), V(.22f, .092f, .035f + .015f * Random.NextSingle()), soft: .012f);
            }
    }
}
