using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Engine.Platform;
using Everglow.Engine.Ui;
using Everglow.Figures;
using Everglow.Hud;
using Everglow.Settings;
using Everglow.Start;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Staff;

/// <summary>Shows single templates with sample data, in a window or as image files.</summary>
public sealed class Gallery
{
    readonly Host host;
    readonly StartOptions options;
    /// <summary>The folder of all content; null in a published game.</summary>
    public static string? Content { get; private set; }
    readonly FileSystemWatcher? watcher;
    SceneObject? stage;
    int partWidth = Screen.Width;       // of each part of a strip
    volatile bool isStale;

    public Gallery(Host host, StartOptions options, string? folder)
    {
        Content = folder;
        (this.host, this.options) = (host, options);
        // Pages below "Live" run the real game; for the others only their appearance matters.
        if (options.Gallery!.StartsWith("Live/", StringComparison.OrdinalIgnoreCase)) Launch.FindServers(host, options, Content);
        else
        {
            Component.Silence(typeof(Gallery).Assembly,
                static type => type.Namespace == typeof(Gallery).Namespace || type.IsDefined(typeof(LooksOnlyAttribute), false));
            Templates.Make("Prefab/Shine");           // for the rooms of maps
        }
        if (options.State != null) Control.Forced = options.State;
        if (Content == null) return;
        if (options.Png != null) return;
        watcher = new FileSystemWatcher(Content) { IncludeSubdirectories = true, EnableRaisingEvents = true };
        watcher.Changed += (_, _) => isStale = true;
        // Many editors save into a new file and then rename it.
        watcher.Renamed += (_, _) => isStale = true;
    }

    public int Run()
    {
        if (options.Gallery == "all") return RunAll();
        if (!Show(options.Gallery!)) return 1;
        if (options.Drive != null) return new Drive(host, options).Run();
        if (options.Png != null) return options.Strip > 0 || options.Clip != null ? Strip(options.Png) : Shoot(options.Png);
        while (!host.IsQuitting)
        {
            host.RunFrame();
            if (!isStale) continue;
            isStale = false;
            Library.Refresh();
            // The game goes on, with the effects reloaded.
            if (stage!.Get<FightPage>() != null) ParticlesManager.Instance?.Replace(Find);
            else Show(options.Gallery!);
        }
        return 0;
    }

    /// <summary>A template of the samples, of the built-in resources, or of an archive: "monsters/wardens/Runewarden".</summary>
    public static Template? Find(string name)
    {
        if (Content == null) return Library.Load<Template>(name);
        if (Library.LoadFrom<Template>(name, Path.Combine(Content, "Samples")) is { } sample) return sample;
        int slash = name.LastIndexOf('/');
        if (slash > 0 && !name.Contains("..") && !Library.Has<Template>(name))
        {
            string archive = Path.Combine("Archives", name[..slash]);
            if (Library.LoadFrom<Template>(name[(slash + 1)..], Path.Combine(Content, archive),
                Path.Combine(Content, ".baked", archive)) is { } found)
                return found;
        }
        return Library.Load<Template>(name);
    }

    int RunAll()
    {
        string folder = options.Png ?? throw new FormatException("--gallery all needs --png FOLDER");
        int failed = 0;
        foreach (string name in Library.NamesOf<Template>().Order(StringComparer.OrdinalIgnoreCase))
        {
            if (!Show(name))
            {
                failed++;
                continue;
            }
            string file = Path.Combine(folder, name + ".png");
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            Shoot(file);
        }
        return failed == 0 ? 0 : 1;
    }

