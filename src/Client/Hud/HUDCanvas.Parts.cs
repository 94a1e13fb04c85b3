using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Social;
using Everglow.Story;
using Everglow.World;

namespace Everglow.Hud;

// The parts that are hidden during cutscenes and for screenshots.
public sealed partial class HUDCanvas
{
    const float Before = 1, Behind = -5;

    public SceneObject[] HideableObjects = [];
    readonly List<SceneObject> hidden = [];

    /// <summary>A dialog or cutscene takes the screen, or gives it back.</summary>
    static void MakeRoom(bool isTaken)
    {
        // What else covered the game may end while a cutscene still runs.
        if (!isTaken && Apop.HoldsGame) return;
        if (NameLabelManager.Instance?.Object is { } names) (names.Get<CanvasGroup>() ?? names.Add<CanvasGroup>()).Alpha = isTaken ? 0 : 1;
        if (!isTaken) ShowGameAgain();
        else
        {
            HideUIObjects(false);
            UIChat.Show(false);
            foreach (var part in Landmarks.HudArea?.Transform.Children ?? [])
                if (part.Object.Get<UIBubbleTrack>() != null) part.Object.Destroy();
        }
    }

    /// <param name="chatToo">Whether the chat and the names are hidden too.</param>
    public static void HideUIObjects(bool chatToo = true)
    {
        if (instance is not { } hud) return;
        foreach (var part in hud.HideableObjects)
        {
            // A part that is already hidden for another reason stays hidden afterwards.
            if (!part.IsActive) continue;
            hud.hidden.Add(part);
            part.IsActive = false;
        }
        UISkillSlots.SetVisible(false);
        Game.ShowQuestTracker.Raise(false);
        if (chatToo) hud.SetDistance(Behind);
    }

    public static void ShowUIObjects()
    {
        if (instance is not { } hud) return;
        foreach (var part in hud.hidden)
            if (part.IsAlive()) part.IsActive = true;
        hud.hidden.Clear();
        UISkillSlots.SetVisible(true);
        Game.ShowQuestTracker.Raise(true);
        hud.SetDistance(Before);
    }

    void SetDistance(float distance)
    {
        if (Object.Get<Canvas>() is { } canvas && canvas.Distance != distance) canvas.Distance = distance;
    }
}
