using System.Numerics;
using Everglow.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Input;
using Everglow.Ui;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Ui;

/// <summary>The controls that windows consist of, used as players use them.</summary>
public sealed class KitTests
{
    readonly Host host = new(HostOptions.Headless);
    readonly string content = Library.MountGame()!;
    readonly UiRect ground;

    public KitTests()
    {
        ground = new SceneObject("Canvas").Add<UiRect>();
        ground.Object.Add<Canvas>().Mode = CanvasMode.Overlay;
    }

    SceneObject Put(string part)
    {
        var it = Library.Load<Template>("UI/Kit/" + part)!.Instantiate(ground);
        Frames(2);
        return it;
    }

    void Frames(int count)
    {
        for (; count > 0; count--) host.RunFrame(0.02f);
    }

    void Press(SceneObject it)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        ((UiRect)it.Transform).Corners(corners);
        FakeDevices.Move(new((corners[0].X + corners[2].X) / 2, (corners[0].Y + corners[2].Y) / 2));
        Frames(1);
        FakeDevices.Press("<Mouse>/leftButton");
        Frames(1);
    }

    void Click(SceneObject it)
    {
        Press(it);
        FakeDevices.Release("<Mouse>/leftButton");
        Frames(2);
    }

    [Theory]
    [InlineData(780)]
    [InlineData(1380)]
    public void A_phones_menu_can_be_reached_by_a_thumb_at_any_UI_scale(float height)
    {
        Platform.Pretend("android");
        try
        {
            new SceneObject("Hud", ground).Add<HUDManager>();
            Frames(1);
            Screen.Request(2400, 1080);
            ground.Object.Add<CanvasScaler>().Reference = new(1920, height);
            var menu = Library.Load<Template>("UI/MiniMenu")!.Instantiate(ground);
            Frames(4);
            Span<Vector3> corners = stackalloc Vector3[4];
            ((UiRect)menu.Find("Inventory")!.Transform).Corners(corners);
            var size = corners[2] - corners[0];
            Assert.True(size is { X: >= 110 and < 130, Y: >= 110 and < 130 }, size.ToString());
        }
        finally
        {
            ground.Object.DestroyNow();         // or the next test is on a phone too
            Platform.Pretend(null);
        }
    }

    [Fact]
    public void Escape_closes_an_open_dropdown_list_first()
    {
        new SceneObject("Input").Add<GameInput>();
        var box = Put("DropDown").Get<ComboBox>()!;
        box.SetOptions(["Newest", "Rarest"]);
        var cross = Put("CloseButton");
        int closed = 0;
        cross.Get<Button>()!.Clicked.Add(() => closed++);
        cross.Add<UIGamepadCancel>().cancelButton = cross.Get<Button>();
        Frames(2);
        box.Open();
        foreach (var (isOpen, presses) in new[] { (false, 0), (false, 1) })
        {
            FakeDevices.Press("<Keyboard>/escape");
            Frames(1);
            FakeDevices.Release("<Keyboard>/escape");
            Frames(1);
            Assert.Equal((isOpen, presses), (box.IsOpen, closed));
        }
    }

    [Fact]
    public void An_option_is_picked_from_the_list_below_the_box()
    {
        var it = Put("DropDown");
        var box = it.Get<ComboBox>()!;
        box.SetOptions(["Newest", "Rarest", "Heaviest"]);
        Click(it);
        var list = it.Find("Dropdown List")!;
        var row = list.FindDeep("Item 1: Rarest")!;
        Assert.True(row.Transform.WorldPosition.Y < it.Transform.WorldPosition.Y);
        Click(row);
        Assert.Equal(("Rarest", false), (box.Caption!.Text, box.IsOpen));
    }

    [Fact]
    public void A_caption_moves_down_with_its_pressed_button_and_back_up()
    {
        var it = Put("PrimaryButton");
        var caption = it.Get<Button>()!.Caption!.Rect;
        float rest = caption.Place.Y;
        Press(it);
        Assert.Equal(rest - 3, caption.Place.Y);
        FakeDevices.Release("<Mouse>/leftButton");
        Frames(2);
        Assert.Equal(rest, caption.Place.Y);
        Assert.False(it.Find("Ring")!.IsActive);
        UiEvents.Selected = null;
        Frames(2);
        UiEvents.Selected = it;
        Frames(1);
        Assert.True(it.Find("Ring")!.IsActive);
    }

    [Fact]
    public void A_tab_shows_the_same_text_in_both_states()
    {
        var it = Put("Tab");
        it.Get<Button>()!.Text = "Sound";
        it.Get<StateMachine>()!.Change("Selected");
        Assert.Equal("Sound", it.Find("Selected")!.GetBelow<TextLabel>()!.Text);
        Assert.False(it.Find("Deselected")!.IsActive);
    }

    [Fact]
    public void Every_icon_that_the_practice_world_uses_exists()
    {
        var missing = Directory.GetFiles(Path.Combine(content, "Practice"), "*.json")
            .SelectMany(file => JToken.Parse(File.ReadAllText(file)).SelectTokens("$..*").OfType<JObject>())
            .Where(record => record["ApopID"] == null)        // dialogs use quest icons instead
            .SelectMany(record => new[] { "Icon", "icon", "Icons", "AuraIcon" }.Select(field => record[field]).OfType<JValue>())
            .SelectMany(names => names.ToString().Split(',', StringSplitOptions.RemoveEmptyEntries))
            .Where(name => !Library.Has<Sprite>("UI/SpriteAssets/ClassSkillIcons/" + name))
            .Distinct();
        Assert.Empty(missing);
    }
}
