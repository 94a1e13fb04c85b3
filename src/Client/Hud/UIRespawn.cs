using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Hud;

/// <summary>Counts down until the player, who has fallen, stands up again.</summary>
public sealed class UIRespawn : Component
{
    const int Count = 10;
    /// <summary>How long the server may take to answer before the player is asked again.</summary>
    const float LongestAnswer = 5;

    [Required] public TextLabel message = null!;
    Button? respawnButton;
    bool isDestroyed;

    /// <summary>The player has waited before and need not do so again.</summary>
    [CodeOnly] public bool isRepeated;

    protected override void OnEnabled()
    {
        message.Text = Count.ToString(CultureInfo.InvariantCulture);
        respawnButton = Object.GetBelow<Button>(true);
        if (respawnButton == null)
        {
            Log.Error("Missing Respawn Button!");
            return;
        }
        (respawnButton.Interactable, respawnButton.Object.IsActive) = (false, false);
        Hear(Tellum.Disconnected, OnDisconnected);
        Run(TimerStart());
    }

    IEnumerator<Wait> TimerStart()
    {
        Clock.Scale = 1;
        yield return Wait.EndOfFrame;
        if (isRepeated)
        {
            (respawnButton!.Object.IsActive, respawnButton.Interactable) = (true, true);
            Hear(respawnButton.Clicked, RespawnClicked);
        }
        for (int seconds = 0; seconds < Count; seconds++)
        {
            yield return Wait.Seconds(1);
            message.Text = (Count - 1 - seconds).ToString(CultureInfo.InvariantCulture);
        }
        RespawnClicked();
    }

    protected override void OnUpdate()
    {
        // Somebody else may have helped.
        if (Entity.mainPlayer is not { currentState: Entity.State.Dead }) Leave();
    }

    public void RespawnClicked()
    {
        if (isDestroyed || Entity.mainPlayer is not { } player) return;
        Tellum.Instance?.sendRequest(new RequestResPlayerTimed(player.ID));
        HUDCanvas.instance?.AwaitRespawn(player, LongestAnswer);
        Leave();
    }

    void OnDisconnected(string reason) => Leave();

    void Leave()
    {
        isDestroyed = true;
        StopRoutines();
        Object.Destroy();
    }
}
