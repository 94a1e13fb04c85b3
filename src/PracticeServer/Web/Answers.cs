using System.Text;
using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>Helpers for reading web requests and answering them.</summary>
static class Answers
{
    public static Task Json(this HttpContext context, JToken answer) => context.Text(answer.ToString(Formatting.None), "application/json");

    public static Task Text(this HttpContext context, string answer, string type = "text/plain")
    {
        var bytes = Encoding.UTF8.GetBytes(answer);
        context.Response.ContentType = type + "; charset=utf-8";
        context.Response.ContentLength = bytes.Length;
        return context.Response.Body.WriteAsync(bytes).AsTask();
    }

    /// <summary>The fields of a form; missing ones are empty.</summary>
    public static async Task<IReadOnlyDictionary<string, string>> Form(this HttpContext context)
    {
        var fields = new Fields();
        if (!context.Request.HasFormContentType) return fields;
        foreach (var (name, value) in await context.Request.ReadFormAsync()) fields[name] = value.ToString();
        return fields;
    }

    public static List<int> IDs(this HttpContext context) =>
        [.. context.Request.Query["ids"].ToString().Split(',').Take(500).Select(text => int.TryParse(text, out var id) ? id : -1)];

    sealed class Fields() : Dictionary<string, string>(StringComparer.OrdinalIgnoreCase), IReadOnlyDictionary<string, string>
    {
        string IReadOnlyDictionary<string, string>.this[string name] => TryGetValue(name, out var value) ? value : "";
    }
}
