/*
 * Drives buttons, sliders, toggles, scroll views and combo boxes with a simulated pointer and
 * checks what they report, where they stand and how they look. Tests build their controls below
 * root, mostly with Make, then move the pointer or change a property and let frames run. Handlers
 * add words to said and Take empties it, so the place of a Take call decides which steps an event
 * is counted for. Coordinates run upwards from the lower left corner of the window.
 */
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;

namespace Everglow.Engine.Tests;

public sealed class UiControlTests : UiPage
{
    [Fact]
    public void Controls_take_clicks_drags_and_the_wheel_only_while_they_may_be_used()
    {
        var button = Make(root, "button", 0, 0, 100, 50, true).Object.Add<Button>();
        button.Clicked.Add(() => said.Add("clicked"));
        var slider = Make(root, "slider", 200, 0, 100, 20, true).Object.Add<Slider>();
        (slider.Max, slider.Whole) = (10, true);
        slider.Changed.Add(value => said.Add("slid " + value));
        var a = Make(root, "a", 400, 0, 50, 50, true).Object.Add<Toggle>();
        var b = Make(root, "b", 500, 0, 50, 50, true).Object.Add<Toggle>();
        // The group is set before a is switched on, so the later click on b has a partner to
        // switch off.
        a.Group = b.Group = root.Object.Add<ToggleGroup>();
        a.IsOn = true;
        b.Changed.Add(on => said.Add("b " + on));

        MoveTo(50, 25);
        Press();
        Assert.Equal(ControlState.Pressed, button.State);
        Release();
        // The button is disabled through a group on its object, not through its own Interactable.
        // The pointer still lies on it, so a second "clicked" would follow if the group were
        // ignored.
        var group = button.Object.Add<CanvasGroup>();
        group.Interactable = false;
        Press();
        Release();
        Assert.Equal(ControlState.Disabled, button.State);
        Assert.Equal("clicked", Take());

        // The slider spans x 200 to 300 for values up to 10: 231 gives 3.1, rounded to 3, and 280
        // gives 8. The drag goes on at y 300, far above the slider, because the press began on it.
        MoveTo(231, 10);
        Press();
        MoveTo(280, 300);
        Release();
        Assert.Equal("slid 3 slid 8", Take());
        slider.SetSilently(1);
        Assert.Equal("", Take());

        MoveTo(510, 10);
        Press();
        Release();
        // A second click on the toggle that is on may not leave the group without a choice: it
        // reports nothing, hence a single "b True".
        Press();
        Release();
        Assert.Equal("b True", Take());
        Assert.False(a.IsOn);
    }

    /// <summary>
    /// Flips the active state of Others at the moment its disabled look is shown, so the set of
    /// live controls changes while controls are being updated.
    /// </summary>
    sealed class Switch : Button
    {
        public readonly List<SceneObject> Others = [];

        protected override void StateShown(ControlState state)
        {
            if (state == ControlState.Disabled) Others.ForEach(other => other.IsActive = !other.IsActive);
        }
    }

    [Fact]
    public void A_control_may_enable_and_disable_others_while_it_shows_its_state()
    {
        var (off, on) = (Make(root, "off", 0, 0, 10, 10, true), Make(root, "on", 0, 0, 10, 10, true));
        off.Object.Add<Button>();
        var first = Make(root, "switch", 0, 0, 10, 10, true).Object.Add<Switch>();
        // One object is active and gets switched off, the other is inactive and gets switched on,
        // so a removal and an addition come out of the same call.
        first.Others.AddRange([off.Object, on.Object]);
        on.Object.Add<Button>();
        on.Object.IsActive = false;
        var last = Make(root, "last", 0, 0, 10, 10, true).Object.Add<Button>();
        Frame();
        first.Interactable = last.Interactable = false;
        // Without a fade the disabled colour is there in the next frame, so the tint tells whether
        // this control was still served after the switch had changed the others.
        last.Fade = 0;
        Frame();
        Assert.Equal((false, true), (off.Object.IsActive, on.Object.IsActive));
        Assert.Equal(last.Disabled.Color, last.Object.Get<Image>()!.Tint);
    }

    [Fact]
    public void A_graphic_added_to_an_inactive_object_has_a_rectangle_at_once()
    {
        // Inactive before the image is added, so the rectangle has to be made without waiting for
        // the object to wake. It must also be the object's Transform itself, not a second one
        // beside it.
        var sleeper = new SceneObject("sleeper", root) { IsActive = false };
        sleeper.Add<Image>().Rect.SizeDelta = new(30, 20);
        sleeper.IsActive = true;
        Assert.Equal(new(30, 20), sleeper.Get<Image>()!.Rect.Size);
        Assert.Same(sleeper.Transform, sleeper.Get<Image>()!.Rect);
    }

