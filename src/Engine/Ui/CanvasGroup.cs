using Everglow.Engine.Resources;

namespace Everglow.Engine.Ui;

/// <summary>Fades everything below it, makes it unusable, or lets clicks pass through.</summary>
[ForArchives]
public sealed class CanvasGroup : RectPart
{
    bool interactable = true, ignoreParents;

    /// <summary>
    /// Changes whenever controls may have become usable or unusable, so that these need not check all groups in each frame.
    /// </summary>
    internal static int Changes { get; private set; }

    public float Alpha { get; set => Show(ref field, value); } = 1;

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

    /// <summary>Whether groups above are ignored for everything below this one.</summary>
    public bool IgnoreParents
    {
        get => ignoreParents;
        set
        {
            Show(ref ignoreParents, value);
            Changes++;
        }
    }

    private protected override void Known(UiRect rect, bool isOn)
    {
        rect.Group = isOn ? this : null;
        Changes++;
    }

    /// <summary>Whether the groups above an object allow using its controls.</summary>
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
