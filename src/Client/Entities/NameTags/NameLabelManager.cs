using Everglow.Settings;

namespace Everglow.Entities;

/// <summary>Holds the names over everybody's heads.</summary>
public sealed class NameLabelManager : Singleton<NameLabelManager>
{
    protected override void OnEnabled() => Hear(SettingsManager.IgnoreSettingUpdated, static () =>
    {
        foreach (var player in Entity.playersByID.Values) player.RefreshNameTag();
    });

    /// <summary>Takes the names of a former map away, hidden ones too.</summary>
    public static void KillNonMainPlayerNames()
    {
        foreach (var tag in Instance?.Transform.Children ?? [])
            if (tag.Object != Entity.mainPlayer?.nameTag) tag.Object.Destroy();
    }
}
