/*
 * Sets up a node graph for tests, either alone on a scene object or inside the full view with
 * canvas and input. The constructor first puts its own palettes into the static
 * CharacterClass.SkillNodes and then makes the graph, because the node kinds that tests ask for
 * are looked up by name. Make, Link and Chain build graphs from short texts and assert on the way,
 * so a test whose setup fails stops there. With the graph shown, time passes when Frame is called,
 * so input has to be followed by frames before its effect can be checked.
 */
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Forge;
using Everglow.Input;
using Everglow.Skills;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Forge;

/// <summary>A graph without a window, and palettes with every kind of row.</summary>
public abstract class GraphTestBase
{
    // ComponentType: 0 button, 1 field, 3 helper, 4 condition, 5 trigger, 6 branch, 7 about the node, 8 list, 9 pool.
    // ReturnType: 0 text, 1 number, 2 whole number, 3 yes or no.
    const string Palettes = """
        {
            headers: { Index: [{ComponentType: 7}, {Name: 'Value', ComponentType: 1, ReturnType: 2}, {Name: 'If', ComponentType: 4}] },
            nodes: {
                Damage: [
                    {ComponentType: 7, Pieces: {Race: 'More for some'}},
                    {Name: 'Target', ComponentType: 8, Options: ['Self', 'Hostile'], AllowNulls: true},
                    {Name: 'Percent', ComponentType: 1, ReturnType: 1}, {Name: 'Slot', ComponentType: 1, ReturnType: 2, AllowNulls: true},
                    {Name: 'Immediate', ComponentType: 0, ReturnType: 3},
                    {Name: 'Delay', ComponentType: 1, ReturnType: 1, ShowIf: 'Immediate', AllowNulls: true},
                    {Name: 'Amount', ComponentType: 3, Accepts: ['@helper']}, {Name: 'Only', ComponentType: 4, Accepts: ['@conditional']},
                    {Name: 'OnHit', ComponentType: 5, Accepts: ['@activator']},
                    {Name: 'Races', ComponentType: 1, IsList: true, AllowNulls: true, Piece: 'Race'}
                ],
                Conditional: [
                    {ComponentType: 7}, {Name: 'Target', ComponentType: 0, ReturnType: 0, Options: ['Self', 'Hostile'], AllowNulls: true},
                    {Name: 'True', ComponentType: 6}, {Name: 'False', ComponentType: 6}
                ],
                Everyone: [{ComponentType: 7}, {Name: 'Each', ComponentType: 9}],
                PlayerAnimation: [{ComponentType: 7}, {Name: 'Animation', ComponentType: 1}],
                Particle: [{ComponentType: 7}, {Name: 'Particle', ComponentType: 1}],
                AuraVFX: [{ComponentType: 7}, {Name: 'VFX', ComponentType: 1}],
                SoundFX: [{ComponentType: 7}, {Name: 'Animation', ComponentType: 1, AllowNulls: true}],
                Restrict: [
                    {ComponentType: 7}, {Name: 'ReleaseMode', ComponentType: 1, AllowNulls: true},
                    {Name: 'Time', ComponentType: 1, ReturnType: 1, AllowNulls: true}
                ],
                SetSkillIndex: [{ComponentType: 7}, {Name: 'Index', ComponentType: 1, ReturnType: 2}],
                Range: [{ComponentType: 7}, {Name: 'Mode', ComponentType: 1, AllowNulls: true}],
                Charges: [], Cooldown: []
            },
            helpers: { RollRange: [{ComponentType: 7}, {Name: 'Most', ComponentType: 1, ReturnType: 1}], Level: [{ComponentType: 7}] },
            conditionals: { HasAura: [{ComponentType: 7}, {Name: 'Aura', ComponentType: 1}] },
            activators: { AuraEnds: [{ComponentType: 7}] }
        }
        """;

    /// <summary>
    /// Field initialisers run before the constructor body, so the host is there before the first
    /// scene object is made.
    /// </summary>
    readonly Host host = new(HostOptions.Headless);
    protected readonly NodeGraph graph;

    /// <param name="isShown">Whether the graph is on the screen, with everything that staff have there.</param>
    protected GraphTestBase(bool isShown = false)
    {
        // Static state: it replaces whatever palettes were set before, and has to be in place
        // before Make looks for a kind.
        CharacterClass.SkillNodes = JObject.Parse(Palettes).Properties()
            .ToDictionary(static it => it.Name, static it => (JObject?)it.Value);
        // Both ways end in Clear, so a test starts from an empty graph even if the template brings
        // nodes along.
        graph = isShown ? Show() : new SceneObject("Graph").Add<NodeGraph>();
        graph.Clear();
    }

    /// <summary>
    /// The game's files are mounted before the template is loaded from them, and the page exists
    /// before the view is placed below it. NodeGraph has to sit on the root object of the template.
    /// </summary>
    static NodeGraph Show()
    {
        Library.MountGame();
        new SceneObject("Input").Add<GameInput>();
        var page = new SceneObject("Page").Add<Canvas>();
        page.Mode = CanvasMode.Overlay;
        return Library.Load<Template>("UI/Forge/GraphView")!.Instantiate(page.Transform).Get<NodeGraph>()!;
    }

    /// <summary>
    /// A frame lasts 0.02 seconds, so 50 of them make one second for anything that waits.
    /// </summary>
    protected void Frame() => host.RunFrame(0.02f);

    /// <summary>
    /// Headers come first, so "Index" gives a header. Other names go through ResolvePalette, which
    /// also finds helpers such as "Level" although it is asked for a node.
    /// </summary>
    protected Node Make(string name, float x = 0, float y = 0) =>
        graph.Create(NodeKind.Find(NodeType.Header, name) ?? NodeKind.ResolvePalette(NodeType.Node, name)!, new(x, y));

    /// <summary>
    /// The cast throws for a field that is a plug, such as "Amount" of Damage.
    /// </summary>
    protected static ValueComponent Value(Node node, string field) => (ValueComponent)node.GetField(field)!;

    /// <summary>Links two nodes, from a plug of the first one or into one of the second.</summary>
    protected void Link(Node from, Node to, string? plug = null) => Assert.True(graph.Connect(
        plug == null ? to.Input : to.GetField(plug) as SocketInput ?? to.Input,
        plug == null ? from.Output : from.GetField(plug) as SocketOutput ?? from.Output));

    /// <summary>Adds nodes in a row. Fields follow the name: "Index:Value=2 Damage:Target=Hostile,Percent=3".</summary>
    protected Node[] Chain(string chain)
    {
        var made = new List<Node>();
        foreach (string part in chain.Split(' '))
        {
            // "Damage:Target=Hostile,Percent=3" becomes Damage, Target=Hostile and Percent=3. A
            // value therefore cannot contain a space, colon, comma or equals sign.
            string[] words = part.Split(':', ',');
            var node = Make(words[0], made.Count * 400);
            foreach (string field in words.Skip(1)) Assert.True(Value(node, field.Split('=')[0]).SetValue(field.Split('=')[1]), field);
            // A conditional is left through its "True" plug, other nodes through their plain
            // output. A test that needs the "False" side links it by hand.
            if (made.Count > 0) Link(made[^1], node, made[^1].Kind.isSpecialConditional ? "True" : null);
            made.Add(node);
        }
        return [.. made];
    }
}
