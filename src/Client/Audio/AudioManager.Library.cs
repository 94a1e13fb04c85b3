namespace Everglow.Audio;

/// <summary>The sounds that the game knows by name.</summary>
public static partial class AudioManager
{
    static readonly Dictionary<string, List<EngineSound>> engineSounds = new(StringComparer.OrdinalIgnoreCase);
    static readonly List<string> engineSoundNames = [];
    static SceneObject? library;
    static Task<List<Template>>? reading;

    /// <summary>All names, in the order of the library.</summary>
    public static List<string> EngineSoundNames
    {
        get
        {
            if (engineSounds.Count == 0) LoadEngineSounds();
            return [.. engineSoundNames];
        }
    }

    /// <summary>Reads the library on another thread, since the first frames have no time for it.</summary>
    /// <remarks>A sound that is needed sooner waits for it.</remarks>
    static void ReadEngineSounds(Host host)
    {
        var files = reading = Task.Run(ReadTemplates);
        files.ContinueWith(_ => host.Post(() =>
        {
            if (reading == files) LoadEngineSounds();
        }), TaskScheduler.Default);
    }

    static List<Template> ReadTemplates()
    {
        var templates = new List<Template>();
        Library.LoadAll(EngineSound.LibraryPath, templates);
        return templates;
    }

    public static void LoadEngineSounds()
    {
        var templates = reading?.Result ?? ReadTemplates();
        reading = null;
        engineSounds.Clear();
        engineSoundNames.Clear();
        library?.Destroy();
        library = new("Engine Sounds", Parent) { IsActive = false };
        foreach (var template in templates) template.Instantiate(library.Transform);
        var all = new List<EngineSound>();
        library.GetAllBelow(all, true);
        foreach (var sound in all.OrderBy(it => it.order < 1 ? int.MaxValue : it.order).ThenBy(it => it.Object.Name,
            StringComparer.OrdinalIgnoreCase))
        {
            if (!engineSounds.TryGetValue(sound.Object.Name, out var named))
            {
                engineSounds[sound.Object.Name] = named = [];
                engineSoundNames.Add(sound.Object.Name);
            }
            named.Add(sound);
        }
    }

    /// <summary>The sound of that name that can be played, and whether the name is known at all.</summary>
    public static MixerTrack? Audible(string? soundName, out bool known)
    {
        known = false;
        if (string.IsNullOrEmpty(soundName)) return null;
        if (engineSounds.Count == 0 || !library.IsAlive()) LoadEngineSounds();
        if (!engineSounds.TryGetValue(soundName, out var named)) return null;
        known = true;
        foreach (var sound in named)
            if (sound.track.Clip != null) return sound.track;
        return null;
    }

    public static MixerTrack? FindEngineSound(string? soundName)
    {
        var track = Audible(soundName, out bool known);
        if (!known && !string.IsNullOrEmpty(soundName)) Log.Warning("SoundFX missing! " + soundName);
        return track;
    }

    public static bool HasEngineSound(string soundName) => Audible(soundName, out _) != null;

    /// <summary>The first of the names that there is a sound for, else the last one.</summary>
    public static string? FirstEngineSound(params string[] soundNames) =>
        soundNames.SkipLast(1).FirstOrDefault(HasEngineSound) ?? soundNames.LastOrDefault();
}
