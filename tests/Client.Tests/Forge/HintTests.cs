/*
 * Checks which hints SkillHints.Analyze gives for small graphs that are written as chains and
 * built by the base class. Most cases compare the rule names or the texts of the hints, joined in
 * the order in which they are returned. The other tests cover the key of a hint, its dismissal for
 * one skill, graphs with a ring, and effects that a character class lacks. The last of these fills
 * the static CharacterClass.ClassNodes and clears it afterwards.
 */
using Everglow.Core;
using Everglow.Forge;
using Everglow.Skills;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Forge;

/// <summary>What the forge says about steps that may not work.</summary>
public sealed class HintTests : GraphTestBase
{
    /// <summary>
    /// Many rows come with a near twin that differs in one thing and gives no hint. Damage after
    /// the animation gives D2, for example, and Damage before it gives nothing.
    /// </summary>
    [Theory]
    [InlineData("Index:Value=2", "C1")]
    [InlineData("Index:Value=1", "")]
    [InlineData("Index:Value=1 SetSkillIndex:Index=2", "")]
    [InlineData("Index Charges Cooldown", "C2")]
    [InlineData("Index Damage:Target=Hostile PlayerAnimation:Animation=Cut", "T1")]
    [InlineData("Index Range Damage:Target=Hostile PlayerAnimation:Animation=Cut", "")]
    [InlineData("Index Range:Mode=Add", "T2")]
    [InlineData("Index Conditional:Target=Hostile Range", "I1")]
    [InlineData("Index Conditional:Target=Self Range", "")]
    [InlineData("Index Damage:Target=Self Damage:Target=Self", "P1")]
    [InlineData("Index Damage:Target=Self,Immediate=true", "")]
    [InlineData("Index PlayerAnimation:Animation=Cut Damage:Target=Self", "D2")]
    [InlineData("Index Damage:Target=Self PlayerAnimation:Animation=Cut", "")]
    [InlineData("Index SoundFX:Animation=Jump PlayerAnimation:Animation=Cut", "K1")]
    [InlineData("Index PlayerAnimation:Animation=Cut SoundFX:Animation=Cut", "K2b")]
    [InlineData("Index Restrict:ReleaseMode=Manual", "R1")]
    [InlineData("Index Restrict", "R2")]
    [InlineData("Index Restrict:Time=0.5", "")]
    public void Each_fault_has_its_hint(string chain, string rules)
    {
        Chain(chain);
        // Joining all rules makes a superfluous hint fail the test just as a missing one does.
        Assert.Equal(rules, string.Join(" ", SkillHints.Analyze(graph).Select(static hint => hint.Rule)));
    }

    [Fact]
    public void Damage_beside_an_animation_in_another_branch_lands_on_no_hit()
    {
        var chain = Chain("Index Conditional:Target=Hostile PlayerAnimation:Animation=Cut");
        var damage = Make("Damage");
        // Chain has put the animation behind "True", so the damage behind "False" never shares a
        // run with it.
        Link(chain[1], damage, "False");
        var hint = Assert.Single(SkillHints.Analyze(graph));
        // The key spells the way from the header through the plugs to the node, here over the
        // "False" side of the conditional.
        Assert.Equal(("D1", damage.ID, "Index:1#0/@output0:Conditional/False0:Damage"), (hint.Rule, hint.NodeId, hint.Key));
    }

    [Fact]
    public void A_dismissed_hint_stays_away_from_its_skill_only()
    {
        Chain("Index Restrict");
        var hint = SkillHints.Analyze(graph)[0];
        Assert.False(SkillHints.IsDismissed(12, hint));
        SkillHints.Dismiss(12, hint);
        Assert.True(SkillHints.IsDismissed(12, hint) && !SkillHints.IsDismissed(13, hint));
        // A dismissal is stored under skill, key and rule. The entry is emptied so that it does
        // not outlive the test.
        ServerStore.SetText($"sf.hint.12.{hint.Key}.R2", "");
    }

    [Fact]
    public void A_ring_and_three_hundred_nodes_are_no_trouble()
    {
        var chain = Chain("Index " + string.Join(" ", Enumerable.Repeat("Damage", 300)));
        // The last node leads back to the first Damage, as chain[0] is the header. The walk has to
        // end in spite of the ring, and the long row of equal nodes gives one hint in all.
        Link(chain[^1], chain[1]);
        Assert.Equal("P1", Assert.Single(SkillHints.Analyze(graph)).Rule);
    }

    /// <summary>
    /// Skill 8 belongs to both Cook and Nurse, so the one that lacks the effect is named. Guest has
    /// no list of effects and gets no hint. Case does not matter, and an aura finds "Warm" through
    /// "Warm_Appear", while a particle does not.
    /// </summary>
    [Theory]
    [InlineData("Particle:Particle=Bread", 7, "")]
    [InlineData("Particle:Particle=flames", 7, "")]
    [InlineData("Particle:Particle=Tea", 7, "Cook has no effect \"Tea\".")]
    [InlineData("Particle:Particle=Bread", 8, "Nurse has no effect \"Bread\".")]
    [InlineData("Particle:Particle=Bread", 9, "")]
    [InlineData("AuraVFX:VFX=Warm", 7, "")]
    [InlineData("AuraVFX:VFX=Bread", 7, "Cook has no effect \"Bread\" for auras.")]
    [InlineData("Particle:Particle=Warm", 7, "Cook has no effect \"Warm\".")]
    public void An_effect_that_a_class_of_the_skill_lacks_is_pointed_out(string node, int skill, string why)
    {
        CharacterClass.ClassNodes = JObject.Parse("""
            {Cook: {Skills: {'0': 7, '1': 8}, Effects: ['Flames', 'Bread', 'Warm_Appear']},
             Nurse: {Skills: {'0': 8}, Effects: ['Flames', 'Tea']}, Guest: {Skills: {'0': 9}}}
            """);
        Chain($"Index {node}");
        Assert.Equal(why, string.Join(" ", SkillHints.Analyze(graph, skill).Select(static hint => hint.Why)));
        CharacterClass.ClassNodes = null;
    }
}