    [Fact]
    public void A_scroll_view_keeps_its_content_in_sight()
    {
        var view = Make(root, "view", 0, 0, 200, 100, true);
        view.Object.Add<RectMask>();
        var scroll = view.Object.Add<ScrollView>();
        var content = Make(view, "content", 0, 0, 200, 0);
        (content.AnchorMin, content.AnchorMax, content.Pivot) = (new(0, 1), new(1, 1), new(0, 1));
        // With anchors stretched across the view, SizeDelta is added to the view's width; the 200
        // from Make would give 400.
        content.SizeDelta = default;
        content.Object.Add<VerticalGroup>();
        content.Object.Add<SizeFitter>().Height = Fit.Preferred;
        scroll.Content = content;
        for (int i = 0; i < 10; i++) Make(content, "row", 0, 0, 200, 50);
        // Ten rows of 50 make 500 in a view of 100, so 400 can be scrolled. Position 0 is the
        // lower end, with the content pushed up by 400, and 1 the upper end. No frame has run
        // since the rows were added, so their height must be taken into account here.
        scroll.Position = new(0, 0);
        Assert.Equal(400, content.Place.Y, 2);
        scroll.Position = new(0, 1);
        Assert.Equal(0, content.Place.Y, 2);
        MoveTo(50, 50);
        // Two notches move the content by 120, 60 for each. The 100 notches back would overshoot
        // and have to stop at the upper end.
        FakeDevices.Scroll(-2);
        Frame();
        Assert.Equal(120, content.Place.Y, 2);
        FakeDevices.Scroll(100);
        Frame();
        Assert.Equal(1, scroll.Position.Y);
        Press();
        MoveTo(50, 35);
        // The pointer has gone down 45 in all, yet the content is pulled just 15 past its end.
        // After the release it has 20 frames, 0.4 seconds, to return.
        MoveTo(50, 5);
        Assert.Equal(-15, content.Place.Y, 2);
        Release();
        Frame(20);
        Assert.Equal(0, content.Place.Y, 2);
    }

    [Fact]
    public void A_combo_box_opens_a_list_and_closes_it_on_a_choice_or_a_click_elsewhere()
    {
        var box = Make(root, "box", 100, 300, 200, 40, true).Object.Add<ComboBox>();
        var list = Make(box.Transform, "list", 0, -200, 200, 200, true);
        (list.AnchorMin, list.AnchorMax, list.Pivot, list.Place) = (default, default, new(0, 1), default);
        list.Object.Add<VerticalGroup>();
        Make(list, "row", 0, 0, 200, 40, true).Object.Add<Toggle>();
        list.Object.IsActive = false;
        box.List = list.Object;
        box.SetOptions(["one", "two", "three"]);
        box.Changed.Add(value => said.Add("chose " + value));
        box.Open();
        Frame(2);
        Assert.NotNull(Scenes.Find("Dropdown List"));
        // The list hangs from the lower edge of the box at y 300 with rows 40 high, so 240 is the
        // middle of the second row, whose index is 1.
        MoveTo(150, 300 - 60);
        Press();
        Release();
        Assert.Equal("chose 1", Take());
        Frame();
        Assert.Null(Scenes.Find("Dropdown List"));
        box.Open();
        Frame();
        MoveTo(900, 600);
        Press();
        Release();
        Frame();
        Assert.Equal((false, ""), (box.IsOpen, Take()));
    }

    [Fact]
    public void A_long_list_of_choices_opens_where_the_chosen_one_is()
    {
        var box = Make(root, "box", 100, 500, 200, 40, true).Object.Add<ComboBox>();
        var list = Make(box.Transform, "list", 0, -100, 200, 100, true);
        list.Object.IsActive = false;
        var content = Make(list, "content", 0, 0, 200, 40);
        (content.AnchorMin, content.AnchorMax, content.Pivot) = (new(0, 1), new(0, 1), new(0, 1));
        content.Object.Add<VerticalGroup>();
        content.Object.Add<SizeFitter>().Height = Fit.Preferred;
        list.Object.Add<ScrollView>().Content = content;
        Make(content, "row", 0, 0, 200, 20, true).Object.Add<Toggle>();
        box.List = list.Object;
        box.SetOptions(Enumerable.Range(0, 50).Select(static i => $"{i}"));
        // Row 30 starts 600 below the top of a content 1000 high, of which 100 are visible, so the
        // list has to open already scrolled.
        box.SetSilently(30);
        box.Open();
        Frame(2);
        var seen = Scenes.Find("Dropdown List")!;
        var row = (UiRect)seen.FindDeep("Item 30: 30")!.Transform;
        // Area is local to its rectangle, so the centre of the row goes to world space and from
        // there into the list's coordinates.
        Assert.True(((UiRect)seen.Transform).Area.Contains(((UiRect)seen.Transform).ToLocal(row.ToWorld(row.Area.Center))));
    }

