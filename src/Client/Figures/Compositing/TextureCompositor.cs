namespace Everglow.Figures;

/// <summary>Composes textures, one request after the other, between frames.</summary>
public abstract class TextureCompositor : Component
{
    static readonly Queue<CompositorRequest> requests = new();

    public static TextureCompositor? Instance { get; private set; }

    /// <summary>Creates the only compositor.</summary>
    public static void Init(Transform parent)
    {
        if (Instance.IsAlive() || Library.Load<Template>("Compositor/OrthoCompositor") is not { } template) return;
        requests.Clear();
        CompositedAtlas.ForgetAll();
        var made = template.Instantiate(parent);
        made.Name = "Compositor";
        Instance = made.Get<TextureCompositor>();
    }

    public static void Composite(CompositorRequest request) => requests.Enqueue(request);

    protected abstract IEnumerator<Wait> FinalizeJob(CompositorRequest request);

    protected override void OnStart() => Run(WorkOff());

    IEnumerator<Wait> WorkOff()
    {
        while (true)
        {
            yield return Wait.EndOfFrame;
            if (!requests.TryDequeue(out var next)) continue;
            while (!next.tasks.TrueForAll(static task => task.IsReady)) yield return Wait.EndOfFrame;
            // In a routine of its own, so that a failure does not stop the next request.
            yield return Wait.For(Run(FinalizeJob(next)));
            if (!next.isDone) next.Fail();
        }
    }
}
