using Everglow.Settings;

namespace Everglow.Entities;

/// <summary>Shows a name tag while both its entity and the settings want it.</summary>
public sealed class NameTagVisibility : Component
{
    bool wantsVisible = true;

    public static NameTagVisibility? GetOrAdd(SceneObject? tag)
    {
        if (!tag.IsAlive()) return null;
        var it = tag.Get<NameTagVisibility>() ?? tag.Add<NameTagVisibility>();
        // Not only while enabled: a hidden tag must notice that it may be shown again.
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