    bool Show(string name)
    {
        stage?.DestroyNow();
        stage = new SceneObject("Stage");
        var camera = new SceneObject("Main Camera", stage.Transform) { Tag = "MainCamera" }.Add<Camera>();
        (camera.Size, camera.Background) = (5.4f, Color.Parse("#40616b"));
        camera.Transform.Position = new(0, 0, -10);
        var ground = new SceneObject("Canvas", stage.Transform).Add<UiRect>();
        ground.Object.Layer = Layers.Find("UI");
        var scaler = ground.Object.Add<CanvasScaler>();
        var canvas = ground.Object.Add<Canvas>();
        canvas.SortingLayer = "UI";
        var template = Find(name);
        if (template == null)
        {
            Console.Error.WriteLine($"there is no template '{name}'");
            return false;
        }
        var shown = template.Instantiate(ground);
        if (shown.Get<UIWindow>() != null)
            scaler.Reference = scaler.Reference with { Y = HUDCanvas.WindowHeight(SettingsManager.DesktopWindowScale) };
        if (shown.Transform is UiRect) return true;
        if (shown.GetBelow<Camera>() != null || shown.Get<FightPage>() != null)
        {
            // A whole scene has a camera of its own, and so does the game.
            shown.Transform.SetParent(null, false);
            stage.DestroyNow();
            stage = shown;
            return true;
        }
        shown.Transform.SetParent(stage.Transform, false);
        if (shown.Get<MapPrefab>() != null) return ShowRoom(shown, camera);
        var bounds = new List<Renderer>();
        shown.GetAllBelow(bounds);
        if (bounds.Count == 0) return true;
        var around = bounds.Select(renderer => renderer.Bounds).Aggregate((a, b) => a.Including(b));
        camera.Transform.Position = new(around.Center, -10);
        // Animations need room around the pose that is measured.
        float room = options.Clip != null ? 1.5f : 1.1f;
        camera.Size = MathF.Max(around.Height / 2, around.Width / 2 / camera.Aspect) * room + 0.1f;
        partWidth = Math.Clamp((int)(around.Width * room / (2 * camera.Size) * Screen.Height),
            Math.Min(Screen.Width, Screen.Height * 3 / 4), Screen.Width);
        return true;
    }

    int Shoot(string file)
    {
        for (int i = 0; i < 8; i++) host.RunFrame(1 / 30f);
        File.WriteAllBytes(file, Screen.Capture());
        return 0;
    }

    /// <summary>Shows one cell of a map as the game's camera does; the first one if none is named.</summary>
    bool ShowRoom(SceneObject map, Camera camera)
    {
        var rooms = map.Transform.Children.Select(room => room.Object).Where(room => room.Get<MapCell>() != null).ToList();
        var chosen = options.Room == null ? rooms.FirstOrDefault()
            : rooms.Find(room => room.Name.Equals(options.Room, StringComparison.OrdinalIgnoreCase));
        if (chosen == null)
        {
            Console.Error.WriteLine($"the map has no room '{options.Room}' but {string.Join(", ", rooms.Select(room => room.Name))}");
            return false;
        }
        foreach (var room in rooms) room.IsActive = room == chosen;
        camera.PostEffects = true;
        if (chosen.Find("ConfinerCollider")?.Get<BoxCollider>() is not { } view) return true;
        camera.Transform.Position = new(view.Transform.WorldPosition.X + view.Offset.X,
            view.Transform.WorldPosition.Y + view.Offset.Y, -10);
        camera.Size = MathF.Min(view.Size.Y / 2, view.Size.X / 2 / camera.Aspect);
        return true;
    }

    /// <summary>Several frames of a clip or an attack side by side. States before the last one are played first: "Em_Rest, Run".</summary>
    int Strip(string file)
    {
        if (stage!.GetBelow<FightPage>() is { } fights) return StripFight(fights, file);
        var people = stage.GetBelow<PeoplePage>();
        if (people != null) WaitUntil(() => people.IsReady);
        var figures = new List<Animator>();
        stage.GetAllBelow(figures);
        string[] states = (options.Clip ?? "").Split(',', StringSplitOptions.TrimEntries);
        foreach (string state in states)
            if (!figures.Exists(figure => figure.Has(state)))
            {
                Console.Error.WriteLine($"'{options.Gallery}' has no state '{state}'");
                return 1;
            }
        figures.RemoveAll(figure => !figure.Has(states[^1]));
        Pass(1);
        float length = 0;
        foreach (string state in states)
        {
            if (length > 0) Pass(1);
            foreach (var figure in figures) figure.Play(state);
            host.RunFrame(Step);
            length = figures.Max(figure => figure.Current.Clip?.Length ?? 1);
        }
        if (options.Strip == 0)
        {
            Pass(options.At);
            File.WriteAllBytes(file, Screen.Capture());
            return 0;
        }
        if (options.At > 0) length = options.At;
        var parts = new List<byte[]>();
        for (int i = 0; i < options.Strip; i++)
        {
            if (i > 0) Pass(length / (options.At > 0 ? options.Strip - 1 : options.Strip));
            parts.Add(Screen.ReadPixels());
        }
        SideBySide(parts, partWidth, file);
        return 0;
    }

