using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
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
        public SceneObject? Shade;
    }

    public sealed class Palette
    {
        public List<Color> Colors = [];
        public Palette? Base;
    }

    public sealed class Style
    {
        public Color Wood = Color.Black;
        public float Step = 12.5f;
        public Vector2 Seat = new(3, 4);
        public Palette? Paint;
        public float Twice => 2 * Step;
    }

    [NeedsChild("Door/Handle")]
    sealed class Cupboard : Component
    {
        [Required] public string Owner = "";
    }

    /// <summary>Deactivates its child before any callback of the child runs.</summary>
    sealed class Lid : Component
    {
        protected override void OnCreated() => Transform.Children[0].Object.IsActive = false;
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
        public Palette? Paint;
        public SceneObject? Neighbour;
        public Furniture? Other;
        public IThing? Any;
        public Template? Spare;
        [FormerName("Oldest")] public int Age;
        [CodeOnly] public int Scratches = 5;
        public Signal Clicked { get; } = new();
        public Signal<int> Moved { get; } = new();

        protected internal override void OnFieldsRead() => Said.Add($"{Object.Name} read");
        protected override void OnCreated() => Said.Add($"{Object.Name} created");
        [Bindable] public void Squeak() => Said.Add($"{Object.Name} squeaks");
        [Bindable] public void Take(int number) => Said.Add($"{Object.Name} takes {number}");
        [Bindable] public void Both(string text, Mood mood) => Said.Add($"{Object.Name} {text} {mood}");
        public void Secret() { }
    }

    [ForArchives]
    sealed class Lamp : Component
    {
        public Template? Spare;
        public Furniture? Holder;
        public Signal Lit { get; } = new();

        [Bindable] public void Light() => Said.Add($"{Object.Name} shines");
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
        Assert.Equal(("seat", 5, new Vector3(1, 2, 3), 30f, new Vector3(2, 2, 1)),
            (chair.Tag, chair.Layer, chair.Transform.Position, chair.Transform.Angles.Z, chair.Transform.Scale));
        Assert.Equal(("oak", 3, 1.5f, new Vector2(4, 5), "#FF000080", 1f),
            (it.Label, it.Count, it.Weight, it.Seat, it.Tone.ToString(), it.Bend!.At(0.5f)));
        Assert.Equal((Mood.Wild, Ways.Left | Ways.Right, "1 2 3", "a b", 9),
            (it.Mood, it.Ways, string.Join(" ", it.Numbers), string.Join(" ", it.Words), it.Age));
        Assert.Equal((2, 6, 24, 1), (it.Windows.Count, it.Windows[0].Start, it.Windows[1].End, it.One!.Start));
        var leg = chair.Find("Leg")!;
        Assert.Equal((leg, it, leg.Get<Furniture>(), it), (it.Neighbour, it.Other, it.Any, leg.Get<Furniture>()!.Other));
        Assert.Equal("Chair", it.Spare!.Name);

        // A second copy shares nothing that can be modified.
        var second = Library.Load<Template>("House/Chair")!.Instantiate().Get<Furniture>()!;
        Assert.NotSame(it.Numbers, second.Numbers);
        Assert.NotSame(it.Windows[0], second.Windows[0]);
        Assert.Same(second, second.Other);
    }

    [Fact]
    public void Objects_of_a_used_template_can_be_changed_and_referred_to()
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
        Assert.Equal((new Vector2(200, 80), new Vector2(8, -8), new Vector2(0, 1), new Vector2(0, 1)),
            (rect.SizeDelta, rect.Place, rect.Pivot, rect.AnchorMin));
        Assert.Equal(("Yes!", false), (yes.Find("Text")!.Get<Furniture>()!.Label, yes.Find("Text")!.IsActive));
        Assert.Same(yes.Find("Text")!.Get<Furniture>(), page.Get<Furniture>()!.Other);
        Assert.NotNull(yes.Find("Extra"));
        Assert.Equal(("text", true, "plain"),
            (page.Find("Button/Text")!.Get<Furniture>()!.Label, page.Find("Button/Text")!.IsActive,
                page.Find("Button")!.Get<Furniture>()!.Label));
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
    [InlineData("<Object>\n<Furniture label='x'/></Object>", "Bad.xml(2): Furniture has no field 'label'. Did you mean 'Label'?")]
    [InlineData("<Object><Furniture Count='x'/></Object>", "Bad.xml(1): 'x' is not a whole number that fits")]
    [InlineData("<Object><Furniture Mood='Wlid'/></Object>", "Bad.xml(1): Mood has no 'Wlid'. Did you mean 'Wild'?")]
    [InlineData("<Object><Furniture Other='#nobody'/></Object>", "Bad.xml(1): there is nothing with the id 'nobody'.")]
    [InlineData("<Object><Furniture Other='#a'/><Object id='a'/></Object>", "Bad.xml(1): '#a' has no Furniture")]
    [InlineData("<Object id='a'><Object id='a'/></Object>", "Bad.xml(1): the id 'a' is used twice")]
    [InlineData("<Object><Use template='Nothing'/></Object>", "Bad.xml(1): there is no Template 'Nothing'.")]
    [InlineData("<Object><Use template='Bad'/></Object>", "Bad.xml(1): 'Bad' uses itself in a circle")]
    [InlineData("<Object><Furniture><On event='Clickd' call='Furniture.Squeak'/></Furniture></Object>",
        "Bad.xml(1): Furniture has no event 'Clickd'. Did you mean 'Clicked'?")]
    [InlineData("<Object><Furniture><On event='Clicked' call='Furniture.Secret'/></Furniture></Object>",
        "Bad.xml(1): Furniture has no bindable method 'Secret'.")]
    [InlineData("<Object><Furniture Spare='Nowhere'/></Object>", "Bad.xml(1): there is no Template 'Nowhere'.")]
    [InlineData("<Object anchor='middle'/>", "Bad.xml(1): there is no anchor 'middle'.")]
    [InlineData("<Object size='90 60' inset='3 0 3 0'/>",
        "Bad.xml(1): inset leaves nothing of it; it needs an anchor with two sides, such as 'fill'")]
    [InlineData("<Object><Furniture></Object>",
        "Bad.xml(1): The 'Furniture' start tag on line 1 position 10 does not match the end tag of 'Object'. Line 1, position 22.")]
    [InlineData("<Object><Furniture Weight='heavy'/></Object>", "Bad.xml(1): 'heavy' is not a number")]
    [InlineData("<Object><Furniture Seat='1'/></Object>", "Bad.xml(1): '1' is not 2 numbers")]
    [InlineData("<Object>\n<Furniture Weight='NaN'/></Object>", "Bad.xml(2): 'NaN' is not a number")]
    [InlineData("<Object at='0 -Infinity'/>", "Bad.xml(1): '-Infinity' is not a number")]
    [InlineData("<Object><Furniture Seat='1 1e39'/></Object>", "Bad.xml(1): '1e39' is not a number")]
    [InlineData("<Object><Furniture Tone='reddish'/></Object>", "Bad.xml(1): 'reddish' is not a colour")]
    [InlineData("<Object><Furniture Bend='0;1'/></Object>",
        "Bad.xml(1): '0;1' is not a curve: keys are 'time,value' or 'time,value,in,out'")]
    [InlineData("<Object><Furniture Scratches='1'/></Object>", "Bad.xml(1): Furniture has no field 'Scratches'.")]
    [InlineData("<Object><Furniture><Windows><Windw/></Windows></Furniture></Object>",
        "Bad.xml(1): there is no Window 'Windw'. Did you mean 'Window'?")]
    [InlineData("<Object colour='red'/>", "Bad.xml(1): Object has no 'colour'.")]
    [InlineData("<Object theme='Pine'/>", "Bad.xml(1): there is no theme 'Pine'")]
    [InlineData("<Object theme='Oak'>\n<Furniture Tone='{Wod}'/></Object>", "Bad.xml(2): Style has no value 'Wod'. Did you mean 'Wood'?")]
    [InlineData("<Object layer='Uj'/>", "Bad.xml(1): there is no layer 'Uj'. Did you mean 'UI'?")]
    [InlineData("<Object><Change id='x'/></Object>", "Bad.xml(1): Change stands inside a Use")]
    [InlineData("<Object><Use template='Kit'><Change id='labl'/></Use></Object>",
        "Bad.xml(1): there is no object with the id 'labl' to change. Did you mean 'label'?")]
    [InlineData("<Object>\n<Use template='Row' titel='Oak'/></Object>", "Bad.xml(2): Use has no 'titel'. Did you mean 'title'?")]
    [InlineData("<Object><Use template='Row' count='many'/></Object>", "Bad.xml(1): 'many' is not a whole number that fits")]
    [InlineData("<Object><Object><Parameter name='a' sets='active'/></Object></Object>",
        "Bad.xml(1): Parameter stands directly in the root of its template")]
    [InlineData("<Object><Parameter name='size' sets='active'/></Object>",
        "Bad.xml(1): a parameter cannot be called 'size', which says something else everywhere")]
    [InlineData("<Use template='Row'><Parameter name='title' sets='active'/></Use>", "Bad.xml(1): the parameter 'title' is declared twice")]
    [InlineData("<Use template='Row'><Parameter name='a' sets='active' of='#lable'/></Use>",
        "Bad.xml(1): there is no object with the id 'lable'. Did you mean 'label'?")]
    [InlineData("<Object><Parameter name='a' sets='Furniture.Label'/></Object>", "Bad.xml(1): '#root' has no Furniture")]
    [InlineData("<Object><Parameter name='a' sets='Furniture.Lable'/><Furniture/></Object>",
        "Bad.xml(1): Furniture has no field 'Lable'. Did you mean 'Label'?")]
    [InlineData("<Object><Parameter name='a' sets='activ'/></Object>",
        "Bad.xml(1): a parameter sets 'Component.Field', or an attribute such as 'active', not 'activ'")]
    [InlineData("<Object><On event='Clicked' call='Furniture.Squeak'/></Object>",
        "Bad.xml(1): On stands inside the component whose event it hears")]
    [InlineData("<Object><Furniture><On event='Clicked' call='Furniture.Take'/></Furniture></Object>",
        "Bad.xml(1): Furniture.Take takes 1 arguments, not 0")]
    [InlineData("<Object><Furniture><On event='Clicked' call='Furniture.Both' arg='a'/></Furniture></Object>",
        "Bad.xml(1): Furniture.Both takes 2 arguments, not 1")]
    [InlineData("<Object><Furniture><On event='Clicked' call='Cupboard.Open'/></Furniture></Object>",
        "Bad.xml(1): this object has no Cupboard")]
    [InlineData("<Object><Cupboard Owner='me'/></Object>", "Bad.xml(1): Cupboard needs a child 'Door/Handle'")]
    [InlineData("<Object><Cupboard/></Object>", "Bad.xml(1): Cupboard needs 'Owner'")]
    [InlineData("<Palette><Base>Bad</Base></Palette>", "Bad.xml: it needs itself, by way of Bad.xml")]
    [InlineData("<Sofa/>", "Bad.xml(1): nothing reads a file that begins with 'Sofa'.")]
    [InlineData("<Clip/>", "Bad.xml(1): Clip lacks 'Length'")]
    [InlineData("<Clip Length='1s'/>", "Bad.xml(1): '1s' is not a number")]
    [InlineData("<Clip Length='1' Framerate='30'/>", "Bad.xml(1): Clip has no 'Framerate'. Did you mean 'FrameRate'?")]
    [InlineData("<Clip Length='1'>\n<Trak set='X' keys='0,0'/></Clip>", "Bad.xml(2): Clip holds no 'Trak'. Did you mean 'Track'?")]
    [InlineData("<Clip Length='1'>\n<Mark at='0.5' name='HitEvnt'/></Clip>",
        "Bad.xml(2): nobody reads the mark 'HitEvnt'. Did you mean 'HitEvent'?")]
    [InlineData("<Clip Length='1'><Mark name='HitEvent'/></Clip>", "Bad.xml(1): Mark lacks 'at'")]
    [InlineData("<Clip Length='1'><Call at='0' method='Furniture.Squeek'/></Clip>",
        "Bad.xml(1): Furniture has no bindable method 'Squeek'. Did you mean 'Squeak'?")]
    [InlineData("<Clip Length='1'><Call at='0' method='Squeak'/></Clip>", "Bad.xml(1): 'Squeak' names no component")]
    [InlineData("<Clip Length='1'>\n\n<Track set='Trun' keys='0,0'/></Clip>",
        "Bad.xml(3): there is no 'Trun' to move. Did you mean 'Turn'?")]
    [InlineData("<Clip Length='1'><Track set='Furniture.Cout' keys='0,0'/></Clip>", "Bad.xml(1): there is no 'Furniture.Cout' to move.")]
    [InlineData("<Clip Length='1'><Track set='X'/></Clip>", "Bad.xml(1): a track needs either keys or steps")]
    [InlineData("<Clip Length='1'><Track set='X' keys='0,1,2'/></Clip>", "Bad.xml(1): '0,1,2' is no key of a curve")]
    [InlineData("<Clip Length='1'><Track set='X' keys='0,NaN'/></Clip>", "Bad.xml(1): 'NaN' is no number")]
    [InlineData("<Clip Length='1'><Track set='Active' steps='NaN,true'/></Clip>", "Bad.xml(1): 'NaN,true' is no step")]
    [InlineData("<Clip Length='1'><Track set='Color' keys='0,rde'/></Clip>", "Bad.xml(1): 'rde' is no colour")]
    [InlineData("<Clip Length='1'><Track set='Active' steps='true'/></Clip>", "Bad.xml(1): 'true' is no step")]
    [InlineData("<Clip Length='1'><Track set='Active' steps='0,ture'/></Clip>", "Bad.xml(1): 'ture' is not true or false")]
    [InlineData("<Clip Length='1'><Track set='Sprite' steps='0,gone'/></Clip>", "Bad.xml(1): there is no Sprite 'gone'.")]
    [InlineData("<Clip Length='1'><Track set='Sprite' keys='0,1'/></Clip>",
        "Bad.xml(1): 'Sprite' knows nothing between two values: it needs steps, not keys")]
    [InlineData("<AnimatorSet>\n<State name='Walk' clip='Wakl'/></AnimatorSet>",
        "Bad.xml(2): there is no Clip 'Wakl'. Did you mean 'Walk'?")]
    [InlineData("<AnimatorSet><State name='Walk' lop='true'/></AnimatorSet>", "Bad.xml(1): State has no 'lop'. Did you mean 'loop'?")]
    [InlineData("<AnimatorSet><State name='Walk' next='Wlak'/></AnimatorSet>",
        "Bad.xml(1): there is no state 'Wlak'. Did you mean 'Walk'?")]
    [InlineData("<AnimatorSet><State name='Walk'/><Bool name='b' on='Walk'/></AnimatorSet>", "Bad.xml(1): Bool lacks 'off'")]
    [InlineData("<Material _Colour='red'/>", "Bad.xml(1): shader 'Sprites/Default' has no value '_Colour'. Did you mean '_Color'?")]
    [InlineData("<!DOCTYPE a [<!ENTITY b 'c'>]><Object name='&b;'/>", "Bad.xml: DTD is prohibited in this XML document.")]
    public void The_content_check_reports_file_line_and_error(string text, string wanted)
    {
        Write("Kit.xml", "<Object><Object id='label'/></Object>");
        Write("Oak.xml", "<Style/>");
        Write("Row.xml", "<Object><Parameter name='title' sets='Furniture.Label'/><Parameter name='count' "
            + "sets='Furniture.Count'/><Furniture/><Object id='label'/></Object>");
        Write("Walk.xml", "<Clip Length='1'><Track set='Furniture.Mood' steps='0,Wild'/><Track set='Color.A' keys='0,1'/><Track "
            + "set='Graphic.Color' keys='0,red'/><Mark at='0' name='HitEvent'/></Clip>");
        Write("Bad.xml", text);
        var faults = ContentCheck.Run(folder);
        Assert.Contains(wanted, faults);
        Assert.DoesNotContain(faults, fault => fault.StartsWith("Walk"));
    }

    [Fact]
    public void Each_component_of_a_used_template_is_changed_once_and_further_ones_are_added()
    {
        Write("Steps.xml", "<Object><Furniture Label='a' Count='1'/><Object name='In' id='in'><Furniture Label='x'/></Object><Furniture "
            + "Label='b' Count='2'/></Object>");
        Write("More.xml", """
            <Use template="Steps">
              <Furniture Label="first"/><Furniture Label="second"/><Furniture Label="third"/><Furniture Label="fourth"/>
              <Change id="in"><Furniture Label="y"/><Furniture Label="z"/></Change>
              <Change id="in"><Furniture Count="5"/></Change>
            </Use>
            """);
        Write("Most.xml", "<Use template='More'><Furniture Label='1st'/></Use>");
        static string Steps(SceneObject on) => string.Join(" ", on.Components.OfType<Furniture>().Select(step => step.Label + step.Count));
        var more = Library.Load<Template>("More")!.Instantiate();
        Assert.Equal(("first1 second2 third7 fourth7", "y5 z7"), (Steps(more), Steps(more.Find("In")!)));
        Assert.Equal("1st1 second2 third7 fourth7", Steps(Library.Load<Template>("Most")!.Instantiate()));
    }

    [Fact]
    public void A_parameter_sets_what_its_template_declares_and_what_stands_in_the_use_comes_later()
    {
        Write("Row.xml", """
            <Object>
              <Parameter name="title" sets="Furniture.Label" of="#text;#copy"/>
              <Parameter name="open" sets="active" of="#text"/>
              <Parameter name="beside" sets="Furniture.Neighbour"/>
              <Furniture/>
              <Object name="Text" id="text" active="false"><Furniture Label="row"/></Object><Object name="Copy" id="copy"><Furniture/></Object>
            </Object>
            """);
        Write("Switch.xml", "<Use template='Row' title='switch'><Parameter name='count' sets='Furniture.Count' of='#text'/></Use>");
        Write("Page.xml", """
            <Object>
              <Parameter name="first" sets="Furniture.Label" of="#one/text"/>
              <Use template="Switch" name="One" id="one" title="a" open="true" count="3" beside="#two"/>
              <Use template="Switch" name="Two" id="two" title="b"><Change id="text"><Furniture Label="c"/></Change></Use>
              <Use template="Row" name="Three"/>
            </Object>
            """);
        Write("Pages.xml", "<Object><Use template='Page' name='Page' first='d'><Change id='two' count='4'/></Use></Object>");
        static string Rows(SceneObject page) => string.Join(", ", page.Transform.Children.Select(row =>
        {
            var (text, copy) = (row.Object.Find("Text")!, row.Object.Find("Copy")!);
            return $"{text.Get<Furniture>()!.Label}{text.Get<Furniture>()!.Count} {copy.Get<Furniture>()!.Label} {text.IsActive}";
        }));
        var page = Library.Load<Template>("Page")!.Instantiate();
        Assert.Equal("a3 a True, c7 b False, row7  False", Rows(page));
        Assert.Same(page.Find("Two"), page.Find("One")!.Get<Furniture>()!.Neighbour);
        Assert.Equal("d3 a True, c4 b False, row7  False", Rows(Library.Load<Template>("Pages")!.Instantiate().Find("Page")!));
    }

    [Fact]
    public void A_template_writes_the_values_of_its_theme_by_their_names()
    {
        Write("Cold.xml", "<Palette Colors='blue'/>");
        Write("Oak.xml", "<Style Wood='#112233' Paint='Cold'/>");
        Write("Row.xml", "<Object><Parameter name='tone' sets='Furniture.Tone'/><Furniture/></Object>");
        Write("Chairs.xml", """
            <Object theme="Oak" size="{Seat}" at="-{Step} {Twice}">
              <Furniture Label="{Wood}" Tone="{Wood}" Weight="{Step}" Seat="1 {Twice}" Paint="{Paint}"/>
              <Use template="Row" name="Row" tone="{Wood}"/>
            </Object>
            """);
        var chairs = Library.Load<Template>("Chairs")!.Instantiate();
        var (it, rect) = (chairs.Get<Furniture>()!, (UiRect)chairs.Transform);
        Assert.Equal((new Vector2(3, 4), new Vector2(-12.5f, 25)), (rect.SizeDelta, rect.Place));
        Assert.Equal(("{Wood}", 12.5f, new Vector2(1, 25)), (it.Label, it.Weight, it.Seat));
        Assert.Equal(("#112233FF", "#112233FF"), ($"{it.Tone}", $"{chairs.Find("Row")!.Get<Furniture>()!.Tone}"));
        Assert.Same(Library.Load<Palette>("Cold"), it.Paint);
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

    [Fact]
    public void The_check_of_a_whole_content_folder_knows_what_each_archive_may_use()
    {
        Write("Resources/Kit/Chair.xml", "<Object><Furniture/></Object>");
        Write("Resources/Wrong.xml", "<Object><Use template='Yard' title='Yard'/></Object>");
        Write("Archives/maps/yard/Yard.xml", "<Object><Use template='Kit/Chair'/><Use template='Gate'/><Use template='Market'/></Object>");
        Write("Archives/maps/yard/parts/Gate.xml", "<Object/>");
        Write("Archives/maps/market/Market.xml", "<Object/>");
        File.WriteAllBytes(Path.Combine(folder, "Archives/maps/market/stall.png"), Texture.ToPng(new byte[64 * 32 * 4], 64, 32)[..60]);
        Write("Samples/Page.xml", "<Use template='Kit/Chair'><Furniture Spare='Wrong' Count='many'/></Use>");
        Assert.Equal(["Resources/Wrong.xml(1): there is no Template 'Yard'.", "Samples/Page.xml(1): 'many' is not a whole number that fits",
            "Archives/maps/market/stall.png: a part of the picture is missing",
            "Archives/maps/yard/Yard.xml(1): 'Chair' comes without Furniture, which archives may not use",
            "Archives/maps/yard/Yard.xml(1): there is no Template 'Market'."], ContentCheck.Run(folder));
    }

    [Fact]
    public void Archives_get_only_what_says_that_they_may_use_it_however_they_ask_for_it()
    {
        Write("Kit/Form.xml", """
            <Object>
              <Furniture id="field" Label="password"/>
              <Lamp Holder="#field" Spare="Kit/Window"><On event="Lit" call="Furniture.Squeak"/></Lamp>
            </Object>
            """);
        Write("Kit/Window.xml", "<Object><Furniture/><Lamp/></Object>");
        Write("yard/Blink.xml", """
            <Clip Length="1">
              <Track set="Furniture.Count" keys="0,1"/><Call at="0" method="Furniture.Squeak"/><Call at="0" method="Lamp.Light"/>
            </Clip>
            """);
        Write("yard/Look.xml", "<Palette/>");
        Write("yard/Yard.xml", """
            <Object theme="Look">
              <Furniture/>
              <Use template="Kit/Form" id="form"/>
              <Lamp Spare="Kit/Window" Holder="#form/field">
                <On event="Lit" to="#form" call="Furniture.Squeak"/>
                <On event="Lit" to="#form" call="Lamp.Light"/>
              </Lamp>
            </Object>
            """);
        var faults = new List<string>();
        var archive = new Catalog(static () => Library.Catalog, true) { IsArchive = true, Fault = faults.Add };
        archive.AddFolder(Path.Combine(folder, "yard"));
        var template = (Template)archive.LoadHere(typeof(Template), "Yard")!;
        template.LoadContent(faults.Add);
        Assert.Equal(["Look.xml(1): archives may not use Palette; take it out", "Yard.xml(1): there is no theme 'Look'",
            "Yard.xml(2): archives may not use Furniture; take it out",
            "Yard.xml(3): 'Form' comes without Furniture, which archives may not use",
            "Yard.xml(4): there is nothing with the id 'form/field'.", "Yard.xml(5): archives may not use Furniture; take it out",
            "Yard.xml(4): 'Window' comes without Furniture, which archives may not use",
            "Kit/Form.xml(3): 'Window' comes without Furniture, which archives may not use"], faults);

        var yard = template.Instantiate();
        var lamps = new List<Lamp>();
        yard.GetAllBelow(lamps, true);
        Assert.Equal(2, lamps.Count);
        var made = lamps.ConvertAll(static lamp => lamp.Spare!.Instantiate()).Append(yard);
        Assert.All(made, static it => Assert.Null(it.GetBelow<Furniture>(true)));
        Assert.All(lamps, static lamp => Assert.Null(lamp.Holder));
        Take();
        yard.Get<Lamp>()!.Lit.Raise();
        Assert.Equal("Form shines", Take());

        faults.Clear();
        var clip = (Clip)archive.LoadHere(typeof(Clip), "Blink")!;
        Assert.Equal("Lamp.Light", Assert.Single(clip.Calls).Method);
        Assert.Empty(clip.Tracks);
        Assert.Equal(2, faults.Count);

        // The game itself still gets all of it.
        Assert.NotNull(Library.Load<Template>("Kit/Form")!.Instantiate().Get<Lamp>()!.Holder);
    }

    [Fact]
    public void A_broken_file_is_reported_once_however_often_it_is_requested()
    {
        Write("Torn.xml", "<Object><Furniture");
        var lines = new List<string>();
        void Hear(LogLine line) => lines.Add(line.Text);
        Log.Written.Add(Hear);
        for (int i = 0; i < 3; i++) Assert.Null(Library.Load<Template>("Torn"));
        Log.Written.Remove(Hear);
        Assert.Equal(1, lines.Count(line => line.StartsWith("Torn.xml(1): ")));
    }

    [Fact]
    public void Children_that_a_parent_deactivates_in_OnCreated_get_no_callbacks()
    {
        Write("Box.xml", """
            <Object><Lid/><Object name="Inner"><Furniture Label="set"/></Object></Object>
            """);
        var box = Library.Load<Template>("Box")!.Instantiate();
        Assert.Equal(("Inner read", false), (Take(), box.Find("Inner")!.IsActive));
        var parent = new SceneObject("Room") { Layer = 9 };
        var copy = Library.Load<Template>("Box")!.Instantiate(parent.Transform, active: false);
        Assert.Equal((false, 9, true), (copy.IsActive, copy.Find("Inner")!.Layer, copy.Find("Inner")!.IsActive));
        Take();
        copy.Find("Inner")!.Transform.SetParent(parent.Transform);
        Assert.Equal("Inner created", Take());
    }

    [Fact]
    public void A_clone_equals_a_new_copy_of_the_template()
    {
        Write("Room.xml", """
            <Object size="40 30" layer="UI" tag="room">
              <Furniture Label="sofa" Weight="2" Tone="red" Mood="Wild" Numbers="4;5" Neighbour="#lamp" Other="#lit">
                <Windows><Window Start="3" Shade="#lamp"/></Windows>
                <On event="Clicked" to="#lamp" call="Furniture.Squeak"/>
              </Furniture>
              <Object name="Lamp" id="lamp" anchor="top-right" at="-3 -4" turn="20" active="false"><Furniture id="lit" Age="7"/></Object>
            </Object>
            """);
        var template = Library.Load<Template>("Room")!;
        var first = template.Instantiate();
        var clone = first.Clone();
        clone.Name = first.Name;
        Assert.Equal(Describe(first), Describe(clone));
        var (old, made) = (first.Get<Furniture>()!, clone.Get<Furniture>()!);
        Assert.Same(clone.Find("Lamp"), made.Windows[0].Shade);
        made.Windows[0].Start = 20;
        made.Numbers.Add(6);
        Assert.Equal((3, 2), (old.Windows[0].Start, old.Numbers.Count));
        Take();
        made.Clicked.Raise();
        Assert.Equal("Lamp squeaks", Take());

        // A clone may be placed inside its own original.
        var nested = first.Clone(first.Find("Lamp")!.Transform);
        Assert.Equal((0, "Lamp"), (nested.Find("Lamp")!.Transform.Children.Count, nested.Transform.Parent!.Object.Name));
    }

    static string Describe(SceneObject it)
    {
        var rect = (UiRect)it.Transform;
        var own = it.Get<Furniture>()!;
        string text =
            $"{it.Path} {it.Tag} {it.Layer} {it.IsActive} {rect.Place} {rect.SizeDelta} {rect.AnchorMin} {rect.Pivot} {rect.Angles.Z}: {own.Label} {own.Weight} {own.Tone} "
            + $"{own.Mood} {own.Age} {string.Join(",", own.Numbers)} {own.Neighbour?.Path} {own.Other?.Object.Path} {own.Windows.Count} {own.Clicked.Stored.Count}\n";
        return text + string.Concat(rect.Children.Select(child => Describe(child.Object)));
    }

    [Fact]
    public void A_part_of_a_template_is_one_of_its_own_and_knows_nothing_of_the_rest()
    {
        Write("Hall.xml", """
            <Object name="Hall" id="hall">
              <Furniture/>
              <Object name="Corner">
                <Object name="Chair" at="1 2" active="false">
                  <Furniture Neighbour="#hall" Other="#leg">
                    <On event="Clicked" to="#hall" call="Furniture.Squeak"/><On event="Clicked" to="#leg" call="Furniture.Squeak"/>
                  </Furniture>
                  <Object name="Leg" id="leg"><Furniture/></Object>
                </Object>
              </Object>
            </Object>
            """);
        var hall = Library.Load<Template>("Hall")!;
        Assert.Null(hall.Part("Table"));
        var chair = hall.Part("Chair")!.Instantiate();
        var seat = chair.Get<Furniture>()!;
        Assert.Equal(("Chair(Clone)", true, chair.Find("Leg")!.Get<Furniture>()), (chair.Name, chair.IsActive, seat.Other));
        Assert.Null(seat.Neighbour);
        Take();
        seat.Clicked.Raise();
        Assert.Equal("Leg squeaks", Take());
        // The whole still is what it was.
        var whole = hall.Instantiate();
        Assert.Same(whole, whole.Find("Corner/Chair")!.Get<Furniture>()!.Neighbour);
    }

    [Fact]
    public void Templates_that_would_fill_the_memory_are_refused()
    {
        Write("A0.xml", "<Object/>");
        for (int i = 1; i < 8; i++)
            Write($"A{i}.xml", $"<Object>{string.Concat(Enumerable.Repeat($"<Use template='A{i - 1}'/>", 10))}</Object>");
        Write("Deep.xml", string.Concat(Enumerable.Repeat("<Object>", 5000)) + string.Concat(Enumerable.Repeat("</Object>", 5000)));
        var faults = ContentCheck.Run(folder);
        Assert.Contains(faults, fault => fault.StartsWith("A5.xml(1): it has more than 20000 objects"));
        Assert.Contains(faults, fault => fault.StartsWith("Deep.xml(1): its elements are nested more than 200 deep"));
    }

    [Fact]
    public void Sprites_come_from_single_pictures_sheets_and_pages()
    {
        foreach (string name in new[] { "Art/Kit/window", "Art/Icons", "Art/page", "Art/Kit/plain" })
        {
            Write(name + ".png", "");
            File.WriteAllBytes(Path.Combine(folder, name + ".png"), Texture.ToPng(new byte[64 * 32 * 4], 64, 32));
        }
        Write("Art/Kit/sprites.xml", "<Sprites PixelsPerUnit='50'><Sprite name='window' border='6 5 4 3' pivot='0 1' "
            + "PixelsPerUnit='200'/>\n<Sprite name='gone'/>\n<Sprite name='gone' repaet='true'/></Sprites>");
        Write("Art/sprites.xml", """
            <Sprites>
              <Sprit name="house"/>
              <Sheet file="Icons.png">
                <Sprite name="house" area="0 0 16 8"/><Spite name="tree"/><Sprite area="0 0 1 1"/><Sprite name="tree" area="16 0 16 8"/>
              </Sheet>
              <Page file="page.png" mipmaps="true"><Sprite path="World/gate" area="4 2 10 20" border="1 2 3 4"/></Page>
            </Sprites>
            """);
        string Sprite(string path) =>
            Library.Load<Sprite>(path) is { } it
                ? $"{it.Area.X} {it.Area.Y} {it.Area.Width} {it.Area.Height}, {it.Pivot.X} {it.Pivot.Y}, {it.PixelsPerUnit}, {it.Border.Y}"
                : "none";
        Assert.Equal("0 0 64 32, 0 1, 200, 5", Sprite("Art/Kit/Window"));
        Assert.Equal("16 24 16 8, 0.5 0.5, 100, 0", Sprite("Art/Icons#tree"));
        Assert.Equal("4 10 10 20, 0.5 0.5, 100, 2", Sprite("World/Gate"));
        Assert.Equal("0 0 64 32, 0.5 0.5, 100, 0", Sprite("Art/Kit/plain"));
        Assert.Same(Library.Load<Sprite>("Art/Icons#house")!.Texture, Library.Load<Sprite>("Art/Icons#tree")!.Texture);
        var all = new List<Sprite>();
        Library.LoadAll("Art", all);
        Assert.Equal(["house", "tree", "plain", "window"], all.Select(sprite => sprite.Name));
        var faults = ContentCheck.Run(folder);
        Assert.Contains("Art/Kit/sprites.xml(2): there is no picture 'Art/Kit/gone'", faults);
        Assert.Contains("Art/Kit/sprites.xml(3): Sprite has no 'repaet'. Did you mean 'repeat'?", faults);
        Assert.Contains("Art/sprites.xml(2): Sprites holds no 'Sprit'. Did you mean 'Sprite'?", faults);
        Assert.Contains("Art/sprites.xml(4): Sheet holds no 'Spite'. Did you mean 'Sprite'?", faults);
        Assert.Contains("Art/sprites.xml(4): Sprite lacks 'name'", faults);
    }

    [Fact]
    public void A_data_file_is_read_once_and_shared_by_all_references()
    {
        Write("Colours/Warm.xml", "<Palette Colors='red;#ffff00' Base='Cold'/>");
        Write("Colours/Cold.xml", "<Palette><Colors>blue</Colors></Palette>");
        var warm = Library.Load<Palette>("Colours/Warm")!;
        Assert.Equal(("#FF0000FF #FFFF00FF", "#0000FFFF"), (string.Join(" ", warm.Colors), string.Join(" ", warm.Base!.Colors)));
        Assert.Same(warm.Base, Library.Load<Palette>("colours/cold"));
        Assert.Null(Library.Load<Template>("Colours/Warm"));

        Write("Chairs.xml",
            "<Object><Furniture Paint='Colours/Cold'/><Object name='Own'><Furniture><Paint Colors='red'/></Furniture></Object></Object>");
        var chairs = Library.Load<Template>("Chairs")!.Instantiate();
        var copy = chairs.Clone();
        Assert.Same(chairs.Get<Furniture>()!.Paint, copy.Get<Furniture>()!.Paint);
        Assert.NotSame(chairs.Find("Own")!.Get<Furniture>()!.Paint, copy.Find("Own")!.Get<Furniture>()!.Paint);
    }

    [Fact]
    public async Task A_template_prepared_in_the_background_is_copied_without_reading_files()
    {
        Write("Paint.xml", "<Palette Colors='red'/>");
        Write("Lamp.xml", "<Object><Furniture Label='lamp'/></Object>");
        Write("Room.xml", "<Object><Furniture Paint='Paint' Spare='Lamp'/></Object>");
        await Task.Run(() => Library.Prepare("Room"));
        foreach (string file in Directory.GetFiles(folder)) File.Delete(file);

        var room = Library.Load<Template>("Room")!.Instantiate().Get<Furniture>()!;
        Assert.Equal("#FF0000FF", string.Join(" ", room.Paint!.Colors));
        Assert.Equal("lamp", room.Spare!.Instantiate().Get<Furniture>()!.Label);
    }
}
