using System.Net;
using System.Text.Json.Nodes;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.FileProviders;

namespace Vexillora.Server.Web;

/// <summary>Everything that is read over HTTP: the configuration, the outbox, and the pages and pictures that lie as files beside the server.</summary>
static class WebPages
{
    public static void Serve(WebApplication web, GameServer server)
    {
        web.Use((context, next) => context.Request.Path.Value switch
        {
            "/vexillora.json" => Send(context, "application/json", RemoteConfiguration.Of(server.Address).ToJsonString()),
            "/outbox.json" => Send(context, "application/json", OutboxAsData(server).ToJsonString()),
            "/outbox" => Send(context, "text/html", OutboxAsPage(server)),
            _ => next(context),
        });
        web.Use((context, next) =>
        {
            // Pages are addressed by their bare names: /terms, /help.
            if (!Path.HasExtension(context.Request.Path.Value) && !context.Request.Path.StartsWithSegments("/bundles")) context.Request.Path += ".html";
            return next(context);
        });
        web.UseStaticFiles(new StaticFileOptions
        {
            FileProvider = new PhysicalFileProvider(Path.Combine(AppContext.BaseDirectory, "Web", "Files")),
            ServeUnknownFileTypes = true,
        });
    }

    private static Task Send(HttpContext context, string type, string text)
    {
        context.Response.ContentType = type + "; charset=utf-8";
        context.Response.Headers.CacheControl = "no-store";
        return context.Response.WriteAsync(text);
    }

    private static JsonArray OutboxAsData(GameServer server) => new([.. server.Outbox.Select(mail => new JsonObject
    {
        ["to"] = mail.To,
        ["subject"] = mail.Subject,
        ["code"] = mail.Code,
        ["sent"] = mail.Sent.ToUnixTimeSeconds(),
    })]);

    private static string OutboxAsPage(GameServer server)
    {
        var mails = server.Outbox.Reverse().Select(mail =>
            $"<article><h2>{WebUtility.HtmlEncode(mail.Subject)}</h2><p>To {WebUtility.HtmlEncode(mail.To)}, {mail.Sent:HH:mm}</p>{(mail.Code == "" ? "" : $"<output>{mail.Code}</output>")}</article>");
        return $"""
            <!doctype html>
            <html lang="en">
            <meta charset="utf-8">
            <meta http-equiv="refresh" content="3">
            <title>Outbox</title>
            <link rel="stylesheet" href="/pages.css">
            <main>
            <h1>Outbox</h1>
            <p>This server sends no real mail. What it would send stands here, newest first, until the server stops.</p>
            {string.Concat(mails.DefaultIfEmpty("<p>No mail yet.</p>"))}
            </main>
            </html>
            """;
    }
}
