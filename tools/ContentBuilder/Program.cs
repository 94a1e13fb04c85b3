using System.Collections.Concurrent;
using System.Diagnostics;
using Everglow.ContentBuilder;
using Everglow.PracticeServer;

const string help = """
    bake CONTENT                        draws and packs the art of a content folder and makes its clips, if they changed
    pack CONTENT FOLDER                 writes all archives as a web server hands them out, with their records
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
        case ["pack", var content, var folder]:
            Console.WriteLine($"{new ArchiveFolders(content).Write(folder)} archives written");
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
catch (AggregateException e) when (e.Flatten().InnerExceptions.All(one => one is ContentException))
{
    // Drawings are drawn side by side, so several can fail at once.
    foreach (var one in e.Flatten().InnerExceptions) Console.Error.WriteLine(one.Message);
    return 1;
}

static void Bake(string content)
{
    string baked = Path.Combine(content, ".baked");
    Directory.CreateDirectory(baked);
    using var turn = WaitForTurn(Path.Combine(baked, "lock"));
    var watch = Stopwatch.StartNew();
    var folders = ArtFolder.All(content).ToList();
    Func<int>[] work = [.. folders.Select(folder => (Func<int>)new Atlas(folder, baked).Refresh),
        () => WebPictures.Draw(content, baked), () => ProgramIcon.Draw(content, baked)];
    int count = Partitioner.Create(work, true).AsParallel().Sum(draw => draw());
    RemoveLeftovers(baked, [.. folders.Select(folder => folder.Target)]);
    if (count > 0) Console.WriteLine($"{count} pictures drawn in {watch.Elapsed.TotalSeconds:0.0} s");
    foreach (var book in MoveBook.All(content)) book.Write(baked);
}

// Several projects may build at the same time, and each of them starts this program.
static FileStream WaitForTurn(string file)
{
    for (int tries = 0; ; tries++)
    {
        try { return new FileStream(file, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None); }
        catch (IOException) when (tries < 6000) { Thread.Sleep(100); }
    }
}

// Else the old archive would still contain a drawing that was moved elsewhere.
static void RemoveLeftovers(string baked, HashSet<string> wanted)
{
    string archives = Path.Combine(baked, "Archives");
    if (!Directory.Exists(archives)) return;
    foreach (string folder in Directory.GetDirectories(archives, "art", SearchOption.AllDirectories))
        if (!wanted.Contains(folder)) Directory.Delete(folder, true);
}
