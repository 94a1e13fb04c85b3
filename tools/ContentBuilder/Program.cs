using System.Diagnostics;
using Everglow.ContentBuilder;

const string help = """
    bake CONTENT                        draws and packs the art of a content folder, if it changed
    icons CONTENT SOURCE LOOK NAME...   adds pictures from an icon set (icons.json of @iconify-json/game-icons);
                                        LOOK is weapon, armour, food, treasure, skill or two colours, "#FFF0C0-#FF9020"
    """;

try
{
    switch (args)
    {
        case ["bake", var content]:
            Bake(content);
            return 0;
        case ["icons", var content, var source, var look, .. var names]:
            IconSet.Add(source, Path.Combine(content, "Art", "UI", "Icons"), look, names);
            return 0;
        default:
            Console.WriteLine(help);
            return 1;
    }
}
catch (ContentException e)
{
    Console.Error.WriteLine(e.Message);
    return 1;
}

static void Bake(string content)
{
    var watch = Stopwatch.StartNew();
    var atlas = new Atlas(Path.Combine(content, "Art", "UI"), "UI", Path.Combine(content, ".baked"));
    if (atlas.Refresh()) Console.WriteLine($"Interface art drawn: {atlas.Count} pictures on {atlas.Pages} pages in {watch.Elapsed.TotalSeconds:0.0} s");
}
