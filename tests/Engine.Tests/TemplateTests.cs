using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;

namespace Everglow.Engine.Tests;

public sealed class TemplateTests : IDisposable
{
    readonly Host host = new(HostOptions.Headless);
    readonly string folder = Directory.CreateTempSubdirectory("everglow").FullName;

    static readonly List<string> Said = [];

    public enum Mood { Calm, Wild }
    [Flags] public enum Ways { Left = 1, Right = 2 }

    public sealed class Window
    {
        public int Start;
        public int End = 24;
    }

    public interface IThing;

    sealed class Furniture : Component, IThing
    {
        public string Label = "";
        public int Count { get; set; } = 7;
        public float? Weight;
        public Vector2 Seat;
        public Color Tone;
        public Curve? Bend;
        public Mood Mood;
        public Ways Ways;
        public List<int> Numbers = [];
        public string[] Words { get; set; } = [];
        public List<Window> Windows = [];
        public Window? One;
        public SceneObject? Neighbour;
        public Furniture? Other;
        public IThing? Any;
        public Template? Spare;
        [FormerName("Oldest")] public int Age;
        public Signal Clicked { get; } = new();
        public Signal<int> Moved { get; } = new();

        protected internal override void OnFieldsRead() => Said.Add($"{Object.Name} read");
        protected override void OnCreated() => Said.Add($"{Object.Name} created");
        [Bindable] public void Squeak() => Said.Add($"{Object.Name} squeaks");
        [Bindable] public void Take(int number) => Said.Add($"{Object.Name} takes {number}");
        [Bindable] public void Both(string text, Mood mood) => Said.Add($"{Object.Name} {text} {mood}");
        public void Secret() { }
    }

    public TemplateTests()
    {
        Said.Clear();
        Library.Mount(folder);
    }

    public void Dispose()
    {
        Library.Unmount(folder);
        Directory.Delete(folder, true);
    }

    void Write(string path, string text)
    {
        string full = Path.Combine(folder, path);
        Directory.CreateDirectory(Path.GetDirectoryName(full)!);
        File.WriteAllText(full, text);
        Library.Refresh();
    }

    static string Take()
    {
        string all = string.Join(", ", Said);
        Said.Clear();
        return all;
    }

    [Fact]
    public void Every_kind_of_value_reaches_its_field()
    {
        Write("House/Chair.xml", """
            <Object name="Chair" tag="seat" layer="UI" at="1 2 3" turn="30" scale="2">
              <Furniture id="me" Label="oak" Count="3" Weight="1.5" Seat="4 5" Tone="#ff000080" Bend="0,0 1,2" Mood="Wild" Ways="Left|Right"
                         Numbers="1;2;3" Words="a; b" Neighbour="#leg" Other="#root" Any="#leg" Spare="House/Chair" Oldest="9">
                <Windows><Window Start="6" End="20"/><Window/></Windows>
                <One Start="1"/>
              </Furniture>
              <Object name="Leg" id="leg" active="false"><Furniture Other="#me"/></Object>
            </Object>
            """);
        var chair = Library.Load<Template>("house/CHAIR")!.Instantiate();
        var it = chair.Get<Furniture>()!;
        Assert.Equal("Chair(Clone) read, Leg read, Chair(Clone) created", Take());
        Assert.Equal(("seat", 5, new Vector3(1, 2, 3), 30f, new Vector3(2, 2, 1)), (chair.Tag, chair.Layer, chair.Transform.Position, chair.Transform.Angles.Z, chair.Transform.Scale));
        Assert.Equal(("oak", 3, 1.5f, new Vector2(4, 5), "#FF000080", 1f), (it.Label, it.Count, it.Weight, it.Seat, it.Tone.ToString(), it.Bend!.At(0.5f)));
        Assert.Equal((Mood.Wild, Ways.Left | Ways.Right, "1 2 3", "a b", 9), (it.Mood, it.Ways, string.Join(" ", it.Numbers), string.Join(" ", it.Words), it.Age));
        Assert.Equal((2, 6, 24, 1), (it.Windows.Count, it.Windows[0].Start, it.Windows[1].End, it.One!.Start));
        var leg = chair.Find("Leg")!;
        Assert.Equal((leg, it, leg.Get<Furniture>(), it), (it.Neighbour, it.Other, it.Any, leg.Get<Furniture>()!.Other));
        Assert.Equal("Chair", it.Spare!.Name);

        // A second copy shares nothing that can change.
        var second = Library.Load<Template>("House/Chair")!.Instantiate().Get<Furniture>()!;
        Assert.NotSame(it.Numbers, second.Numbers);
        Assert.NotSame(it.Windows[0], second.Windows[0]);
        Assert.Same(second, second.Other);
    }

