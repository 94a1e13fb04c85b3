using Everglow.Core;
using Everglow.Engine.Scene;
using Everglow.Forge;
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
        run.Enter("StaffMira");
        run.Do(static () => Tellum.Instance!.sendRequest(new RequestSkillForgeInit()));
        run.Until(static () => CharacterClass.AllSkills != null, "the skills");
        var graph = new SceneObject("Graph").Add<NodeGraph>();
        Assert.NotEmpty(CharacterClass.AllSkills!);
        Assert.All(CharacterClass.AllSkills!.Values, skill =>
        {
            graph.LoadData(skill.Data, skill.ForgeData);
            var (data, layout) = graph.Export();
            Assert.True(JToken.DeepEquals(skill.Data, data), Both(skill, skill.Data, data));
            Assert.True(JToken.DeepEquals(skill.ForgeData![0], layout[0]), Both(skill, skill.ForgeData[0], layout[0]));
            Assert.Empty(graph.GetDisconnectedNodes());
        });

        static string Both(Skill skill, JToken? before, JToken after) =>
            $"{skill.Name}\n{before?.ToString(Formatting.None)}\n{after.ToString(Formatting.None)}";
    }
}
