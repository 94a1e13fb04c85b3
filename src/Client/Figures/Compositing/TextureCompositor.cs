/*
 * Queues requests for composed textures and works them off in a coroutine at the end of each
 * frame. Init creates the instance from a template, and Composite only enqueues. WorkOff hands
 * requests that are ready to Finish, which has the subclass draw them in FinalizeJob and then
 * reports through OnComplete or Fail.
 */
using System.Diagnostics;

namespace Everglow.Figures;

/// <summary>Composes textures between frames, one request after the other, as many as there is time for.</summary>
public abstract class TextureCompositor : Component
{
    const double DrawingTime = 2;                  // milliseconds of each frame
    static readonly Queue<CompositorRequest> requests = new();

    public static TextureCompositor? Instance { get; private set; }

    /// <summary>Creates the only compositor.</summary>
    public static void Init(Transform parent)
    {
        if (Instance.IsAlive() || Library.Load<Template>("Compositor/OrthoCompositor") is not { } template) return;
        // The queue is static and outlives an instance, so requests left from an earlier one are
        // dropped.
        requests.Clear();
        CompositedAtlas.ForgetAll();
        var made = template.Instantiate(parent);
        made.Name = "Compositor";
        Instance = made.Get<TextureCompositor>();
    }

    public static void Composite(CompositorRequest request) => requests.Enqueue(request);

    /// <summary>Draws everything that a request asks for.</summary>
    protected abstract void FinalizeJob(CompositorRequest request);

    protected override void OnStart() => Run(WorkOff());

    IEnumerator<Wait> WorkOff()
    {
        while (true)
        {
            yield return Wait.EndOfFrame;
            long start = Stopwatch.GetTimestamp();
            // Time is checked only between requests, so one that has begun may overrun the limit.
            // A request that is not ready stays at the head, and those behind it wait.
            while (Stopwatch.GetElapsedTime(start).TotalMilliseconds < DrawingTime && requests.TryPeek(out var next) && next.IsReady)
                Finish(requests.Dequeue());
        }
    }

    void Finish(CompositorRequest request)
    {
        // An exception that escaped would end the loop in WorkOff. One thrown by OnComplete also
        // leads to Fail.
        try
        {
            FinalizeJob(request);
            request.OnComplete();
        }
        catch (Exception error)
        {
            Log.Error($"The Compositor could not draw a texture: {error}");
            request.Fail();
        }
        request.tasks.Clear();
    }
}