    [Fact]
    public void A_used_template_can_be_changed_inside_and_reached_into()
    {
        Write("Kit/Button.xml", """
            <Object size="100 40"><Furniture Label="plain" Count="1"><On event="Clicked" call="Furniture.Squeak"/></Furniture>
              <Object name="Text" id="caption"><Furniture Label="text"/></Object>
            </Object>
            """);
        Write("Kit/Big.xml", """<Use template="Kit/Button" size="200 80"><Furniture Label="big"/></Use>""");
        Write("Page.xml", """
            <Object anchor="fill">
              <Use template="Kit/Big" name="Yes" id="yes" anchor="top-left" at="8 -8">
                <Furniture Count="2"><On event="Clicked" to="#root" call="Furniture.Both" arg="asks;Wild"/></Furniture>
                <Change id="caption" active="false"><Furniture Label="Yes!"/></Change>
                <Object name="Extra"/>
              </Use>
              <Use template="Kit/Button"/>
              <Furniture Other="#yes/caption"/>
            </Object>
            """);
        var page = Library.Load<Template>("Page")!.Instantiate();
        var yes = page.Find("Yes")!;
        var rect = (UiRect)yes.Transform;
        Assert.Equal(("big", 2), (yes.Get<Furniture>()!.Label, yes.Get<Furniture>()!.Count));
        Assert.Equal((new Vector2(200, 80), new Vector2(8, -8), new Vector2(0, 1), new Vector2(0, 1)), (rect.SizeDelta, rect.Place, rect.Pivot, rect.AnchorMin));
        Assert.Equal(("Yes!", false), (yes.Find("Text")!.Get<Furniture>()!.Label, yes.Find("Text")!.IsActive));
        Assert.Same(yes.Find("Text")!.Get<Furniture>(), page.Get<Furniture>()!.Other);
        Assert.NotNull(yes.Find("Extra"));
        Assert.Equal(("text", true, "plain"), (page.Find("Button/Text")!.Get<Furniture>()!.Label, page.Find("Button/Text")!.IsActive, page.Find("Button")!.Get<Furniture>()!.Label));
        Take();
        yes.Get<Furniture>()!.Clicked.Raise();
        Assert.Equal("Yes squeaks, Page(Clone) asks Wild", Take());
    }

    [Fact]
    public void Stored_listeners_take_an_argument_or_the_value_and_survive_clear_and_clone()
    {
        Write("It.xml", """
            <Object name="It"><Furniture>
              <On event="Moved" call="Furniture.Take"/><On event="Moved" call="Furniture.Take" arg="5"/><On event="Moved" call="Furniture.Squeak" on="false"/>
            </Furniture></Object>
            """);
        var it = Library.Load<Template>("It")!.Instantiate().Get<Furniture>()!;
        it.Count = 12;
        it.Other = it;
        it.Object.Name = "first";
        var copy = it.Object.Clone().Get<Furniture>()!;
        Take();
        copy.Moved.Clear();
        copy.Moved.Raise(3);
        Assert.Equal("first(Clone) takes 3, first(Clone) takes 5", Take());
        copy.Moved.Stored[2].IsOn = true;
        it.Moved.Raise(1);
        Assert.Equal("first takes 1, first takes 5", Take());
        Assert.Equal((12, copy), (copy.Count, copy.Other));
    }

    [Theory]
    [InlineData("<Object><Furnitur/></Object>", "Bad.xml(1): there is no component 'Furnitur'. Did you mean 'Furniture'?")]
    [InlineData("<Object>\n<Furniture Labl='x'/></Object>", "Bad.xml(2): Furniture has no field 'Labl'. Did you mean 'Label'?")]
    [InlineData("<Object><Furniture Count='x'/></Object>", "Bad.xml(1): 'x' is not a whole number that fits")]
    [InlineData("<Object><Furniture Mood='Wlid'/></Object>", "Bad.xml(1): Mood has no 'Wlid'. Did you mean 'Wild'?")]
    [InlineData("<Object><Furniture Other='#nobody'/></Object>", "Bad.xml(1): there is nothing with the id 'nobody'.")]
    [InlineData("<Object><Furniture Other='#a'/><Object id='a'/></Object>", "Bad.xml(1): '#a' has no Furniture")]
    [InlineData("<Object id='a'><Object id='a'/></Object>", "Bad.xml(1): the id 'a' is used twice")]
    [InlineData("<Object><Use template='Nothing'/></Object>", "Bad.xml(1): there is no Template 'Nothing'.")]
    [InlineData("<Object><Use template='Bad'/></Object>", "Bad.xml(1): 'Bad' uses itself in a circle")]
    [InlineData("<Object><Furniture><On event='Clickd' call='Furniture.Squeak'/></Furniture></Object>", "Bad.xml(1): Furniture has no event 'Clickd'. Did you mean 'Clicked'?")]
    [InlineData("<Object><Furniture><On event='Clicked' call='Furniture.Secret'/></Furniture></Object>", "Bad.xml(1): Furniture has no bindable method 'Secret'.")]
    [InlineData("<Object><Furniture Spare='Nowhere'/></Object>", "Bad.xml(1): there is no Template 'Nowhere'.")]
    [InlineData("<Object anchor='middle'/>", "Bad.xml(1): there is no anchor 'middle'.")]
    [InlineData("<Object><Furniture></Object>", "Bad.xml(1): The 'Furniture' start tag on line 1 position 10 does not match the end tag of 'Object'. Line 1, position 22.")]
    public void The_content_check_names_file_line_and_fault(string text, string wanted)
    {
        Write("Bad.xml", text);
        Assert.Contains(wanted, ContentCheck.Run(folder));
    }

    [Fact]
    public void A_window_drawn_once_started_stays_hidden_for_its_first_frame()
    {
        Write("Shy.xml", """<Object drawn="started"><Furniture/><Object name="Inner"/></Object>""");
        var shy = Library.Load<Template>("Shy")!.Instantiate();
        Assert.False(shy.Find("Inner")!.IsDrawn);
        host.RunFrame(0.02f);
        Assert.True(shy.Find("Inner")!.IsDrawn);
    }
}
