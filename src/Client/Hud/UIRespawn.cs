using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Ui;

namespace Everglow.Hud;

/// <summary>Counts the seconds until the dead player may respawn.</summary>
public sealed class UIRespawn : Component
{
    const int Seconds = 10;
    /// <summary>How long to wait for the server's answer before the player may try again.</summary>
    const float LongestAnswer = 4;

    [Required] public TextLabel message = null!;
    public Button? respawnButton;

    protected override void OnEnabled()
    {
        this.Hold(Held.Joystick);
        message.Text = Seconds.ToString();
        respawnButton ??= Object.GetBelow<Button>(true);
        if (respawnButton == null)
        {
            Log.Error("Missing Respawn Button!");
            return;
        }
        respawnButton.Object.IsActive = false;
        Hear(respawnButton.Clicked, RespawnClicked);
        Hear(Tellum.Disconnected, OnDisconnected);
        Run(TimerStart());
    }

    /// <summary>A player whom another one has revived needs no countdown.</summary>
    protected override void OnUpdate()
    {
        if (Entity.mainPlayer is not { currentState: Entity.State.Dead }) Object.Destroy();
    }

    IEnumerator<Wait> TimerStart()
    {
        Clock.Scale = 1;
        yield return Wait.EndOfFrame;
        for (int left = Seconds - 1; left >= 0; left--)
        {
            yield return Wait.Seconds(1);
            message.Text = left.ToString();
        }
        RespawnClicked();
    }

    void RespawnClicked()
    {
        StopRoutines();
        if (Entity.mainPlayer is not { currentState: Entity.State.Dead } player) return;
        Tellum.Instance?.sendRequest(new RequestResPlayerTimed(player.ID));
        Run(AwaitAnswer());
    }

    /// <summary>
    /// The screen stays dark until the server answers; if that takes too long the player may ask again, so that nobody stays dead.
    /// </summary>
    IEnumerator<Wait> AwaitAnswer()
    {
        respawnButton!.Object.IsActive = false;
        yield return Wait.RealSeconds(LongestAnswer);
        message.Text = "";
        respawnButton.Object.IsActive = true;
    }

    void OnDisconnected(string reason) => Object.Destroy();
}
