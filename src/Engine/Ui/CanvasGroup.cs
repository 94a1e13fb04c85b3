namespace Everglow.Engine.Ui;

/// <summary>Fades, blocks or frees everything below it together.</summary>
public sealed class CanvasGroup : RectPart
{
    bool interactable = true, ignoreParents;

    /// <summary>Counts what changes who may use controls, so that they need not ask all groups above in each frame.</summary>
    internal static int Changes { get; private set; }

    public float Alpha { get; set; } = 1;

    public bool Interactable
    {
        get => interactable;
        set
        {
            interactable = value;
            Changes++;
        }
    }

    public bool BlocksPointer { get; set; } = true;

    /// <summary>Groups above do not count for what is below.</summary>
    public bool IgnoreParents
    {
        get => ignoreParents;
        set
        {
            ignoreParents = value;
            Changes++;
        }
    }

    private protected override void Known(UiRect rect, bool isOn)
    {
        rect.Group = isOn ? this : null;
        Changes++;
    }

    /// <summary>Whether controls at a place may be used.</summary>
    internal static bool Allows(Scene.Transform? at)
    {
        for (; at != null; at = at.Parent)
            if (at is UiRect { Group: { } group })
            {
                if (!group.Interactable) return false;
                if (group.IgnoreParents) return true;
            }
        return true;
    }
}
