using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Figures;
using Everglow.Ui;

namespace Everglow.Hud;

/// <summary>Effects for big events: respawning, and a new level.</summary>
public sealed class Moments : Component
{
    const float LongestWay = 2;

    Player? player;
    bool hasFallen;

    protected override void OnEnabled()
    {
        Hear(Entity.DeathStarted, it => hasFallen |= it.isMainPlayer);
        Hear(Player.LevelGained, ShowLevel);
        Hear(Entity.Revived, it =>
        {
            if (it is Player { isMainPlayer: false } other) Run(RiseOfOther(other));
        });
    }

    protected override void OnUpdate()
    {
        if (Entity.mainPlayer == player || Entity.mainPlayer is not { } own) return;
        (player, hasFallen) = (own, false);
        Hear(own.OnStateChanged, GetUp);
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
        if (hero is { currentState: Entity.State.Alive }) ShowRise(hero);
    }

    /// <summary>Another player may respawn in this cell after dying in another one, and then appears a moment later.</summary>
    IEnumerator<Wait> RiseOfOther(Player other)
    {
        float latest = Clock.Now + LongestWay;
        do yield return Wait.NextFrame;
        while (!IsHere(other) && Clock.Now < latest);
        if (IsHere(other) && other.currentState == Entity.State.Alive) ShowRise(other);
    }

    static bool IsHere(Player other) => other.inSameFrame() && other.animation.IsAlive() && !other.IsDressing;

    static void ShowRise(Player hero)
    {
        hero.animation.OrNull()?.PlayEmote("Wake");
        Combat.Instance?.CreateBoom(hero, "Rekindle", hero, true, "", true);
    }

    void ShowLevel(Player hero)
    {
        if (hero.isMainPlayer) Run(ShowLevelWhenSeen(hero));
        else Celebrate(hero);
    }

    /// <summary>A quest often brings the level, and its page and the talk lie over the world.</summary>
    static IEnumerator<Wait> ShowLevelWhenSeen(Player hero)
    {
        int level = hero.Level;
        while (GameHold.Has(Held.Hud)) yield return Wait.NextFrame;
        if (hero.Level == level) Celebrate(hero);          // after several levels at once, only the last
    }

    static void Celebrate(Player hero)
    {
        if (hero.inSameFrame()) Combat.Instance?.CreateBoom(hero, "NewLevel", hero, true, "", true);
        if (hero.isMainPlayer && Templates.Make("UI/NewLevel", Landmarks.HudArea?.Transform)?.GetBelow<TextLabel>(true) is { } text)
            text.Text = $"Level {hero.Level}";
    }
}
