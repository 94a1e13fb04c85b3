/*
 * Groups asset bundle loaders and spawned objects under a scope id, so that one call can take down
 * the whole group. The two Register methods fill a scope, and UnloadAreaAssetsAsync empties it as
 * a routine: objects first, bundles after a wait, then the dictionary entry. A second request for
 * a scope that is being unloaded waits for the first to end. UnloadAreaAssetsTask wraps the
 * routine for callers that await.
 */
using Everglow.Assets;

namespace Everglow.Toolbox;

/// <summary>Takes down everything that one place has loaded and made, at once.</summary>
[ForArchives]
public sealed class AssetBundleUnloadCoordinator : Component
{
    sealed class Scope
    {
        public readonly List<AssetBundleLoader> bundles = [];
        public readonly List<Lifetime> spawned = [];
        public bool unloading;
    }

    readonly Dictionary<string, Scope> scopes = [];

    public static AssetBundleUnloadCoordinator? Instance { get; private set; }

    public static AssetBundleUnloadCoordinator GetOrCreate() =>
        Instance.OrNull() ?? new SceneObject("[AssetBundleUnloadCoordinator]").Add<AssetBundleUnloadCoordinator>();

    protected override void OnCreated()
    {
        // A second living instance destroys its own object and leaves Instance as it was.
        if (Instance.IsAlive())
        {
            Object.Destroy();
            return;
        }
        Instance = this;
        Scenes.Keep(Object);
    }

    Scope Of(string id) => scopes.TryGetValue(id, out var scope) ? scope : scopes[id] = new();

    public void RegisterBundle(string scopeId, AssetBundleLoader? loader)
    {
        if (!string.IsNullOrEmpty(scopeId) && loader != null) Of(scopeId).bundles.Add(loader);
    }

    public void RegisterSpawned(string scopeId, Lifetime? obj)
    {
        if (!string.IsNullOrEmpty(scopeId) && obj.IsAlive()) Of(scopeId).spawned.Add(obj);
    }

    public IEnumerator<Wait> UnloadAreaAssetsAsync(string scopeId, Action? onComplete)
    {
        if (scopes.TryGetValue(scopeId, out var scope))
        {
            // The entry stays in the dictionary until teardown ends, so its disappearance tells
            // this second caller when to go on.
            if (scope.unloading)
                while (scopes.ContainsKey(scopeId)) yield return Wait.NextFrame;
            else
            {
                scope.unloading = true;
                for (int i = scope.spawned.Count - 1; i >= 0; i--) scope.spawned[i].Destroy();
                scope.spawned.Clear();
                yield return Wait.NextFrame;
                yield return Wait.EndOfFrame;
                // Each failure is caught on its own; otherwise one bad loader would leave the
                // entry in place and later callers waiting forever.
                foreach (var loader in scope.bundles)
                    try { AssetBundleManager.Remove(loader, true); }
                    catch (Exception error) { Log.Error("[AssetBundleUnloadCoordinator] Bundle teardown threw: " + error); }
                scope.bundles.Clear();
                scopes.Remove(scopeId);
            }
        }
        // Also reached at once for an id that has no scope.
        onComplete?.Invoke();
    }

    public Task<bool> UnloadAreaAssetsTask(string scopeId)
    {
        var done = new TaskCompletionSource<bool>();
        Run(UnloadAreaAssetsAsync(scopeId, () => done.TrySetResult(true)));
        return done.Task;
    }
}
