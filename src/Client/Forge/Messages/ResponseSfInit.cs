/*
 * Replaces the forge's palettes, classes, guides and skills with those in the answer, then tells
 * that the nodes are loaded.
 */
using Everglow.Skills;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

public sealed class ResponseSfInit : ForgeAnswer
{
    public JObject? headers;
    public JObject? nodes;
    public JObject? helpers;
    public JObject? conditionals;
    public JObject? activators;
    public JObject? classes;
    public JObject? skills;
    public JObject? guides;

    public ResponseSfInit() => Cmd = "sfInit";

    public override void Execute()
    {
        CharacterClass.SkillNodes = new()
        {
            ["headers"] = headers,
            ["nodes"] = nodes,
            ["helpers"] = helpers,
            ["conditionals"] = conditionals,
            ["activators"] = activators,
        };
        (CharacterClass.ClassNodes, CharacterClass.SkillGuides) = (classes, guides);
        // Starts from nothing, so that skills which are not in this answer are gone.
        CharacterClass.AllSkills = [];
        foreach (var (id, skill) in skills ?? [])
        {
            // Caught for each skill by itself: a bad id or bad data costs that one skill, not the
            // whole load.
            try { CharacterClass.Put(int.Parse(id), (JObject?)skill); }
            catch (Exception error) { Log.Error($"the skill '{id}' cannot be read and is left out: {error.Message}"); }
        }
        // Comes last, so that listeners find the skills in place too.
        CharacterClass.RaiseNodesLoaded();
    }
}
