/*
 * Checks layout, controls and the cost of idle frames on a host without a window. The constructor
 * builds an overlay canvas as root, and Make places rectangles below it by their lower left
 * corner. Layout tests set properties and compare positions, some without running a frame, because
 * the values must be right on the next line. Control tests move the fake mouse, run frames and
 * read with Take what handlers have written into said.
 */
using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Engine.Tests;

public sealed class UiTests
{
    /// <summary>
    /// Field initializers run before the constructor body, so the host exists before the first
    /// scene object is made.
    /// </summary>
    readonly Host host = new(HostOptions.Headless);
    readonly List<string> said = [];
    readonly UiRect root;

    public UiTests()
    {
        root = new SceneObject("canvas").Add<UiRect>();
        root.Object.Add<Canvas>().Mode = CanvasMode.Overlay;
    }

    /// <summary>
    /// With anchors and pivot at zero, Place is the distance between the lower left corners of
    /// parent and child, and SizeDelta is the size itself. The tests rely on this when they aim the
    /// pointer: a button at (100, 100) sized 100 by 50 is hit at (120, 120). Only a solid rectangle
    /// gets an Image, which the pointer can hit.
    /// </summary>
    static UiRect Make(Transform parent, string name, float x, float y, float width, float height, bool isSolid = false)
    {
        var rect = new SceneObject(name, parent).Add<UiRect>();
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot, rect.SizeDelta, rect.Place) = (default, default, default, new(width, height), new(x, y));
        if (isSolid) rect.Object.Add<Image>();
        return rect;
    }

    /// <summary>
    /// Each frame advances 0.02 seconds, so Frame(20) stands for 0.4 seconds.
    /// </summary>
    void Frame(int count = 1)
    {
        for (; count > 0; count--) host.RunFrame(0.02f);
    }

    /// <summary>
    /// Empties the list as well, so each assertion sees only what was said since the previous call.
    /// </summary>
    string Take()
    {
        string all = string.Join(" ", said);
        said.Clear();
        return all;
    }

    [Fact]
    public void Anchors_offsets_and_pivots_are_views_of_the_same_place()
    {
        Assert.Equal(new Vector2(1280, 720), root.Size);
        var parent = Make(root, "parent", 100, 100, 400, 200);
        var child = Make(parent, "child", 0, 0, 0, 0);
        (child.AnchorMin, child.AnchorMax, child.Pivot) = (new(0, 0), new(1, 1), new(0.5f));
        child.OffsetMin = new(10, 20);
        child.OffsetMax = new(-30, -40);
        // The child spans its parent of 400 by 200, less the offsets: 400 - 10 - 30 = 360 and 200
        // - 20 - 40 = 140. SizeDelta is the difference from the parent, and Place the distance
        // between the centres: 10 + 180 - 200 = -10.
        Assert.Equal(new Vector2(360, 140), child.Size);
        Assert.Equal(new Vector2(-40, -60), child.SizeDelta);
        Assert.Equal(new Vector2(-10, -10), child.Place);
        Span<Vector3> corners = stackalloc Vector3[4];
        child.Corners(corners);
        // Corner 0 is the lower left and corner 2 the upper right, in world units: the parent
        // starts at 100, so x runs from 110 to 470.
        Assert.Equal((new Vector3(110, 120, 0), new Vector3(470, 260, 0)), (corners[0], corners[2]));
        parent.SizeDelta = new(500, 200);
        // The offsets stay fixed while the parent grows by 100, so the child grows with it.
        Assert.Equal(460, child.Size.X);
        // Moving the pivot must leave the rectangle where it is; only Place is counted from
        // another point afterwards.
        child.SetPivot(new(0, 0));
        child.Corners(corners);
        Assert.Equal(new Vector3(110, 120, 0), corners[0]);
        child.WorldPosition = new(300, 300, 0);
        Assert.Equal(new Vector2(200, 200), child.Place);
        // Axis 0 is the width. The anchors still span the parent's 500, so a width of 50 needs a
        // SizeDelta of -450.
        child.SetSize(0, 50);
        Assert.Equal((50f, -450f), (child.Size.X, child.SizeDelta.X));
    }

    [Fact]
    public void A_canvas_before_a_camera_fills_its_view_at_once()
    {
        var camera = new SceneObject("Main Camera") { Tag = "MainCamera" }.Add<Camera>();
        // Size is half the height of the view, so 22 units share the 1080 units of the canvas. No
        // frame runs in this test: each change of the camera must show in the canvas at once.
        camera.Size = 11;
        var rect = new SceneObject("hud").Add<UiRect>();
        rect.Object.Add<CanvasScaler>().Reference = new(1920, 1080);
        var canvas = rect.Object.Add<Canvas>();
        Assert.Equal((1920f, 1080f), (MathF.Round(rect.Size.X), MathF.Round(rect.Size.Y)));
        Assert.Equal(22f / 1080, rect.WorldScale.X, 6);
        camera.Transform.Position = new(50, 0, -10);
        // The canvas follows the camera and stays one unit in front of it.
        Assert.Equal(new Vector3(50, 0, -9), rect.WorldPosition);
        var tag = Make(rect, "tag", 0, 0, 10, 10);
        // Height 11 is the upper edge of the view, which is 720 on the screen.
        tag.WorldPosition = new(50, 11, 0);
        Assert.Equal(720, canvas.WorldToScreen(new(tag.WorldPosition.X, tag.WorldPosition.Y)).Y, 2);
        camera.Size = 5.5f;
        Assert.Equal(11f / 1080, rect.WorldScale.X, 6);
    }

    /// <summary>Widths 100, 50 and 0 (flexible) in a row 400 wide with padding 10 and spacing 5.</summary>
    [Theory]
    [InlineData(false, false, Align.TopLeft, "10,100 115,50 170,20")]
    [InlineData(false, false, Align.TopRight, "210,100 315,50 370,20")]
    [InlineData(true, false, Align.TopLeft, "10,100 115,50 170,220")]
    [InlineData(true, true, Align.TopLeft, "10,173.33 188.33,123.33 316.67,73.33")]
    [InlineData(false, true, Align.Top, "43.33,100 215,50 336.67,20")]
    public void A_row_shares_its_room(bool sizes, bool expands, Align align, string wanted)
    {
        var row = Make(root, "row", 0, 0, 400, 100);
        // Inside the padding are 380 units, less two gaps of 5. With sizes set, 100 and 50 leave
        // 220, which goes to the flexible child, or in thirds of 73.33 to all when the group
        // expands. Without sizes, expanding shares the 200 left by 100, 50 and 20, and Align.Top
        // centres each child in its cell: 10 + 66.67 / 2 = 43.33.
        var group = row.Object.Add<HorizontalGroup>();
        (group.Padding, group.Spacing, group.Align, group.SizeWidth, group.ExpandWidth) = (new(10, 10, 0, 0), 5, align, sizes, expands);
        float[] widths = [100, 50, 0];
        foreach (float width in widths)
        {
            // The child that wishes for 0 is really 20 wide, which shows whether the group kept
            // its size or set it.
            var child = Make(row, "child", 0, 0, width == 0 ? 20 : width, 30);
            var wishes = child.Object.Add<LayoutElement>();
            wishes.PreferredWidth = width;
            // Not flexible when the group expands, since it would then no longer share equally
            // with the others.
            if (width == 0 && !expands) wishes.FlexibleWidth = 1;
        }
        Frame();
        Assert.Equal(wanted, string.Join(" ", row.Children.Select(child => $"{MathF.Round(((UiRect)child).Place.X, 2)},{MathF.Round(((UiRect)child).Size.X, 2)}")));
    }

    [Fact]
    public void A_list_grows_with_its_rows_and_layout_now_answers_on_the_next_line()
    {
        var list = Make(root, "list", 0, 0, 200, 10);
        list.Object.Add<VerticalGroup>().Spacing = 4;
        list.Object.Add<SizeFitter>().Height = Fit.Preferred;
        for (int i = 0; i < 3; i++) Make(list, "row", 0, 0, 200, 20);
        Layout.Now(list);
        // Three rows of 20 and two gaps of 4. Layout.Now has to do this without a frame.
        Assert.Equal(68, list.Size.Y);
        list.Children[1].Object.IsActive = false;
        Frame();
        Assert.Equal(44, list.Size.Y);
        // The hidden row takes neither height nor a gap. The last row's lower edge is then 20 + 4
        // + 20 = 44 below the top.
        Assert.Equal(new Vector2(0, -44), ((UiRect)list.Children[2]).Place);
        list.ClearChildren();
        Frame();
        Assert.Equal(0, list.Size.Y);
    }

    /// <summary>
    /// Notes pointer events under the object's name. Said has to be set before the first frame with
    /// input, as Say does not check for null.
    /// </summary>
    sealed class Ear : Component, IPointerEnter, IPointerExit, IPointerDown, IPointerUp, IPointerClick
    {
        public List<string> Said = null!;
        public Action? OnClick;
        void Say(string what) => Said.Add($"{Object.Name}.{what}");
        public void OnPointerEnter(PointerEvent e) => Say("enter");
        public void OnPointerExit(PointerEvent e) => Say("exit");
        public void OnPointerDown(PointerEvent e) => Say("down");
        public void OnPointerUp(PointerEvent e) => Say("up");
        public void OnPointerClick(PointerEvent e)
        {
            Say("click" + e.Clicks);
            OnClick?.Invoke();
        }
    }

    /// <summary>
    /// Notes drag events in the same way. It also takes drops, so the dragged list is its own drop
    /// target.
    /// </summary>
    sealed class Hand : Component, IDragPrepare, IDragBegin, IDrag, IDragEnd, IDrop
    {
        public List<string> Said = null!;
        void Say(string what) => Said.Add($"{Object.Name}.{what}");
        public void OnDragPrepare(PointerEvent e) => Say("prepare");
        public void OnDragBegin(PointerEvent e) => Say("begin");
        public void OnDrag(PointerEvent e) => Say("drag");
        public void OnDragEnd(PointerEvent e) => Say("end");
        public void OnDrop(PointerEvent e) => Say("drop");
    }

    void MoveTo(float x, float y)
    {
        FakeDevices.Move(new(x, y));
        Frame();
    }

    void Press()
    {
        FakeDevices.Press("<Mouse>/leftButton");
        Frame();
    }

    void Release()
    {
        FakeDevices.Release("<Mouse>/leftButton");
        Frame();
    }

    [Fact]
    public void The_pointer_enters_from_outside_in_and_clicks_what_it_pressed()
    {
        var list = Make(root, "list", 0, 0, 300, 300, true);
        list.Object.Add<Ear>().Said = said;
        list.Object.Add<Hand>().Said = said;
        var button = Make(list, "button", 100, 100, 100, 50, true);
        var ear = button.Object.Add<Ear>();
        ear.Said = said;
        MoveTo(120, 120);
        Assert.Equal("list.enter button.enter", Take());
        Press();
        Assert.Equal("button.down list.prepare", Take());
        Release();
        Assert.Equal("button.up button.click1", Take());
        FakeDevices.Press("<Mouse>/leftButton");
        FakeDevices.Release("<Mouse>/leftButton");
        Frame();
        Assert.Equal("button.down list.prepare button.up button.click2", Take());

        // Moving far enough scrolls the list instead, and the press is over.
        Press();
        // This step is too short to start a drag; the next one does, and from then on the list has
        // the pointer and the button can no longer be clicked.
        MoveTo(125, 120);
        MoveTo(125, 140);
        Release();
        Assert.Equal("button.down list.prepare list.begin button.up list.drag list.drop list.end", Take());

        // A row that a click destroys is gone at once and leaves the rest sound.
        MoveTo(120, 120);
        // The button vanishes in the middle of its own click. Later moves must not send it an
        // exit, so "list.exit" stands alone at the end.
        ear.OnClick = () => button.Object.DestroyNow();
        Press();
        Release();
        MoveTo(130, 130);
        Take();
        MoveTo(900, 500);
        Assert.Equal("list.exit", Take());
    }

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
        a.Group = b.Group = root.Object.Add<ToggleGroup>();
        a.IsOn = true;
        b.Changed.Add(on => said.Add("b " + on));

        MoveTo(50, 25);
        Press();
        Assert.Equal(ControlState.Pressed, button.State);
        Release();
        // A group on the button itself is enough to disable it: the second click adds no word, so
        // "clicked" stands there once.
        var group = button.Object.Add<CanvasGroup>();
        group.Interactable = false;
        Press();
        Release();
        Assert.Equal(ControlState.Disabled, button.State);
        Assert.Equal("clicked", Take());

        // 31 of 100 along a range up to 10 is 3.1, rounded to 3. The drag then goes on although y
        // = 300 is far off the slider, and x = 280 gives 8.
        MoveTo(231, 10);
        Press();
        MoveTo(280, 300);
        Release();
        Assert.Equal("slid 3 slid 8", Take());
        // The value changes without calling Changed, so no word may appear.
        slider.SetSilently(1);
        Assert.Equal("", Take());

        MoveTo(510, 10);
        Press();
        Release();
        // A second click on the toggle that is on does not switch it off, as the group keeps one
        // on; hence there is no "b False".
        Press();
        Release();
        Assert.Equal("b True", Take());
        Assert.False(a.IsOn);
    }

    [Fact]
    public void A_scroll_view_keeps_its_content_in_sight()
    {
        var view = Make(root, "view", 0, 0, 200, 100, true);
        view.Object.Add<RectMask>();
        var scroll = view.Object.Add<ScrollView>();
        var content = Make(view, "content", 0, 0, 200, 0);
        (content.AnchorMin, content.AnchorMax, content.Pivot) = (new(0, 1), new(1, 1), new(0, 1));
        // The anchors span the view's width, so zero means just as wide as the view. The height
        // comes from the SizeFitter.
        content.SizeDelta = default;
        content.Object.Add<VerticalGroup>();
        content.Object.Add<SizeFitter>().Height = Fit.Preferred;
        scroll.Content = content;
        for (int i = 0; i < 10; i++) Make(content, "row", 0, 0, 200, 50);
        // Ten rows of 50 in a view of 100 leave 400 to scroll. Position 0 is the bottom and 1 the
        // top, and no frame runs between adding the rows and this line.
        scroll.Position = new(0, 0);
        Assert.Equal(400, content.Place.Y, 2);
        scroll.Position = new(0, 1);
        Assert.Equal(0, content.Place.Y, 2);
        MoveTo(50, 50);
        FakeDevices.Scroll(-2);
        Frame();
        // Two steps of the wheel move 60 each.
        Assert.Equal(120, content.Place.Y, 2);
        FakeDevices.Scroll(100);
        Frame();
        Assert.Equal(1, scroll.Position.Y);
        Press();
        MoveTo(50, 35);
        MoveTo(50, 5);
        // Pulled beyond its upper end, the content follows only in part: the pointer has gone 45
        // down, the content 15. After the release it springs back to 0.
        Assert.Equal(-15, content.Place.Y, 2);
        Release();
        Frame(20);
        Assert.Equal(0, content.Place.Y, 2);
    }

    [Fact]
    public void A_combo_box_opens_a_list_and_closes_it_on_a_choice_or_a_click_elsewhere()
    {
        var box = Make(root, "box", 100, 300, 200, 40, true).Object.Add<ComboBox>();
        // The list hangs from the lower left corner of the box. It serves as the pattern for the
        // open list and stays inactive itself.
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
        // The open list starts at y = 300 and its rows are 40 high, so 60 below its top is the
        // second row, with index 1.
        MoveTo(150, 300 - 60);
        Press();
        Release();
        Assert.Equal("chose 1", Take());
        Frame();
        Assert.Null(Scenes.Find("Dropdown List"));
        box.Open();
        Frame();
        // A click far from the list closes it without a choice, so Take must return nothing.
        MoveTo(900, 600);
        Press();
        Release();
        Frame();
        Assert.Equal((false, ""), (box.IsOpen, Take()));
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
        // Lets first-time work such as compiling methods and filling caches happen before the
        // count starts, with the pointer resting on a button.
        Frame(60);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Frame(300);
        // Even one small object in each of the 300 frames would exceed 1000 bytes. The count
        // covers this thread only, so work on other threads does not disturb it.
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 1000);
    }
}