    [Fact]
    public void A_page_at_rest_leaves_no_garbage()
    {
        for (int i = 0; i < 300; i++)
        {
            var button = Make(root, "button", i % 20 * 60, i / 20 * 40, 50, 30, true);
            button.Object.Add<Button>();
        }
        MoveTo(30, 20);
        // The pointer rests on the first button for 1.2 seconds, so the change to its hovered look
        // is over before counting starts.
        Frame(60);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Frame(300);
        // Over 300 frames the limit is less than four bytes a frame, so even one small object in
        // each frame would fail.
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 1000);
    }

    [Fact]
    public void A_long_list_draws_only_the_rows_in_sight()
    {
        var view = Make(root, "view", 0, 0, 200, 100);
        view.Object.Add<RectMask>();
        var content = Make(view, "content", 0, 0, 200, 0);
        (content.AnchorMin, content.AnchorMax, content.Pivot, content.SizeDelta) = (new(0, 1), new(1, 1), new(0, 1), default);
        content.Object.Add<VerticalGroup>();
        content.Object.Add<SizeFitter>().Height = Fit.Preferred;
        var scroll = view.Object.Add<ScrollView>();
        scroll.Content = content;
        for (int i = 0; i < 1000; i++) Make(Make(content, "row", 0, 0, 200, 20, true), "icon", 0, 0, 20, 20, true);
        Frame();
        // A row and its icon are two quads. Five rows of 20 fill the view, which makes 10; 14
        // leaves room for two more that are cut by the edges.
        Assert.InRange(Painter.Current.QuadCount, 10, 14);
        scroll.Position = new(0, 0.5f);
        Frame();
        Assert.InRange(Painter.Current.QuadCount, 10, 14);
        var hits = new List<UiHit>();
        // The point lies on an icon and on the row behind it, and the foremost comes first. The
        // view has no image and is not hit.
        UiEvents.HitTest(new(10, 50), hits);
        Assert.Equal(["icon", "row"], hits.Select(hit => hit.Object.Name));
    }

    [Fact]
    public void A_control_shows_new_looks_at_once()
    {
        // A new sprite for each call, because the checks compare references.
        Sprite Picture() => new(Texture.White, new(0, 0, 1, 1), new(0.5f));
        var (plain, hovered, other) = (Picture(), Picture(), Picture());
        var image = Make(root, "button", 0, 0, 100, 50, true).Object.Get<Image>()!;
        image.Sprite = plain;
        var button = image.Object.Add<Button>();
        (button.Look, button.Hovered) = (ControlLook.Sprites, hovered);
        Frame();
        MoveTo(10, 10);
        Assert.Same(hovered, image.Sprite);
        MoveTo(500, 500);
        Assert.Same(plain, image.Sprite);
        // A sprite set while the button is at rest becomes the one to return to; a button that
        // remembered its first sprite would bring plain back.
        image.Sprite = other;
        MoveTo(10, 10);
        MoveTo(500, 500);
        Assert.Same(other, image.Sprite);

        button.Look = ControlLook.Tint;
        button.Normal = Color.Black;
        Frame();
        Assert.Equal(Color.Black, image.Tint);
        button.Interactable = false;
        Frame(10);
        Assert.Equal(button.Disabled.Color, image.Tint);
    }

    [Fact]
    public void Slider_values_are_clamped_also_before_their_window_is_open()
    {
        var window = Make(root, "window", 0, 0, 100, 100);
        var model = Make(window, "slider", 0, 0, 100, 20).Object.Add<Slider>();
        model.Max = 10;
        // The limit of 10 was set on the model and has to reach the clone, whose slider is tested.
        var slider = window.Object.Clone(root, false).GetBelow<Slider>(true)!;
        slider.Changed.Add(value => said.Add("slid " + value));
        slider.Value = 500;
        // Limited to 10 like the value before it, this changes nothing, so Changed is raised once.
        slider.Value = 600;
        Assert.Equal((10f, "slid 10"), (slider.Value, Take()));
    }
}
