// Joins the text files of all languages into the one file that the game reads: JoinTexts FOLDER FILE.
using System.Text.Encodings.Web;
using System.Text.Json;
using Vexillora.Client.Core;
using Vexillora.Shared;

var texts = new TextFiles(args[0]);
var joined = new { root = Languages.Ids.Skip(1).ToDictionary(language => language, texts.GetTexts) };
File.WriteAllText(args[1], JsonSerializer.Serialize(joined, new JsonSerializerOptions { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping }));
