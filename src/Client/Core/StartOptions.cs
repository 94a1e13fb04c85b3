using Everglow.Engine.Platform;
using Everglow.Engine.Ui;

namespace Everglow.Core;

/// <summary>What the command line asks for.</summary>
public sealed record StartOptions
{
    public const string Help = """
        Without options the game starts with the practice world.

          --server URL         another world
          --account URL        its account service, if that is elsewhere
          --statues URL        its folder with players' statues, if that is elsewhere
          --events FILE        the events of this file or web address
          --environment NAME   LIVE, STAGE or CONTENT: which of its servers
          --secure             encrypts the game's connection
          --size 1280x720      the size of the window
          --platform android   the phone's layout
          --touch              the mouse as a finger
          --effects            lights and screen effects without a graphics card too
          --cutscene-editor    the editor for cutscenes, in place of the game
          --help               this list

        For developers:

          --offscreen          no window
          --drive FILE         plays a script; with --real-time at the speed of a player
          --trouble "delay=200"  a practice server with simulated faults
          --gallery NAME       one template, or "all"; with --png FILE writes a picture
          --room, --clip, --strip, --at, --state   what the gallery shows of it
          --check              reads all content and reports every error
        """;

    public string? Server { get; private set; }
    public string? Account { get; private set; }
    public string? Statues { get; private set; }
    public string? Events { get; private set; }
    /// <summary>Whether the game's connection is encrypted.</summary>
    public bool IsSecure { get; private set; }
    public string? Platform { get; private set; }
    public string? Gallery { get; private set; }
    public string? Png { get; private set; }
    public ControlState? State { get; private set; }
    public string? Clip { get; private set; }
    public int Strip { get; private set; }
    /// <summary>Seconds after the clip began, for one picture; of a strip, where it ends.</summary>
    public float At { get; private set; }
    /// <summary>The room of a map to show.</summary>
    public string? Room { get; private set; }
    public string? Drive { get; private set; }
    public string? Trouble { get; private set; }
    /// <summary>Opens the editor for cutscenes in place of the game.</summary>
    public bool IsCutsceneEditor { get; private set; }
    /// <summary>Only lists the options.</summary>
    public bool IsHelp { get; private set; }
    /// <summary>Only reads all content and says what is wrong with it.</summary>
    public bool IsCheck { get; private set; }
    public bool IsOffscreen { get; private set; }
    public bool IsRealTime { get; private set; }
    /// <summary>Draws lights and screen effects without a graphics card too.</summary>
    public bool HasEffects { get; private set; }
    /// <summary>The mouse counts as a finger.</summary>
    public bool IsTouch { get; private set; }
    /// <summary>Which servers of a world the client belongs to.</summary>
    public BuildEnvironment Environment { get; private set; }
    /// <summary>The login key for a server of one's own. Not on the command line, which everyone on the machine can read.</summary>
    public string Key { get; private set; } = System.Environment.GetEnvironmentVariable("EVERGLOW_KEY") ?? "";

    (int Width, int Height)? size;
    /// <summary>A window of the cutscene editor has much to show.</summary>
    (int Width, int Height) Size => size ?? (IsCutsceneEditor && !IsOffscreen ? (1920, 1080) : (1280, 720));

    /// <summary>Pictures and scripts need no display; a window opens for players, and for scripts that ask for one.</summary>
    public HostOptions Host => new(IsCheck ? HostMode.Headless : IsOffscreen || Png != null ? HostMode.Offscreen : HostMode.Window,
        Size.Width, Size.Height)
    {
        Title = "Everglow",
        KeepsSize = size != null,
        RealTime = IsRealTime || Drive == null && Png == null,
    };

    public bool HasPlayer => Host.Mode == HostMode.Window && Drive == null;

