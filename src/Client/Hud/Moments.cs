using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Figures;
using Everglow.Ui;

namespace Everglow.Hud;

/// <summary>Effects for big events: respawning, and a new level.</summary>
public sealed class Moments : Component
{
    Player? player;
    bool hasFallen;

    protected override void OnEnabled() => Hear(Entity.DeathStarted, it => hasFallen |= it.isMainPlayer);

    protected override void OnUpdate()
    {
        if (Entity.mainPlayer == player || Entity.mainPlayer is not { } own) return;
        (player, hasFallen) = (own, false);
        Hear(own.OnStateChanged, GetUp);
        Hear(own.OnLevelUpdated, ShowLevel);
    }

    void GetUp()
    {
        if (!hasFallen || player is not { currentState: not Entity.State.Dead }) return;
        hasFallen = false;
        Run(Rise(player));
    }

    /// <summary>Plays the respawn once the screen is light again.</summary>
    static IEnumerator<Wait> Rise(Player hero)
    {
        do yield return Wait.NextFrame;
        while (Curtain.IsShut);
        if (hero is not { currentState: Entity.State.Alive }) yield break;
        hero.animation.OrNull()?.PlayEmote("Wake");
        Combat.Instance?.CreateBoom(hero, "Rekindle", hero, true, "", true);
    }

    void ShowLevel(int level)
    {
        Combat.Instance?.CreateBoom(player, "NewLevel", player!, true, "", true);
        if (Templates.Make("UI/NewLevel", Landmarks.HudArea?.Transform)?.GetBelow<TextLabel>(true) is { } text) text.Text = string.Create(CultureInfo.InvariantCulture, $"Level {level}");
    }
}
