using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Engine.Ui;
using Everglow.Ui.Windows;

namespace Everglow.DevTools;

/// <summary>Shows templates by themselves, with sample data, for people and as pictures.</summary>
public sealed class Gallery
{
    readonly Host host;
    readonly StartOptions options;
    static string? content;
    readonly FileSystemWatcher? watcher;
    SceneObject? stage;
    volatile bool isStale;

    public Gallery(Host host, StartOptions options, string? folder)
    {
        content = folder;
        (this.host, this.options) = (host, options);
        Core.Platform.Pretend(options.Platform);
        // Pages below "Live" are little games; of the others only the looks are wanted.
        if (options.Gallery!.StartsWith("Live/", StringComparison.OrdinalIgnoreCase)) Launch.FindServers(host, options, content);
        else Component.Silence(typeof(Gallery).Assembly, "Everglow.Ui.Effects", "Everglow.Ui.Placement", "Everglow.DevTools");
        if (options.State != null) Control.Forced = Enum.Parse<ControlState>(options.State, true);
        if (content == null) return;
        if (options.Png != null) return;
        watcher = new FileSystemWatcher(content) { IncludeSubdirectories = true, EnableRaisingEvents = true };
        watcher.Changed += (_, _) => isStale = true;
        // Many editors write a new file and give it the old one's name.
        watcher.Renamed += (_, _) => isStale = true;
    }

    public int Run()
    {
        if (options.Gallery == "all") return RunAll();
        if (!Show(options.Gallery!)) return 1;
        if (options.Drive != null) return new Drive(host, options).Run();
        if (options.Png != null) return options.Strip > 0 ? Strip(options.Png) : Shoot(options.Png);
        while (!host.IsQuitting)
        {
            host.RunFrame();
            if (!isStale) continue;
            isStale = false;
            Library.Refresh();
            Show(options.Gallery!);
        }
        return 0;
    }

    /// <summary>A template of the samples, of the built-in resources, or of an archive: "monsters/wardens/Runewarden".</summary>
    public static Template? Find(string name)
    {
        if (content == null) return Library.Load<Template>(name);
        if (Library.LoadFrom<Template>(name, Path.Combine(content, "Samples")) is { } sample) return sample;
        int slash = name.LastIndexOf('/');
        if (slash > 0 && !name.Contains("..") && !Library.Has<Template>(name))
        {
            string archive = Path.Combine("Archives", name[..slash]);
            if (Library.LoadFrom<Template>(name[(slash + 1)..], Path.Combine(content, archive), Path.Combine(content, ".baked", archive)) is { } found) return found;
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
        if (shown.Get<UIWindow>() != null) scaler.Reference = scaler.Reference with { Y = HUDCanvas.WindowHeight(SettingsManager.DesktopWindowScale) };
        if (shown.Transform is UiRect) return true;
        if (shown.GetBelow<Camera>() != null)
        {
            // A whole scene brings its own view.
            shown.Transform.SetParent(null, false);
            stage.DestroyNow();
            stage = shown;
            return true;
        }
        shown.Transform.SetParent(stage.Transform, false);
        var bounds = new List<Renderer>();
        shown.GetAllBelow(bounds);
        if (bounds.Count == 0) return true;
        var around = bounds.Select(renderer => renderer.Bounds).Aggregate((a, b) => a.Including(b));
        camera.Transform.Position = new(around.Center, -10);
        camera.Size = MathF.Max(around.Height / 2, around.Width / 2 / camera.Aspect) * 1.1f + 0.1f;
        return true;
    }

    int Shoot(string file)
    {
        for (int i = 0; i < 8; i++) host.RunFrame(1 / 30f);
        File.WriteAllBytes(file, Screen.Capture());
        return 0;
    }

    /// <summary>Moments of a clip, or of a blow, side by side.</summary>
    int Strip(string file)
    {
        if (stage!.GetBelow<FightPage>() is { } fights) return StripFight(fights, file);
        var animator = stage!.GetBelow<Animator>();
        if (animator == null || options.Clip == null || !animator.Has(options.Clip))
        {
            Console.Error.WriteLine($"'{options.Gallery}' has no state '{options.Clip}'");
            return 1;
        }
        var parts = new List<byte[]>();
        for (int i = 0; i < options.Strip; i++)
        {
            animator.Play(options.Clip, i / (float)options.Strip);
            animator.Advance(0);
            host.RunFrame(0.0001f);
            parts.Add(Screen.ReadPixels());
        }
        SideBySide(parts, Math.Min(Screen.Width, Screen.Height * 3 / 4), file);
        return 0;
    }

    int StripFight(FightPage fights, string file)
    {
        const int MostFrames = 1000;
        for (int i = 0; !fights.IsReady && i < MostFrames; i++) host.RunFrame(1 / 60f);
        for (int i = 0; i < 60; i++) host.RunFrame(1 / 60f);
        // Without a name each blow becomes a picture in a folder.
        foreach (string blow in options.Clip != null ? [options.Clip] : fights.Blows.ConvertAll(blow => blow.Name))
        {
            if (!fights.Show(blow))
            {
                Console.Error.WriteLine($"there is no blow '{blow}'");
                return 1;
            }
            var parts = new List<byte[]>();
            float step = fights.Blows.Find(it => it.Name == blow)!.Length / options.Strip;
            for (int i = 0; i < options.Strip; i++)
            {
                for (float left = step; left > 0; left -= 1 / 60f) host.RunFrame(1 / 60f);
                parts.Add(Screen.ReadPixels());
            }
            SideBySide(parts, Screen.Width, options.Clip != null ? file : Path.Combine(Directory.CreateDirectory(file).FullName, blow + ".png"));
        }
        return 0;
    }

    static void SideBySide(List<byte[]> parts, int part, string file)
    {
        int width = Screen.Width, left = (width - part) / 2;
        var all = new byte[part * parts.Count * Screen.Height * 4];
        for (int y = 0; y < Screen.Height; y++)
            for (int i = 0; i < parts.Count; i++)
                parts[i].AsSpan((y * width + left) * 4, part * 4).CopyTo(all.AsSpan((y * part * parts.Count + i * part) * 4));
        File.WriteAllBytes(file, Texture.ToPng(all, part * parts.Count, Screen.Height));
    }
}
