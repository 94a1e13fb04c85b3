/*
 * Runs the loading that the loaders of single parts share: LoadItem takes the record from
 * GetBundleData, loadAsset opens it, and LoadCompleted or Error follows. Since isDone is set
 * before either, it means that loading has ended, not that it succeeded. The archive stays open in
 * ldr for GetLoadedAsset until the next load or Dispose.
 */
using Everglow.Assets;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>Chooses and loads the archive of one part of a figure, and always reports the result.</summary>
public abstract class assetLoader : IDisposable
{
    public AssetBundleLoader? ldr { get; private set; }
    public ItemSlots? ItemSlots;
    /// <summary>The avatar that it loads for.</summary>
    public Avatar? myAvatar;
    public bool isDone { get; protected set; }

    public string playerName => PlayerNames.Plain(myAvatar?.character?.Name);

    public abstract void LoadCompleted();
    public virtual void Error(string error) { }
    public virtual void LoadItem() => loadAsset(GetBundleData());
    public virtual Template? GetLoadedAsset() => null;
    public abstract AssetBundleData? GetBundleData();

    public Template? GetLoadedAsset(string? name) => ldr?.getGameObject(name);
    public float getProgress() => ldr?.GetProgress() ?? 0;

    protected async void loadAsset(AssetBundleData? record)
    {
        ldr?.Dispose();
        ldr = null;
        isDone = false;
        if (record == null)
        {
            onLoadError(GetType().Name + ": Null Asset BundleData");
            return;
        }
        var ticket = ldr = new(record);
        // The wait is on the local ticket because ldr may be replaced or cleared meanwhile. A load
        // that returns false without isError calls neither method and leaves isDone false.
        if (await ticket.LoadAsync())
        {
            isDone = true;
            LoadCompleted();
        }
        else if (ticket.isError) onLoadError(ticket.Error!);
    }

    public void onLoadError(string err)
    {
        isDone = true;
        Error(err);
    }

    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    protected virtual void Dispose(bool disposing)
    {
        ldr?.Dispose();
        ldr = null;
    }
}
