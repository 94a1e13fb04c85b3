namespace Everglow.Engine.Scene;

/// <summary>The components that one step of the frame calls, sorted by run order, then by age.</summary>
sealed class CallList(byte mark)
{
    readonly List<Component?> members = [];
    bool isUnsorted, hasGaps;

    /// <summary>Counts the steps that have run, in all lists.</summary>
    public static int Stamp { get; private set; }

    /// <summary>Adds a component; if it was enabled during the running step, it is called from the next one on.</summary>
    public void Add(Component component, int stamp)
    {
        component.JoinedAt = stamp;
        if ((component.ListMarks & mark) != 0) return;
        component.ListMarks |= mark;
        if (members.Count > 0 && Compare(members[^1], component) > 0) isUnsorted = true;
        members.Add(component);
    }

    static int Compare(Component? a, Component? b)
    {
        if (a == null || b == null) return 0;
        int order = a.Callbacks.Order.CompareTo(b.Callbacks.Order);
        return order != 0 ? order : a.BirthNumber.CompareTo(b.BirthNumber);
    }

    public void Run()
    {
        if (isUnsorted) members.Sort(Compare);
        isUnsorted = false;
        int stamp = ++Stamp;
        for (int i = 0, count = members.Count; i < count; i++)
        {
            var component = members[i]!;
            if (!component.IsOn)
            {
                component.ListMarks &= (byte)~mark;
                (members[i], hasGaps) = (null, true);
            }
            else if (component.JoinedAt != stamp) Call(component);
        }
        if (!hasGaps) return;
        hasGaps = false;
        members.RemoveAll(static component => component == null);
    }

    void Call(Component component)
    {
        if (mark == 1) component.RunFixedStep();
        else if (mark == 2) component.RunUpdate();
        else component.RunLateUpdate();
    }
}