    /// <param name="folder">Where the file may lie that names the server.</param>
    public static StartOptions Read(IReadOnlyList<string> args, string folder)
    {
        var options = new StartOptions();
        BuildEnvironment? environment = null;
        for (int i = 0; i < args.Count; i++)
        {
            string Next() => ++i < args.Count ? args[i] : throw new FormatException($"{args[^1]} needs a value");
            string OneOf(IReadOnlyList<string> names)
            {
                var (option, value) = (args[i], Next());
                return names.FirstOrDefault(name => name.Equals(value, StringComparison.OrdinalIgnoreCase))
                    ?? throw new FormatException($"{option} takes {string.Join(", ", names)}");
            }
            switch (args[i])
            {
                case "--server": options.Server = Next(); break;
                case "--account": options.Account = Next(); break;
                case "--statues": options.Statues = Next(); break;
                case "--events": options.Events = Next(); break;
                case "--environment":
                    environment = Enum.Parse<BuildEnvironment>(OneOf(Enum.GetNames<BuildEnvironment>()));
                    break;
                case "--secure": options.IsSecure = true; break;
                case "--platform": options.Platform = OneOf(Core.Platform.Names); break;
                case "--gallery": options.Gallery = Next(); break;
                case "--png": options.Png = Next(); break;
                case "--state": options.State = Enum.Parse<ControlState>(OneOf(Enum.GetNames<ControlState>())); break;
                case "--clip": options.Clip = Next(); break;
                case "--strip": options.Strip = Number(Next()); break;
                case "--at": options.At = Seconds(Next()); break;
                case "--room": options.Room = Next(); break;
                case "--drive": options.Drive = Next(); break;
                case "--trouble": options.Trouble = Next(); break;
                case "--cutscene-editor": options.IsCutsceneEditor = true; break;
                case "--help" or "-h": options.IsHelp = true; break;
                case "--check": options.IsCheck = true; break;
                case "--offscreen": options.IsOffscreen = true; break;
                case "--real-time": options.IsRealTime = true; break;
                case "--effects": options.HasEffects = true; break;
                case "--touch": options.IsTouch = true; break;
                case "--size":
                    string[] size = Next().Split('x');
                    if (size.Length != 2) throw new FormatException("--size takes WIDTHxHEIGHT, such as 1280x720");
                    options.size = (Number(size[0]), Number(size[1]));
                    break;
                default: throw new FormatException($"there is no option '{args[i]}'; --help lists them");
            }
        }
        if (options.Events is { } events && !events.StartsWith("http", StringComparison.OrdinalIgnoreCase) && !File.Exists(events))
            throw new FormatException($"there is no file '{events}'");
        // Another server must not receive the key of the one in the file.
        if (options.Server == null && ServerFile.Read(folder) is { } file) environment = options.Take(file, environment);
        foreach (string? address in (string?[])[options.Server, options.Account, options.Statues])
            if (address != null && !Http.IsAddress(address, out _))
                throw new FormatException($"'{address}' is no web address. It has to begin with https://");
        options.Environment = environment ?? (options.Server == null ? BuildEnvironment.CONTENT : BuildEnvironment.LIVE);
        if (options.Drive is { } script && script != "-" && !File.Exists(script))
            throw new FormatException($"there is no script '{script}'");
        if (options.Png == null && (options.Strip > 0 || options.Clip != null))
            throw new FormatException("--strip and --clip write a picture and need --png FILE");
        return options;
    }

    BuildEnvironment? Take(ServerFile file, BuildEnvironment? environment)
    {
        Server = file.Server;
        Account ??= file.Account;
        Statues ??= file.Statues;
        Events ??= file.Events;
        IsSecure |= file.IsSecure;
        if (Key == "") Key = file.Key ?? "";
        return environment ?? file.Environment;
    }

    static float Seconds(string text) =>
        float.TryParse(text, out float number) && number >= 0 ? number : throw new FormatException($"'{text}' is no time in seconds");

    static int Number(string text) =>
        int.TryParse(text, out int number) && number > 0 ? number : throw new FormatException($"'{text}' is no number above 0");
}
