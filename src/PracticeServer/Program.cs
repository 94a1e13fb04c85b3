using System.Runtime.InteropServices;
using Everglow.PracticeServer;

if (args is ["check", ..])
{
    var problems = DataCheck.Run(ContentFolder.Find(args.ElementAtOrDefault(1)), out string? summary);
    foreach (string problem in problems) Console.WriteLine(problem);
    Console.WriteLine(problems.Count == 0 ? summary : $"{problems.Count} to mend");
    return problems.Count == 0 ? 0 : 1;
}

for (int i = 0; i < args.Length; i += 2)
{
    string? fault = args[i] is not ("--port" or "--game-port" or "--content" or "--trouble" or "--secure")
        ? $"there is no option '{args[i]}'"
        : i + 1 == args.Length ? $"{args[i]} needs a value"
        : args[i].EndsWith("port") && !ushort.TryParse(args[i + 1], out _) ? $"'{args[i + 1]}' is no port"
        : null;
    if (fault == null) continue;
    Console.Error.WriteLine(fault);
    return 1;
}
string? Option(string name) => Array.IndexOf(args, name) is >= 0 and var at ? args[at + 1] : null;
int Port(string name) => int.Parse(Option(name) ?? "0");

string? certificate = Option("--secure");
// As in the game: beside the settings of the player.
string settings = Environment.GetEnvironmentVariable("EVERGLOW_DATA") is { Length: > 0 } chosen ? chosen : Path.Combine(
    Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create), "Everglow");
string folder = Path.Combine(settings, "world");
string key = Environment.GetEnvironmentVariable("EVERGLOW_KEY") ?? "";
PracticeHost host;
try
{
    host = PracticeHost.Start(new PracticeOptions
    {
        ContentFolder = Option("--content"), WorldFolder = folder,
        Port = Port("--port"), GamePort = Port("--game-port"), Key = key, Trouble = Option("--trouble"), IsSecure = certificate != null,
        Log = line => Console.WriteLine($"{DateTime.Now:HH:mm:ss} {line}")
    });
    if (certificate != null) File.WriteAllText(certificate, host.Certificate!.ExportCertificatePem());
}
catch (Exception e) when (e is InvalidOperationException or IOException or UnauthorizedAccessException)
{
    Console.Error.WriteLine(e.Message);
    return 1;
}
Console.WriteLine($"The practice world is at {host.Address}, the game on port {host.GamePort}. Ctrl+C ends it.");
Console.WriteLine($"Its state lies in {folder}.");
if (key == "") Console.WriteLine("No client can sign in: set EVERGLOW_KEY to the same words here and there.");

using var end = new ManualResetEventSlim();
using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, signal => { signal.Cancel = true; end.Set(); });
Console.CancelKeyPress += (_, e) => { e.Cancel = true; end.Set(); };
end.Wait();
host.Dispose();
return 0;
