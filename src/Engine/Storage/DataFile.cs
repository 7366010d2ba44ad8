using System.Text.Json;

namespace Vexillora.Engine;

/// <summary>Reads the game's own JSON files, which may contain comments and trailing commas.</summary>
public static class DataFile
{
    static readonly JsonDocumentOptions Options = new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };

    /// <summary>Reads a file. If it has a syntax error, the exception names the file and the line.</summary>
    public static JsonDocument Read(string file)
    {
        try
        {
            return JsonDocument.Parse(File.ReadAllText(file), Options);
        }
        catch (JsonException e)
        {
            throw CreateSyntaxError(file, e);
        }
    }

    internal static InvalidDataException CreateSyntaxError(string file, JsonException e) =>
        new($"{Path.GetFileName(file)}, line {e.LineNumber + 1}: {e.Message.Split(" LineNumber:")[0].Split(" Path:")[0]}", e);
}
