/*
 * Small components for maps: Disable_On_Awake switches off listed objects, and on request those
 * below its own, in OnCreated, while AS_Template only logs.
 */
namespace Everglow.Scripts;

/// <summary>Hides objects as soon as their map is made.</summary>
[ForArchives]
public sealed class Disable_On_Awake : Component
{
    public List<SceneObject?> GameObjects = [];
    public bool DisableChildren, DisableAllDescendants;

    protected override void OnCreated()
    {
        foreach (var it in GameObjects)
            if (it.IsAlive()) it.IsActive = false;
        // DisableAllDescendants works alone too, since Hide treats the direct children in both
        // cases; the object itself stays as it is unless listed.
        if (DisableChildren || DisableAllDescendants) Hide(Transform);
    }

    void Hide(Transform parent)
    {
        foreach (var child in parent.Children)
        {
            child.Object.IsActive = false;
            if (DisableAllDescendants) Hide(child);
        }
    }
}

/// <summary>A step to copy for a new kind.</summary>
[ForArchives]
public sealed class AS_Template : ActionScript
{
    public string Variable = "This is a variable";

    public override void StartAction() => Log.Info("This is the start Action");
    [Bindable] public void EndAction() => Log.Info("This is the end action");
}
