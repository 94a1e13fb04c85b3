using Everglow.Engine.Graphics;

namespace Everglow.Figures;

/// <summary>A texture to be composed of regions of others.</summary>
public sealed class CompositorRequest(Texture? tex)
{
    public readonly List<CompositorTask> tasks = [];
    /// <summary>The texture that is drawn into; it belongs to the caller.</summary>
    public readonly Texture? tex = tex;

    /// <summary>Whether the textures of all its tasks can be drawn without waiting for them.</summary>
    internal bool IsReady => tasks.TrueForAll(static task => task.IsReady);

    public event Action? Complete;
    public bool isDone { get; private set; }
    /// <summary>Whether it ended without drawing anything.</summary>
    public bool hasFailed { get; private set; }

    public void Composite() => TextureCompositor.Composite(this);

    public void OnComplete()
    {
        isDone = true;
        try { Complete?.Invoke(); }
        catch (Exception error) { Log.Error(error.ToString()); }
    }

    internal void Fail()
    {
        hasFailed = true;
        OnComplete();
    }
}
