namespace Everglow.Engine.Ui;

/// <summary>Fades, blocks or frees everything below it together.</summary>
public sealed class CanvasGroup : RectPart
{
    public float Alpha { get; set; } = 1;
    public bool Interactable { get; set; } = true;
    public bool BlocksPointer { get; set; } = true;
    /// <summary>Groups above do not count for what is below.</summary>
    public bool IgnoreParents { get; set; }

    private protected override void Known(UiRect rect, bool isOn) => rect.Group = isOn ? this : null;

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