    const float Step = 1 / 60f;

    void Pass(float seconds)
    {
        for (int left = (int)MathF.Round(seconds / Step); left > 0; left--) host.RunFrame(Step);
    }

    void WaitUntil(Func<bool> holds)
    {
        const int MostFrames = 1000;
        for (int i = 0; !holds() && i < MostFrames; i++) host.RunFrame(Step);
    }

    static int Missing(string attack)
    {
        Console.Error.WriteLine($"there is no skill or attack '{attack}'");
        return 1;
    }

    /// <summary>Several frames of an attack side by side.</summary>
    /// <remarks>For several attacks, or for all if none is named, each strip is saved as a file in a folder.</remarks>
    int StripFight(FightPage fights, string file)
    {
        const float Beat = 0.1f;
        if (!Live(() => fights.IsReady)) return Stuck(file);
        string[] wanted = options.Clip?.Split(',', StringSplitOptions.TrimEntries) ?? [.. fights.Attacks];
        foreach (string attack in wanted)
        {
            if (!fights.Choose(attack)) return Missing(attack);
            if (!Live(() => fights.IsStriking)) return Stuck(file);
            var moments = new List<byte[]>();
            while (fights.IsStriking)
            {
                moments.Add(Screen.ReadPixels());
                if (moments.Count * Beat > Patience) return Stuck(file);
                float end = host.Clock.Now + Beat;
                Live(() => host.Clock.Now >= end);
            }
            int count = Math.Clamp(options.Strip, 1, moments.Count);
            // The list of messages covers one side.
            SideBySide([.. Enumerable.Range(0, count).Select(i => moments[i * moments.Count / count])], Screen.Width * 2 / 3,
                wanted.Length == 1 ? file : Path.Combine(Directory.CreateDirectory(file).FullName, attack + ".png"));
        }
        return 0;
    }

    const float Patience = 60;

    /// <summary>Saves what the player sees instead of the strip.</summary>
    static int Stuck(string file)
    {
        string picture = Path.ChangeExtension(file, ".stuck.png");
        File.WriteAllBytes(picture, Screen.Capture());
        Console.Error.WriteLine($"the fight does not go on; see {picture}");
        return 1;
    }

    /// <summary>Runs frames in real time, so that messages arrive as in a game; returns false if it takes too long.</summary>
    bool Live(Func<bool> holds)
    {
        for (double end = host.Clock.ExactUnscaled + Patience; !holds();)
        {
            if (host.Clock.ExactUnscaled > end) return false;
            var watch = System.Diagnostics.Stopwatch.StartNew();
            host.RunFrame(Step);
            if (TimeSpan.FromSeconds(Step) - watch.Elapsed is var left && left > TimeSpan.Zero) Thread.Sleep(left);
        }
        return true;
    }

    /// <summary>Arranges the images in as many rows as fit a readable file; pixel rows are counted from below.</summary>
    internal static void SideBySide(List<byte[]> parts, int part, string file)
    {
        const int Widest = 2560;
        int width = Screen.Width, height = Screen.Height, left = (width - part) / 2;
        int columns = Math.Clamp(Widest / part, 1, parts.Count), rows = (parts.Count + columns - 1) / columns;
        byte[] all = new byte[part * columns * height * rows * 4];
        for (int i = 0; i < parts.Count; i++)
            for (int y = 0; y < height; y++)
            {
                int row = (rows - 1 - i / columns) * height + y;
                parts[i].AsSpan((y * width + left) * 4, part * 4).CopyTo(all.AsSpan((row * columns + i % columns) * part * 4));
            }
        File.WriteAllBytes(file, Texture.ToPng(all, part * columns, height * rows));
    }
}
