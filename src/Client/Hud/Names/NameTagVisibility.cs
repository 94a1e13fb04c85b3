namespace Everglow.Hud;

/// <summary>Shows a name tag while its entity and the player's settings want it.</summary>
public sealed class NameTagVisibility : Component
{
    bool wantsVisible = true;

    public static NameTagVisibility? GetOrAdd(SceneObject? nameTag) =>
        nameTag.IsAlive() ? nameTag.Get<NameTagVisibility>() ?? nameTag.Add<NameTagVisibility>() : null;

    public static void Set(SceneObject? nameTag, bool visible) => GetOrAdd(nameTag)?.SetVisible(visible);

    public void SetVisible(bool visible)
    {
        wantsVisible = visible;
        Apply(SettingsManager.ShowNameTags);
    }

    // A hidden tag has to hear what brings it back.
    protected override void OnCreated()
    {
        SettingsManager.NameTagsUpdated.Add(Apply);
        Apply(SettingsManager.ShowNameTags);
    }

    protected override void OnDestroyed() => SettingsManager.NameTagsUpdated.Remove(Apply);

    void Apply(bool areShown) => Object.IsActive = wantsVisible && areShown;
}
