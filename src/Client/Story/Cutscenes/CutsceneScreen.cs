using Everglow.Audio;
using Everglow.Engine.Graphics;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Story;

/// <summary>Takes the screen for a cutscene, and gives the game back as it was, whatever ends the cutscene.</summary>
public sealed class CutsceneScreen : Component
{
    static CutsceneScreen? taken;

    Apop? suspendedApop;
    Camera? world;

    public static bool IsTaken => taken.IsAlive();

    public bool IsOwn => taken == this;

    /// <summary>Lets a talk that begins during a cutscene wait for its end.</summary>
    public static void PutBehind(Apop talk)
    {
        if (taken.OrNull() is not { } screen) return;
        screen.suspendedApop = talk;
        talk.SuspendForCutscene();
    }

    /// <param name="showsWorld">Whether the place where the player is stays in view.</param>
    public void Take(bool showsWorld = false)
    {
        Curtain.Draw(Curtain.Slow);
        taken = this;
        suspendedApop = Apop.Current;
        GameWindows.CloseAll(true);
        this.Hold(Held.Screen | Held.Windows);
        suspendedApop?.SuspendForCutscene();
        Game.IsCutsceneRunning = true;
        PostProcessingEffectsManager.Instance?.SetCutsceneActive(true);
        world = showsWorld ? null : Camera.Main;
        if (world != null) world.IsCovered = true;
    }

    /// <summary>Ends the cutscene in front of the player.</summary>
    public void Leave()
    {
        Curtain.Draw(Curtain.Slow);
        GiveBack();
        Object.Destroy();
        Entity.mainPlayer?.petGO.OrNull()?.Get<FollowerGameObject>()?.ForceTeleportFade();
    }

    void GiveBack()
    {
        if (!IsOwn) return;
        taken = null;
        if (world.IsAlive()) world.IsCovered = false;
        Game.IsCutsceneRunning = AudioManager.MuteForCutsceneLoad = false;
        PostProcessingEffectsManager.Instance?.SetCutsceneActive(false);
        suspendedApop.OrNull()?.ResumeAfterCutscene();
        this.Hold(Held.Nothing);
    }

    protected override void OnDisabled() => GiveBack();
}
