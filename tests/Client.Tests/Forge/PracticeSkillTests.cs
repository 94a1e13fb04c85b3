using Everglow.Audio;
using Everglow.Core;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Figures;
using Everglow.Forge;
using Everglow.Items;
using Everglow.Skills;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Forge;

/// <summary>The skills of the practice world in the forge.</summary>
public sealed class PracticeSkillTests : IDisposable
{
    readonly GameRun run = new();

    public void Dispose() => run.Dispose();

    [Fact]
    public void All_skills_open_whole_and_are_written_back_as_they_were()
    {
        AskForSkills();
        var graph = new SceneObject("Graph").Add<NodeGraph>();
        Assert.NotEmpty(CharacterClass.AllSkills!);
        Assert.All(CharacterClass.AllSkills!.Values, skill =>
        {
            graph.LoadData(skill.Data, skill.ForgeData);
            var (data, layout) = graph.Export();
            Assert.True(JToken.DeepEquals(skill.Data, data), Both(skill, skill.Data, data));
            Assert.True(JToken.DeepEquals(skill.ForgeData![0], layout[0]), Both(skill, skill.ForgeData[0], layout[0]));
            Assert.Empty(graph.GetDisconnectedNodes());
            Assert.DoesNotContain(SkillHints.Analyze(graph, skill.ID), static hint => hint.Rule == "V1");
        });

        static string Both(Skill skill, JToken? before, JToken after) =>
            $"{skill.Name}\n{before?.ToString(Formatting.None)}\n{after.ToString(Formatting.None)}";
    }

    void AskForSkills()
    {
        run.Enter("StaffMira");
        run.Do(static () => Tellum.Instance!.sendRequest(new RequestSkillForgeInit()));
        run.Until(static () => CharacterClass.AllSkills != null, "the skills");
    }

    [Theory]
    [InlineData("Hearthguard", 1041, "Bread"), InlineData("Lampwright", 1042, "Moth")]
    [InlineData("Farlight", 1043, "Wisp"), InlineData("Warmhand", 1044, "Tea")]
    public void All_that_the_forge_offers_for_a_class_is_seen_and_heard_with_it(string job, int outfit, string own)
    {
        AskForSkills();
        var player = Entity.mainPlayer!;
        if (outfit != 1041) run.Do(() => Tellum.Instance!.sendRequest(new RequestEquipItem(outfit)));
        run.Until(() => player.isClassBundleReady && ParticlesManager.Instance!.GetParticle(own, player) != null, "the class's effects");
        run.Until(static () => ParticlesManager.Instance!.GetParticle("Flames") != null, "the effects that all share");
        var warnings = new List<string>();
        void Hear(LogLine line) { if (line.Level >= LogLevel.Warning) warnings.Add(line.Text); }
        Log.Written.Add(Hear);
        try
        {
            string[] effects = [.. CharacterClass.ClassNodes![job]!["Effects"]!.Select(static name => $"{name}")];
            Assert.Empty(new[] { own, "Flames", "Gather" }.Except(effects));
            Assert.DoesNotContain(effects, name => name is "Bread" or "Moth" or "Wisp" or "Tea" && name != own);
            foreach (string effect in effects) Assert.True(IsSeen(effect), $"{effect} of {job}");

            string[] poses = Offered("poses");
            Assert.DoesNotContain(poses.Union(Offered("shots")), pose => !player.animation!.hasAnimation(pose));
            // "SFX_Miss_A/B/C" stands for three.
            Assert.DoesNotContain(Offered("sounds"), static sounds => sounds.Split('/')
                .Any(end => !AudioManager.HasEngineSound(end.Length > 1 ? end : sounds[..(sounds.IndexOf('/') - 1)] + end)));
        }
        finally { Log.Written.Remove(Hear); }
        Assert.Empty(warnings);

        static string[] Offered(string guide) => $"{CharacterClass.SkillGuides![guide]!["Body"]}".Split(", ");

        bool IsSeen(string effect)
        {
            run.Do(() => new ResponseAttack
            {
                Caster = player.TargetString, Slot = -1, StatusCode = NodeStatusCode.Branch,
                Nodes = [new JObject { ["Name"] = "Particle", ["Particle"] = effect, ["Targets"] = new JArray(player.TargetString),
                    ["X"] = 0, ["Y"] = 0 }],
            }.Execute());
            var made = CombatPlayer.ProjectileContainer!.Children.LastOrDefault(it => it.Object.Name == $"{effect}(Clone)")?.Object;
            var parts = new List<Renderer>();
            made?.GetAllBelow(parts);
            bool isSeen = false;
            for (int frames = 0; !isSeen && frames < 50 && made.IsAlive(); frames++)
            {
                run.Frames(1);
                isSeen = parts.Exists(static part =>
                    part is ParticleSystem { Count: > 0, Sprite: not null } or SpriteRenderer { Sprite: not null });
            }
            made.OrNull()?.Destroy();
            return isSeen;
        }
    }
}
