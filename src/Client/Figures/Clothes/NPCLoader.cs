/*
 * Turns a monster's number into a finished figure: the record comes from the shared list or the
 * web API, an avatar is built from it under a temporary object, and OnAssetLoaded hands out the
 * result. Subscribe before calling LoadNPCByID, since a known record starts the avatar within that
 * call. Whichever of Finish and Fail takes effect first sets isDone, and later calls do nothing;
 * Dispose silences both.
 */
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>Builds the figure of a monster or an NPC by its number.</summary>
public sealed class NPCLoader : IDisposable
{
    /// <summary>
    /// Filled by EnsureMonsterData alone; a record that LoadNPCByID fetches is used once and not
    /// added.
    /// </summary>
    static readonly List<Monbranch> mobData = [];
    /// <summary>
    /// Numbers stay here even if the request failed, so EnsureMonsterData asks for each one once at
    /// most.
    /// </summary>
    static readonly HashSet<int> requestedIDs = [];
    bool disposed;
    SceneObject? avtGO;
    Avatar? avt;

    static string MobDataURLNew => Main.WebApiURL + "data/GetMonsterData?ids=";

    public event Action<SceneObject?>? OnAssetLoaded;
    public event Action<string>? LoadFailed;
    public bool isDone { get; private set; }
    public Monster? Monster { get; private set; }

    public async void LoadNPCByID(int npcid)
    {
        if (mobData.Find(record => record.ID == npcid) is { } known)
        {
            LoadMob(known);
            return;
        }
        string address = MobDataURLNew + npcid.ToString();
        var reply = await new WebCom { Answer = typeof(List<Monbranch>) }.Send(address);
        // Dispose may have run during the request, and an avatar made after it would not be
        // destroyed by anyone.
        if (disposed) return;
        if (reply.Read<List<Monbranch>>() is [{ } first, ..]) LoadMob(first);
        else
            Fail(reply.Error is { } error ? "Dialogger_EditorManager - Error Loading Mob Data: " + MobDataURLNew + error
                : "Mob not found or mob data could not be loaded");
    }

    /// <summary>Only the first result counts, whatever fails after it.</summary>
    void Fail(string text)
    {
        if (disposed || isDone) return;
        isDone = true;
        avtGO?.Destroy();
        LoadFailed?.Invoke(text);
    }

    void LoadMob(Monbranch record)
    {
        Monster = new Monster(record.ID, record, false);
        avtGO = new SceneObject("Avatar");
        // A record with equipped items needs the humanoid avatar; a null or empty list gives the
        // prefab avatar.
        avt = record.equippedItems is { Count: > 0 } ? avtGO.Add<HumanoidAvatar>() : avtGO.Add<prefabAvatar>();
        (avt.hideFlame, avt.character) = (true, Monster);
        // Attached before Init, so that a result reported during that call is not missed.
        avt.OnSetupComplete += Finish;
        avt.OnLoadError += Fail;
        avt.Init();
    }

    void Finish(SceneObject? asset)
    {
        if (disposed || isDone) return;
        // When no asset is passed, the figure is taken out of the humanoid avatar here, before
        // avtGO is destroyed below.
        asset ??= (avt as HumanoidAvatar)?.TakeFigure();
        if (asset == null)
        {
            Fail("there is no figure");
            return;
        }
        asset.Transform.Scale = System.Numerics.Vector3.One;
        RemoveAll<ZOffset>(asset);
        RemoveAll<Walk>(asset);
        isDone = true;
        // A figure that was not taken out is destroyed with the rest.
        avtGO?.Destroy();
        OnAssetLoaded?.Invoke(asset);
    }

    static void RemoveAll<T>(SceneObject root) where T : Component
    {
        var all = new List<T>();
        root.GetAllBelow(all, true);
        foreach (var it in all) it.Destroy();
    }

    /// <summary>The record of a kind of monster, if it was fetched.</summary>
    public static Monbranch? Known(int id) => mobData.Find(record => record.ID == id);

    /// <summary>Fetches a record before it is needed.</summary>
    public static async void EnsureMonsterData(int id)
    {
        // Add comes last, so that a number below 1 or one with a known record is not marked as
        // requested.
        if (id < 1 || mobData.Exists(record => record.ID == id) || !requestedIDs.Add(id)) return;
        var reply = await new WebCom { Answer = typeof(List<Monbranch>) }.Send(MobDataURLNew + id.ToString());
        foreach (var record in reply.Read<List<Monbranch>>() ?? [])
            if (!mobData.Exists(known => known.ID == record.ID)) mobData.Add(record);
        if (reply.Error != null) Log.Warning($"NPCLoader.EnsureMonsterData: monster {id} - {reply.Error}");
    }

    public void Dispose()
    {
        disposed = true;
        if (avt != null)
        {
            avt.OnSetupComplete -= Finish;
            avt.OnLoadError -= Fail;
        }
        avtGO?.Destroy();
    }
}
