using Newtonsoft.Json.Linq;

namespace Everglow.ContentBuilder;

/// <summary>Converts silhouettes of an icon set to the style of the game: a dark edge below, light from above.</summary>
public static class IconSet
{
    static readonly Dictionary<string, string> looks = new()
    {
        ["weapon"] = "#FFFFFF-#A9C3C6",
        ["armour"] = "#FFF1D8-#CF9A5C",
        ["food"] = "#FFE0E6-#E26A86",
        ["treasure"] = "#E2FBFF-#56B6DC",
        ["skill"] = "#FFFBEF-#E3C48D",
    };

    public static void Add(string source, string folder, string look, string[] names)
    {
        string[] colours = looks.GetValueOrDefault(look, look).Split('-');
        if (colours.Length != 2) throw new ContentException(look, "this is neither a known look nor two colours");
        var icons = (JObject)JObject.Parse(File.ReadAllText(source))["icons"]!;
        Directory.CreateDirectory(folder);
        foreach (string name in names)
        {
            string body = (string?)icons[name]?["body"] ?? throw new ContentException(source, $"there is no icon '{name}'");
            File.WriteAllText(Path.Combine(folder, name + ".svg"), $"""
                <svg xmlns="http://www.w3.org/2000/svg" width="64" height="64" viewBox="-16 -16 544 544">
                  <defs>
                    <linearGradient id="light" gradientUnits="userSpaceOnUse" x1="0" y1="40" x2="0" y2="480"><stop offset="0" stop-color="{colours[0]}"/><stop offset="1" stop-color="{colours[1]}"/></linearGradient>
                  </defs>
                  <g transform="translate(0 10)" stroke="#0B1E23" stroke-width="34" stroke-linejoin="round">{body.Replace("currentColor", "#0B1E23")}</g>
                  {body.Replace("currentColor", "url(#light)")}
                </svg>

                """);
        }
    }
}
