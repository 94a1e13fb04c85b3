using Everglow.Assets;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>Finds the templates of effects by name: those of a class first, then the shared ones. Monsters have their own.</summary>
public sealed class ParticlesManager : Singleton<ParticlesManager>
{
    readonly Dictionary<string, (Template It, string? Source)> particles = [];
    readonly Queue<(string Name, AssetBundleData Record)> pQueue = new();
    readonly HashSet<string> ccMisses = [];
    List<string> pendingClassParticles = [];
    AssetBundleLoader? ccLoader;
    bool isLoading;
    /// <summary>The archive that effects are being loaded from; null if it is not needed any more.</summary>
    string? loadingFile;

    static AssetBundleData? Shared => SessionState.LoginData?.Characters_Bundle;

    public static string AdjustName(string name) => name.ToLowerInvariant().Replace(" ", "").Replace('/', '_');

    bool IsSharedFXEntry(string name) => Shared?.Filename is { } file && particles.TryGetValue(name, out var known) && known.Source == file;

    /// <summary>Loads an effect of a class before a skill needs it.</summary>
    public void QueueClassParticle(string? name, AssetBundleData? record)
    {
        if (record == null || string.IsNullOrEmpty(name)) return;
        string key = AdjustName(name);
        if (particles.ContainsKey(key) && !IsSharedFXEntry(key)) return;
        if (AssetBundleManager.GetBundle(AssetBundleLoader.GetUrl(record)) is { } archive)
        {
            if (In(archive, name) is { } found) particles[key] = (found, record.Filename);
            return;
        }
        pQueue.Enqueue((name, record));
        if (!isLoading) LoadParticles();
    }

    async void LoadParticles()
    {
        isLoading = true;
        while (pQueue.TryDequeue(out var next))
        {
            string key = AdjustName(next.Name);
            if (particles.ContainsKey(key) && !IsSharedFXEntry(key)) continue;
            using var loader = new AssetBundleLoader(next.Record);
            loadingFile = next.Record.Filename;
            if (!await loader.LoadAsync() || IsDead || loadingFile == null) continue;
            if (In(loader.Bundle!, next.Name) is { } found) particles[key] = (found, next.Record.Filename);
        }
        isLoading = false;
    }

    /// <summary>The effects to load once the archive of the player's class is known.</summary>
    public void SetPendingClassParticles(List<string>? names) => pendingClassParticles = [.. names ?? []];

    public void DrainPendingClassParticles(AssetBundleData? record)
    {
        PreloadSharedFX();
        var names = pendingClassParticles;
        pendingClassParticles = [];
        foreach (string name in names) QueueClassParticle(name, record);
    }

    /// <summary>Loads the effects that all classes share; they stay loaded.</summary>
    public void PreloadSharedFX()
    {
        if (ccLoader == null && Shared is { } record) EnsureCharactersBundle(record);
    }

    async void EnsureCharactersBundle(AssetBundleData record)
    {
        var loader = ccLoader = new(record);
        if (await loader.LoadAsync() || ccLoader != loader) return;
        // So that the next request tries again.
        loader.Dispose();
        ccLoader = null;
    }

    /// <summary>Takes all effects out of a class's archive.</summary>
    public void PreloadAllFromBundle(AssetBundleLoader? loader)
    {
        if (loader?.Bundle is not { } archive) return;
        foreach (string name in archive.NamesOf<Template>())
            if (!particles.ContainsKey(AdjustName(name)) && archive.Load<Template>(name) is { } found)
                particles[AdjustName(name)] = (found, loader.BundleData?.Filename);
    }

    public void EvictBundleParticles(string? file)
    {
        if (string.IsNullOrEmpty(file)) return;
        foreach (var (name, known) in particles)
            if (known.Source == file) particles.Remove(name);
        for (int left = pQueue.Count; left > 0; left--)
            if (pQueue.Dequeue() is var next && next.Record.Filename != file) pQueue.Enqueue(next);
        if (loadingFile == file) loadingFile = null;
    }

    /// <summary>Reloads the effects of players from elsewhere, for artists who are drawing them.</summary>
    /// <param name="find">Gets the archive's name and the effect's: "classes/farlight/Arrow".</param>
    public void Replace(Func<string, Template?> find)
    {
        foreach (var (name, known) in particles)
            if (known.Source is { } file && find(Path.ChangeExtension(file, null) + "/" + name[(name.LastIndexOf('/') + 1)..]) is { } fresh)
                particles[name] = (fresh, file);
    }

    public Template? GetParticle(string? name)
    {
        if (string.IsNullOrEmpty(name)) return null;
        string key = AdjustName(name);
        return particles.TryGetValue(key, out var known) ? known.It : FindCustomizableCharacterFX(key, name);
    }

    /// <summary>The effect of that name that its owner uses.</summary>
    public Template? GetParticle(string? name, Entity? owner) => string.IsNullOrEmpty(name) ? null : owner switch
    {
        Monster { avt: prefabAvatar figure } => figure.Effect(name),
        Player { classBundle.Filename: { } file, ClassArchive: { } archive } => OfClass(name, file, archive),
        _ => null,
    } ?? GetParticle(name);

    /// <summary>Several classes have effects of the same name, each in its own colour.</summary>
    Template? OfClass(string name, string file, Archive archive)
    {
        string key = $"{file}/{AdjustName(name)}";
        if (particles.TryGetValue(key, out var known)) return known.It;
        if (In(archive, name) is not { } found) return null;
        particles[key] = (found, file);
        return found;
    }

    /// <summary>Without a warning, because the effect may be one that all share.</summary>
    static Template? In(Archive archive, string name)
    {
        if (!archive.Has<Template>(name)) name = AdjustName(name);
        return archive.Has<Template>(name) ? archive.Load<Template>(name) : null;
    }

    Template? FindCustomizableCharacterFX(string key, string name)
    {
        PreloadSharedFX();
        if (ccLoader is not { Bundle: { } archive, BundleData: { } record } || ccMisses.Contains(name)) return null;
        if (In(archive, name) is { } found)
        {
            particles[key] = (found, record.Filename);
            return found;
        }
        // Other spellings of it may still be there.
        ccMisses.Add(name);
        return archive.Load<Template>(name);          // warns
    }

    protected override void OnDestroyed()
    {
        ccLoader?.Dispose();
        ccLoader = null;
        base.OnDestroyed();
    }
}
