using System.Diagnostics;
using Everglow.Benchmarks;
using Everglow.Engine.Core;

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
    // Each benchmark runs in its own process, because the JIT optimises shared code for whatever ran first.
    var start = new ProcessStartInfo(Path.Combine(AppContext.BaseDirectory, "Benchmarks"), ["--here", one.Name]);
    // Turns off software rendering, which would otherwise take most of the time.
    if (one.Name != "memory") start.Environment["GALLIUM_NOOP"] = "1";
    start.Environment["SDL_AUDIO_DRIVER"] = "dummy";
    using var run = Process.Start(start)!;
    run.WaitForExit();
    if (run.ExitCode != 0) return run.ExitCode;
}
return 0;
