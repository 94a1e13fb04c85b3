/*
 * Checks that effects named in server messages are found, shown and removed at the right time.
 * Particle writes the node, Arena.Attack delivers it, and IsShown looks for the clone in the
 * shared projectile container; auras are looked for in the figure itself instead. The constructor
 * waits for the shared effects to load, because a node that names one too early would have nothing
 * to show.
 */
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Settings;
using Everglow.World;

namespace Everglow.Client.Tests.Fight;

/// <summary>Where the effects of fights come from, and when they end.</summary>
public sealed class EffectTests : IDisposable
{
    readonly Arena arena = new();

    public EffectTests() => arena.Run.Until(static () => Find("Spark") != null, "the effects that all share");

    public void Dispose() => arena.Dispose();

    static Player Player => Arena.Player;
    static object? Find(string name) => ParticlesManager.Instance!.GetParticle(name);
    /// <summary>
    /// Searched anew at each use and only among idle players, so a test must keep the result in a
    /// variable before it changes anything about him.
    /// </summary>
    static Player Friend =>
        Entity.AllPlayers().First(static it => it.inSameFrame() && !it.isMainPlayer && it.animation?.Playing == "Idle");

    /// <summary>An effect that does not hang on a figure.</summary>
    static bool IsShown(string effect) => CombatPlayer.ProjectileContainer!.Children.Any(it => it.Object.Name == effect + "(Clone)");

    /// <summary>
    /// The extra text goes in just before the closing brace, so it has to begin with a comma.
    /// </summary>
    static string Particle(string effect, Entity on, string more = "") =>
        $"[{{'Name':'Particle','Particle':'{effect}','Targets':['{on.TargetString}'],'X':0,'Y':1{more}}}]";

    [Theory, InlineData("SproutBone"), InlineData("Emberlet")]
    public void A_monster_has_effects_in_its_figure_and_beside_it_in_its_archive(string effect)
    {
        arena.Attack(Particle(effect, arena.Foe), -1, NodeStatusCode.Branch, arena.Foe.TargetString);
        Assert.True(IsShown(effect));
    }

    [Fact]
    public void Shared_effects_are_found_in_any_spelling_and_after_the_cache_was_emptied()
    {
        arena.Run.Do(static () => ClearCache.Clear());
        // A space inside the name makes no difference, and emptying the cache must not lose the
        // effect.
        Assert.Equal((true, true), (Find("Con tact") != null, Find("Contact") != null));
        Assert.NotNull(ParticlesManager.Instance!.GetParticle("SproutBone", arena.Foe));
    }

    [Theory, InlineData(true), InlineData(false)]
    public void The_effect_of_an_aura_that_ends_unseen_is_gone_when_its_figure_returns(bool isMonster)
    {
        Entity who = isMonster ? arena.Foe : Friend;
        bool IsGlowing() => who.eGO!.FindDeep("Glow_Appear(Clone)") != null;
        arena.Attack($"[{{'Name':'AuraVFX','AuraName':'Veil','VFX':'Glow','Targets':['{who.TargetString}']}},"
            + $"{{'Name':'Aura','AuraName':'Veil','Hide':true,'Targets':['{who.TargetString}']}}]");
        arena.Run.Until(IsGlowing, "the effect");
        // The figure is switched off before the aura is removed, so the effect has to end while
        // nothing of it is active; the two frames after its return would show a leftover.
        arena.Run.Do(() => who.eGO!.IsActive = false);
        arena.Run.Do(() => new ResponseAuraChange { auraCmd = auraAction.Remove, nam = "Veil", Target = who.TargetString }.Execute());
        arena.Run.Do(() => who.eGO!.IsActive = true);
        arena.Run.Frames(2);
        Assert.False(IsGlowing());
    }

    [Fact]
    public void An_effect_of_somebody_who_stands_idle_leaves_with_him()
    {
        var friend = Friend;
        // The friend already plays Idle, and time 0 of that pose has passed, so the effect shows
        // at once.
        arena.Attack(Particle("Spark", friend, ",'Animation':'Idle','Time':0"), -1, NodeStatusCode.Branch, friend.TargetString);
        Assert.True(IsShown("Spark"));
        arena.Run.Do(() => new ResponseAreaRemove { uid = friend.ID }.Execute());
        arena.Run.Frames(2);
        Assert.False(IsShown("Spark"));
    }

    [Fact]
    public void Archers_show_the_effects_of_the_fighting_stance_too()
    {
        arena.Run.Do(static () => Player.EquipItem(new EquipItem
        {
            ItemType = iType.Bow, EquipSpot = EquipSpots.Weapon, PrefabName = "bow", Bundle = new("items/weapons.ostrel3d") { VersionContent = 1 },
        }));
        // The bow decides which pose the fighting stance uses, so the effect is sent only once it
        // is in hand.
        arena.Run.Until(static () => !Player.IsDressing, "the bow");
        // The node names 2H_Fight, but a player with a bow plays Aim in combat; the effect has to
        // appear with that pose as well.
        arena.Attack(Particle("Spark", Player, ",'Animation':'2H_Fight','Time':0"));
        // Waits for the pose itself, since the animation may follow the change of state only some
        // frames later.
        void Take(Entity.State state, string pose)
        {
            arena.Run.Do(() => Player.currentState = state);
            arena.Run.Until(() => Player.animation!.Playing == pose, pose);
        }
        Take(Entity.State.Combat, "Aim");
        Assert.True(IsShown("Spark"));
        Take(Entity.State.Alive, "Idle");
        Assert.False(IsShown("Spark"));
    }
}
