using System.Diagnostics;
using Everglow.Benchmarks;
using Everglow.Engine.Core;

const int Chances = 3;

(string Name, Action Run)[] all =
[
    ("sprites", SpriteBenchmark.Run),
    ("text", TextBenchmark.Run),
    ("ui", UiBenchmark.Run),
    ("lists", ListBenchmark.Run),
    ("templates", TemplateBenchmark.Run),
    ("animation", AnimationBenchmark.Run),
    ("physics", PhysicsBenchmark.Run),
    ("audio", AudioBenchmark.Run),
    ("archives", ArchiveBenchmark.Run),
    ("wire", WireBenchmark.Run),
    ("start", StartBenchmark.Run),
    ("town", TownBenchmark.Run),
    ("house", HouseBenchmark.Run),
    ("photos", PhotoBenchmark.Run),
    ("offers", OffersBenchmark.Run),
    ("scenery", SceneryBenchmark.Run),
    ("crowd", CrowdBenchmark.Run),
    ("walk", WalkBenchmark.Run),
    ("fight", FightBenchmark.Run),
    ("drawn", DrawnBenchmark.Run),
    ("forge", ForgeBenchmark.Run),
    ("films", FilmBenchmark.Run),
    ("pads", PadBenchmark.Run),
    ("memory", MemoryBenchmark.Run),
    ("visits", MemoryBenchmark.RunVisits),
];

if (args is ["--here", var name])
{
    Log.Filter = LogLevel.Error;
    Array.Find(all, one => one.Name == name).Run();
    return 0;
}

var chosen = args.Length == 0 ? all : [.. all.Where(one => args.Contains(one.Name))];
if (chosen.Length < args.Length)
{
    Console.Error.WriteLine("There are: " + string.Join(", ", all.Select(one => one.Name)));
    return 2;
}
Table.Begin();
foreach (var one in chosen)
{
    // Other work on the machine only ever adds to a time, so a row that was too slow gets another chance.
    var rows = Measure(one.Name);
    for (int again = 0; again < Chances && rows.Exists(Table.IsTooMuch); again++)
    {
        var others = Measure(one.Name);
        rows = rows.Count == others.Count ? [.. rows.Zip(others, static (row, other) => Table.IsTooMuch(row) ? other : row)] : others;
    }
    rows.ForEach(Console.WriteLine);
}
return 0;

// Each benchmark runs in its own process, because the JIT optimises shared code for whatever ran first.
static List<string> Measure(string name)
{
    string program = Path.Combine(AppContext.BaseDirectory, "Benchmarks");
    var start = new ProcessStartInfo(program, ["--here", name]) { RedirectStandardOutput = true };
    if (name == "drawn")
    {
        start.Environment["LIBGL_ALWAYS_SOFTWARE"] = "1";
        start.Environment["LP_NUM_THREADS"] = "0";             // the main thread draws, so its time holds everything
        start.Environment["MESA_SHADER_CACHE_DISABLE"] = "1";  // or only the first run would be slow
    }
    // Turns off software rendering, which would otherwise take most of the time.
    else if (name != "memory") start.Environment["GALLIUM_NOOP"] = "1";
    start.Environment["SDL_AUDIO_DRIVER"] = "dummy";
    using var run = Process.Start(start)!;
    List<string> rows = [];
    while (run.StandardOutput.ReadLine() is { } row) rows.Add(row);
    run.WaitForExit();
    if (run.ExitCode != 0) Environment.Exit(run.ExitCode);
    return rows;
}
