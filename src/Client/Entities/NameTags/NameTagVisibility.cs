using Everglow.Settings;

namespace Everglow.Entities;

/// <summary>Shows a name tag while its entity wants it and the player wants to see names.</summary>
public sealed class NameTagVisibility : Component
{
    bool wantsVisible = true;

    public static NameTagVisibility? GetOrAdd(SceneObject? tag)
    {
        if (!tag.IsAlive()) return null;
        var it = tag.Get<NameTagVisibility>() ?? tag.Add<NameTagVisibility>();
        // For good: a hidden tag has to hear that it may be seen again.
        SettingsManager.NameTagsUpdated.Add(it.Apply);
        it.Apply(SettingsManager.ShowNameTags);
        return it;
    }

    public static void Set(SceneObject? tag, bool visible) => GetOrAdd(tag)?.SetVisible(visible);

    public void SetVisible(bool visible)
    {
        wantsVisible = visible;
        Apply(SettingsManager.ShowNameTags);
    }

    void Apply(bool showsNames) => Object.IsActive = wantsVisible && showsNames;

    protected override void OnDestroyed() => SettingsManager.NameTagsUpdated.Remove(Apply);
}
