namespace Everglow.Core;

/// <summary>One request of a queue, started when the one before it has ended.</summary>
public abstract class AsyncRequest
{
    public Task? result;
    public Action? Completed;

    public abstract void BeginCall();
    public abstract void EndCall(Task result);
    /// <summary>Whether both ask for the same thing.</summary>
    public abstract bool Compare(AsyncRequest other);

    protected void OnComplete() => Completed?.Invoke();
}

/// <summary>The queue of such requests.</summary>
public static class AsyncManager
{
    static readonly Queue<AsyncRequest> requests = new();

    public static void AddRequest(AsyncRequest request)
    {
        foreach (var waiting in requests)
            if (waiting.Compare(request))
            {
                waiting.Completed += request.Completed;
                return;
            }
        requests.Enqueue(request);
        if (requests.Count == 1) request.BeginCall();
    }

    public static void Update()
    {
        if (!requests.TryPeek(out var head) || head.result is not { IsCompleted: true }) return;
        requests.Dequeue();
        head.EndCall(head.result);
        if (requests.TryPeek(out var next)) next.BeginCall();
    }

    public static void Reset() => requests.Clear();
}
