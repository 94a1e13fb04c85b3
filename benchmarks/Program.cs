using System.Globalization;
using System.Runtime.InteropServices;
using Everglow.Benchmarks;
using Everglow.Engine.Core;

(string Name, Action Run)[] all =
[
    ("sprites", SpriteBenchmark.Run),
    ("text", TextBenchmark.Run),
    ("ui", UiBenchmark.Run),
    ("templates", TemplateBenchmark.Run),
    ("animation", AnimationBenchmark.Run),
    ("physics", PhysicsBenchmark.Run),
    ("audio", AudioBenchmark.Run),
    ("archives", ArchiveBenchmark.Run),
    ("wire", WireBenchmark.Run),
];

var chosen = args.Length == 0 ? all : [.. all.Where(one => args.Contains(one.Name))];
if (chosen.Length < args.Length)
{
    Console.Error.WriteLine("There are: " + string.Join(", ", all.Select(one => one.Name)));
    return 2;
}
CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
// What is measured is the game's own work, not that of a processor that stands in for a graphics card.
if (OperatingSystem.IsLinux()) Native.setenv("GALLIUM_NOOP", "1", 0);
Log.Filter = LogLevel.Warning;
Table.Begin();
foreach (var (_, run) in chosen) run();
return 0;

static class Native
{
    /// <summary>The driver reads the environment of the process, which .NET only copies.</summary>
    [DllImport("libc")] public static extern int setenv(string name, string value, int overwrites);
}
