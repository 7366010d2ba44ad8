// Joins the text files of all languages into the one file that the game reads: JoinTexts FOLDER FILE.
using System.Text.Encodings.Web;
using System.Text.Json;
using Vexillora.Client.Core;

var texts = new TextFiles(args[0]);
string[] languages = ["hu", "xe", "cz", "rs", "es", "ro", "ru", "tr", "bg", "de", "fr", "pl", "ar", "br", "us", "si", "xs"];
var joined = new { root = languages.ToDictionary(language => language, texts.GetTexts) };
File.WriteAllText(args[1], JsonSerializer.Serialize(joined, new JsonSerializerOptions { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping }));
