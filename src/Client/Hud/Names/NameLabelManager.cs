using Everglow.Core.Util;

namespace Everglow.Hud;

/// <summary>Holds the name tags of everybody.</summary>
public sealed class NameLabelManager : Singleton<NameLabelManager>
{
    /// <summary>Takes away the tag of somebody who has gone.</summary>
    public static void KillName(string name) => Kill(tag => tag.Name == name);
    public static void KillAllNames() => Kill(static _ => true);

    /// <summary>Leaves only the player's own; hidden ones go as well, or they would come back with the setting.</summary>
    public static void KillNonMainPlayerNames() => Kill(static tag => tag != Entity.mainPlayer?.nameTag);

    static void Kill(Func<SceneObject, bool> isMeant)
    {
        if (Instance is not { } names) return;
        foreach (var child in names.Transform.Children)
            if (child.Object.Get<UIFollowObject>() != null && isMeant(child.Object)) child.Object.Destroy();
    }
}
