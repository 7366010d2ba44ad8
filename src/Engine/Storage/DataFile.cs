using System.Text.Json;

namespace Vexillora.Engine;

/// <summary>The game's own data: JSON that people write, with comments and commas as they like.</summary>
public static class DataFile
{
    static readonly JsonDocumentOptions Form = new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };

    /// <summary>A slip of the pen is told with its file and line.</summary>
    public static JsonDocument Read(string file)
    {
        try
        {
            return JsonDocument.Parse(File.ReadAllText(file), Form);
        }
        catch (JsonException e)
        {
            throw Fault(file, e);
        }
    }

    internal static InvalidDataException Fault(string file, JsonException e) =>
        new($"{Path.GetFileName(file)}, line {e.LineNumber + 1}: {e.Message.Split(" LineNumber:")[0].Split(" Path:")[0]}", e);
}
