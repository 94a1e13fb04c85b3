using Everglow.Settings;

namespace Everglow.Entities;

/// <summary>Holds the name tags of all entities.</summary>
public sealed class NameLabelManager : Singleton<NameLabelManager>
{
    protected override void OnEnabled()
    {
        Hear(SettingsManager.IgnoreSettingUpdated, Player.RefreshAllNameplates);
        Hear(SettingsManager.NameTagHealthBarsUpdated, Player.HangHealthBars);
        Player.HangHealthBars(SettingsManager.ShowNameTagHealthBars);
    }

    /// <summary>Removes the names of the previous map, hidden ones too.</summary>
    public static void KillNonMainPlayerNames()
    {
        foreach (var tag in Instance?.Transform.Children ?? [])
            if (tag.Object != Entity.mainPlayer?.nameTag) tag.Object.Destroy();
    }
}
