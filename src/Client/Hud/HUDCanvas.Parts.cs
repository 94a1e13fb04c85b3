using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Social;
using Everglow.Ui;

namespace Everglow.Hud;

// The parts that are hidden while somebody holds the HUD.
public sealed partial class HUDCanvas
{
    public SceneObject[] HideableObjects = [];
    readonly List<SceneObject> hidden = [];

    void MakeRoom(Held changed)
    {
        if (!changed.HasFlag(Held.Hud)) return;
        bool isHeld = GameHold.Has(Held.Hud);
        if (NameLabelManager.Instance?.Object is { } names) (names.Get<CanvasGroup>() ?? names.Add<CanvasGroup>()).Alpha = isHeld ? 0 : 1;
        UISkillSlots.SetVisible(!isHeld);
        if (isHeld) HideUIObjects();
        else ShowUIObjects();
    }

    void HideUIObjects()
    {
        foreach (var part in HideableObjects)
        {
            // A part that is already hidden for another reason stays hidden afterwards.
            if (!part.IsActive) continue;
            hidden.Add(part);
            part.IsActive = false;
        }
        foreach (var part in Landmarks.HudArea?.Transform.Children ?? [])
            if (part.Object.Get<UIBubbleTrack>() != null) part.Object.Destroy();
    }

    void ShowUIObjects()
    {
        foreach (var part in hidden)
            if (part.IsAlive()) part.IsActive = true;
        hidden.Clear();
    }
}
