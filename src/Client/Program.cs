using System.Runtime.InteropServices;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Machines;
using Everglow.Settings;
using Everglow.Staff;
using Everglow.Start;
using Everglow.World;

StartOptions options;
try { options = StartOptions.Read(args, AppContext.BaseDirectory); }
catch (FormatException error) { return Refuse(error.Message, args.Length == 0); }

bool hasPlayer = options.HasPlayer;
if (options.IsHelp || !hasPlayer) Desktop.JoinConsole();
if (options.IsHelp)
{
    Console.WriteLine(StartOptions.Help);
    return 0;
}

LogHistory.Begin();
if (hasPlayer)
{
    Folders.CloseToOthers();
    LogFile.Begin();
}
string? content = Library.MountGame();
Library.IndexAhead();
if (options is { Gallery: null, IsCheck: false }) Launch.Prepare(options, content);
Host host;
try { host = new Host(options.Host); }
catch (InvalidOperationException error) { return Refuse($"Everglow cannot open its window. {error.Message}", hasPlayer); }
// What a script does in a folder of its own is there again when it goes on after a new start.
if (options.Drive != null && Folders.AreOwn) Store.IsKept = true;

// Settings choose their first values by the system, as soon as anything asks for one.
Platform.Pretend(options.Platform);
Devices.MouseIsFinger = options.IsTouch;
SettingsManager.ForcesEffects = options.HasEffects;
if (options.IsCheck)
{
    List<string> faults = content == null ? ["there is no content folder"]
        : [.. ContentCheck.Run(content), .. MapTemplates.FindClosed(content), .. HiddenArrows.Find(content),
            .. EndlessStates.Find(content)];
    foreach (string fault in faults) Console.WriteLine(fault);
    Console.WriteLine(faults.Count == 0 ? "the content is sound" : $"{faults.Count} faults");
    return faults.Count == 0 ? 0 : 1;
}
if (content == null)
    return Refuse("The folder \"content\" is missing beside the program. Please unpack or install the whole game again.", hasPlayer);
Window.ShowIcon(Path.Combine(content, ".baked", "Program.png"));

// The first signal saves everything and exits; a second one is left to the system.
Action<PosixSignalContext> leave = signal =>
{
    signal.Cancel = !host.IsQuitting;
    host.Post(host.Quit);
};
using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, leave);
using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, leave);

if (options.Gallery != null)
{
    try { return new Gallery(host, options, content).Run(); }
    catch (Exception error) when (options.Png != null && error is FormatException or IOException or UnauthorizedAccessException)
    {
        return Refuse(error.Message, false);
    }
}

Launch.Start(host, options, content);
if (options.Drive != null) return new Drive(host, options).Run();
while (!host.IsQuitting) host.RunFrame();
return 0;

// Whoever starts the game by its icon sees no console.
static int Refuse(string why, bool tells)
{
    Desktop.JoinConsole();
    Console.Error.WriteLine(why);
    if (tells) Window.Tell("Everglow", why);
    return 2;
}
