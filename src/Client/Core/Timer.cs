namespace Everglow.Core;

/// <summary>Calls something once, after some game time.</summary>
public sealed class Timer : Component
{
    sealed class TimerEvent(float endTime, Action callBack)
    {
        public float endTime = endTime;
        public readonly Action callBack = callBack;
    }

    readonly List<TimerEvent> events = [];

    /// <summary>Exists while the player is in the world.</summary>
    [field: PerVisit] public static Timer? Main { get; set; }

    public void addTimerEvent(float endTime, Action? cb)
    {
        if (endTime > 0 && cb != null) events.Add(new(endTime, cb));
    }

    protected override void OnUpdate()
    {
        for (int i = 0; i < events.Count; i++) events[i].endTime -= Clock.Delta;
        for (int i = 0; i < events.Count;)
        {
            var next = events[i];
            if (next.endTime > 0)
            {
                i++;
                continue;
            }
            events.RemoveAt(i);
            next.callBack();
        }
    }

    protected override void OnDestroyed() => events.Clear();
}
