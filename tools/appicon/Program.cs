using System.Buffers.Binary;
using System.Text;
using SkiaSharp;
using Vexillora.Engine;

// Writes the program's icon files for Windows, macOS and Linux from the icon "app": dotnet run --project tools/appicon
var icons = new IconSet("src/Client/Assets/Icons");
if (!icons.Has("app"))
{
    Console.Error.WriteLine("Run this in the project's folder; there is no icon 'app' here.");
    return 1;
}
File.WriteAllBytes("src/Desktop/Icons/Vexillora.ico", Windows([16, 24, 32, 48, 64, 128, 256]));
File.WriteAllBytes("src/Desktop/Icons/Vexillora.icns", Mac([("icp4", 16), ("icp5", 32), ("ic07", 128), ("ic08", 256), ("ic09", 512), ("ic10", 1024)]));
File.WriteAllBytes("src/Desktop/Icons/Vexillora.png", Png(256));
return 0;

byte[] Png(int size)
{
    using var picture = icons.ToBitmap("app", size);
    using var data = picture.Encode(SKEncodedImageFormat.Png, 100);
    return data.ToArray();
}

// The ICO format: a list of the images, then the images.
byte[] Windows(int[] sizes)
{
    var pictures = sizes.Select(Png).ToList();
    using var file = new MemoryStream();
    using var to = new BinaryWriter(file);
    to.Write((short)0);
    to.Write((short)1); // an icon, not a cursor
    to.Write((short)sizes.Length);
    var at = 6 + 16 * sizes.Length;
    foreach (var (size, picture) in sizes.Zip(pictures))
    {
        to.Write((byte)size); // 256 is written as 0
        to.Write((byte)size);
        to.Write((short)0);
        to.Write((short)1);
        to.Write((short)32); // bits per pixel
        to.Write(picture.Length);
        to.Write(at);
        at += picture.Length;
    }
    foreach (var picture in pictures) to.Write(picture);
    return file.ToArray();
}

// The ICNS format: one block that contains a block for each image, each with its type and length.
byte[] Mac((string Kind, int Size)[] pictures) => Block("icns", [.. pictures.SelectMany(picture => Block(picture.Kind, Png(picture.Size)))]);

byte[] Block(string kind, byte[] content)
{
    var length = new byte[4];
    BinaryPrimitives.WriteInt32BigEndian(length, content.Length + 8);
    return [.. Encoding.ASCII.GetBytes(kind), .. length, .. content];
}
