using Everglow.Engine.Ui;
using Everglow.Fight;

namespace Everglow.Hud;

// What makes way for stories and pictures.
public sealed partial class HUDCanvas
{
    const float Before = 1, Behind = -5;

    public SceneObject[] HideableObjects = [];
    readonly List<SceneObject> hidden = [];

    /// <summary>A story takes the screen, or gives it back.</summary>
    static void MakeRoom(bool isWanted)
    {
        if (isWanted) HideUIObjects(false);
        else ShowUIObjects();
    }

    /// <param name="chatToo">Also the chat and the names.</param>
    public static void HideUIObjects(bool chatToo = true)
    {
        if (instance is not { } hud) return;
        foreach (var part in hud.HideableObjects)
        {
            // What is off for a reason of its own stays off afterwards.
            if (!part.IsActive) continue;
            hud.hidden.Add(part);
            part.IsActive = false;
        }
        UISkillSlots.SetVisible(false);
        if (chatToo) hud.SetDistance(Behind);
    }

    public static void ShowUIObjects()
    {
        if (instance is not { } hud) return;
        foreach (var part in hud.hidden)
            if (part.IsAlive()) part.IsActive = true;
        hud.hidden.Clear();
        UISkillSlots.SetVisible(true);
        hud.SetDistance(Before);
    }

    void SetDistance(float distance)
    {
        if (Object.Get<Canvas>() is { } canvas && canvas.Distance != distance) canvas.Distance = distance;
    }
}
