/*
 * Feeds fake mouse, wheel and finger input to interface objects and checks which of them hear
 * which events, and in what order. The listeners Ear, Hand and Picker write "object.event" into
 * the list said, inherited from UiPage, and a test compares the words gathered since its last
 * Take. Input given to FakeDevices is acted on when a frame runs, so the order of moves, presses
 * and frames matters. Other tests skip the events and ask UiEvents.HitTest through Under,
 * comparing the names of the hit objects from front to back.
 */
using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Engine.Tests;

public sealed class UiPointerTests : UiPage
{
    /// <summary>
    /// Said starts as null, so it has to be assigned right after Add, before a frame can deliver an
    /// event; otherwise Say throws.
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
            // The count is part of the word, so a quick second click reads "click2" and can be
            // told from a fresh "click1".
            Say("click" + e.Clicks);
            // Runs after the word is noted, so the callback may destroy this object without losing
            // the word or its name.
            OnClick?.Invoke();
        }
    }

    /// <summary>
    /// Hears both sides of a drag, so one object can be source and target: a list dragged within
    /// its own area gets "drop" and then "end".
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

    [Fact]
    public void The_pointer_enters_from_outside_in_and_clicks_what_it_pressed()
    {
        var list = Make(root, "list", 0, 0, 300, 300, true);
        list.Object.Add<Ear>().Said = said;
        // The button gets no Hand, so "prepare" passes it by and reaches its parent, while "down"
        // stays with the button's own Ear.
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
        // Press and release fall into the same frame. Both must still be heard, in order, and
        // count as the second click.
        FakeDevices.Press("<Mouse>/leftButton");
        FakeDevices.Release("<Mouse>/leftButton");
        Frame();
        Assert.Equal("button.down list.prepare button.up button.click2", Take());

        // Dragging far enough scrolls the list instead and cancels the press.
        Press();
        // Five pixels are too few to begin a drag; the next twenty are enough. As the list takes
        // over, the button gets its "up" at once, before "list.drag", and no click follows on
        // release.
        MoveTo(125, 120);
        MoveTo(125, 140);
        Release();
        Assert.Equal("button.down list.prepare list.begin button.up list.drag list.drop list.end", Take());
        // Nor is it a click on the list.
        MoveTo(20, 20);
        Take();
        Press();
        // Here the pressed and the dragged object are the same, so "up" waits for the release
        // instead of following "begin".
        MoveTo(20, 40);
        Release();
        Assert.Equal("list.down list.prepare list.begin list.drag list.up list.drop list.end", Take());

        // A click may destroy its own row, without errors in the other rows.
        MoveTo(120, 120);
        ear.OnClick = () => button.Object.DestroyNow();
        Press();
        Release();
        MoveTo(130, 130);
        // Drops the words of the click and of the move, so that only leaving the list is compared.
        // The destroyed button must not add an "exit" of its own.
        Take();
        MoveTo(900, 500);
        Assert.Equal("list.exit", Take());
    }

    [Fact]
    public void A_page_opens_only_for_a_press_and_one_for_each()
    {
        var button = Make(root, "button", 0, 0, 100, 100, true).Object.Add<Button>();
        var twice = new Action(() =>
        {
            Desktop.Open("https://example.com/a");
            Desktop.Open("https://example.com/b");
        });
        // Each click tries to open two pages, and only the first may open: the mouse click and the
        // finger tap give "a" once each, and "b" never appears.
        button.Clicked.Add(twice);
        Desktop.Opened.Add(said.Add);
        MoveTo(50, 50);
        Press();
        // Whatever else happens in the same frames is not what the player has pressed for.
        host.Post(twice);
        Frame();
        host.Post(twice);
        Release();
        FakeDevices.Touch(1, new(50, 50), true);
        Frame();
        FakeDevices.Touch(1, new(50, 50), false);
        Frame();
        // Neither a click made by code nor a submit event follows a press, so both leave the list
        // of opened pages as it is.
        button.Click();
        UiEvents.Send<ISubmit>(button.Object, new());
        // Desktop.Opened is reached through the type and outlives this test, so the listener goes
        // before the assertion, which may throw. Naming said.Add again gives a delegate equal to
        // the first.
        Desktop.Opened.Remove(said.Add);
        Assert.Equal("https://example.com/a https://example.com/a", Take());
    }

    [Theory]
    [InlineData(0, null)]
    [InlineData(3, "xdg-open ends with 3")]
    public void A_browser_that_does_not_open_is_noticed(int code, string? fault)
    {
        // On other systems the test passes without checking anything.
        if (!OperatingSystem.IsLinux()) return;
        string folder = Directory.CreateTempSubdirectory().FullName, path = Environment.GetEnvironmentVariable("PATH")!;
        string starter = Path.Combine(folder, "xdg-open");
        File.WriteAllText(starter, $"#!/bin/sh\n[ \"$1\" = 'https://example.com/?a=$b&c' ] && exit {code}\nexit 9\n");
        File.SetUnixFileMode(starter, UnixFileMode.UserRead | UnixFileMode.UserExecute);
        // The folder goes in front of the old PATH so that this script is found first. The
        // variable belongs to the whole process, which is why the finally block restores it.
        Environment.SetEnvironmentVariable("PATH", $"{folder}:{path}");
        try { Assert.Equal(fault, Desktop.StartBrowser("https://example.com/?a=$b&c")); }
        finally
        {
            Environment.SetEnvironmentVariable("PATH", path);
            Directory.Delete(folder, true);
        }
    }

    sealed class Picker : Component, ISelect, IDeselect, IScroll
    {
        public List<string> Said = null!;
        void Say(string what) => Said.Add($"{Object.Name}.{what}");
        public void OnSelect(PointerEvent e) => Say("select");
        public void OnDeselect(PointerEvent e) => Say("deselect");
        public void OnScroll(PointerEvent e) => Say("scroll" + e.Scroll.Y);
    }

    /// <summary>
    /// Adds a listener and connects it to said in one step. Only the three types tested here are
    /// connected; a new listener type needs its own line, or its Said stays null.
    /// </summary>
    T Listen<T>(UiRect rect) where T : Component, new()
    {
        var it = rect.Object.Add<T>();
        if (it is Ear ear) ear.Said = said;
        if (it is Hand hand) hand.Said = said;
        if (it is Picker picker) picker.Said = said;
        return it;
    }

    [Fact]
    public void A_dragged_object_is_dropped_on_the_one_below_the_pointer()
    {
        var bag = Make(root, "bag", 0, 0, 100, 100, true);
        Listen<Hand>(bag);
        var item = Make(bag, "item", 10, 10, 50, 50, true);
        Listen<Ear>(item);
        // The bag around the item has a Hand as well but says nothing: the innermost object that
        // handles drags takes them alone.
        Listen<Hand>(item);
        var slot = Make(root, "slot", 300, 0, 100, 100, true);
        Listen<Hand>(slot);
        MoveTo(20, 20);
        Press();
        MoveTo(25, 20);
        MoveTo(320, 20);
        // The pointer rests during this frame, and no second "drag" is expected, so only movement
        // sends one.
        Frame();
        Release();
        Assert.Equal("item.enter item.down item.prepare item.exit item.begin item.drag item.up slot.drop item.end", Take());

        // An object that is destroyed while it is dragged gets neither OnDrop nor OnDragEnd.
        MoveTo(20, 20);
        Press();
        MoveTo(40, 20);
        Take();
        // Switching the object off is enough to end the drag. The slot then hears no "drop"
        // either, although the pointer is released over it.
        item.Object.IsActive = false;
        MoveTo(320, 20);
        Release();
        Assert.Equal("", Take());
    }

    [Fact]
    public void Only_visible_graphics_that_accept_the_pointer_are_hit()
    {
        var back = Make(root, "back", 0, 0, 200, 200, true);
        var mask = Make(root, "mask", 0, 0, 50, 50);
        mask.Object.Add<RectMask>();
        Make(mask, "masked", 0, 0, 200, 200, true);
        var group = Make(root, "group", 0, 0, 200, 200);
        // Takes "free" out of the hits, whereas "own" ignores its parent groups and is hit as soon
        // as it is active.
        group.Object.Add<CanvasGroup>().BlocksPointer = false;
        Make(group, "free", 0, 0, 200, 200, true);
        var own = Make(group, "own", 0, 0, 200, 200, true);
        own.Object.Add<CanvasGroup>().IgnoreParents = true;
        own.Object.IsActive = false;
        var top = Make(back, "top", 0, 0, 200, 200, true);
        var canvas = top.Object.Add<Canvas>();
        (canvas.OwnOrder, canvas.Order) = (true, 5);
        Assert.Equal("top masked back", Under(20, 20));
        // The mask covers only 50 by 50, so "masked" is not hit here although its own rectangle
        // reaches to 200.
        Assert.Equal("top back", Under(100, 100));
        own.Object.IsActive = true;
        canvas.TakesPointer = false;
        Assert.Equal("own back", Under(100, 100));
        // TakesPointer still counts when the canvas gives up its own order: "top" remains out of
        // the hits.
        canvas.OwnOrder = false;
        Assert.Equal("own back", Under(100, 100));
        Assert.Equal("", Under(300, 100));
    }

    [Fact]
    public void A_control_that_cannot_be_used_takes_no_keys()
    {
        var button = Make(root, "button", 0, 0, 100, 100, true).Object.Add<Button>();
        MoveTo(20, 20);
        Press();
        Release();
        Assert.Equal(button.Object, UiEvents.Selected);
        button.Interactable = false;
        // Pressing the button while it is disabled clears the selection that the first press made.
        Press();
        Release();
        Assert.Null(UiEvents.Selected);
    }

    static string Under(float x, float y)
    {
        var hits = new List<UiHit>();
        UiEvents.HitTest(new(x, y), hits);
        return string.Join(" ", hits.Select(hit => hit.Object.Name));
    }

    /// <summary>
    /// Makes a canvas with one solid square of 400 in its corner. Without a camera the squares
    /// overlap, so at (100, 100) order alone decides.
    /// </summary>
    UiRect Ground(string name, Transform? parent, int order, Camera? camera = null)
    {
        var canvas = new SceneObject(name + "Canvas", parent).Add<Canvas>();
        (canvas.Mode, canvas.Camera, canvas.Order) = (camera == null ? CanvasMode.Overlay : CanvasMode.Camera, camera, order);
        return Make(canvas.Rect, name, 0, 0, 400, 400, true);
    }

    static SortingGroup Group(string name, Transform? parent, int order)
    {
        var group = new SceneObject(name, parent).Add<SortingGroup>();
        group.Order = order;
        return group;
    }

    [Fact]
    public void The_graphic_drawn_last_is_hit_first_also_in_groups()
    {
        var outer = Group("outer", null, 1);
        // An order counts only among neighbours in the same group. Outside stand above 5, outer 1
        // and below 0; within outer stand low 99, inner 3 and shallow 2. So "deep" comes before
        // "shallow" despite its -50.
        Ground("deep", Group("inner", outer.Transform, 3).Transform, -50);
        Ground("shallow", outer.Transform, 2);
        Ground("low", outer.Transform, 99).Object.Layer = 0;
        Ground("above", null, 5);
        Ground("below", null, 0);
        Assert.Equal("above low deep shallow below", Under(100, 100));
    }

    [Fact]
    public void The_pointer_hits_the_interface_of_a_camera_only_inside_its_image()
    {
        var game = new SceneObject("game").Add<Camera>();
        var stage = new SceneObject("stage").Add<Camera>();
        var preview = new SceneObject("preview").Add<Camera>();
        // This camera draws into a texture and not onto the screen, so "hidden" is never hit, even
        // with order 99.
        preview.Target = new(400, 400, false);
        // The right half and lower half of a 1280 by 720 screen: x from 640 to 1280, y from 0 to
        // 360. Thus (740, 100) is 100 from both edges of the image, and (740, 400) lies above it.
        stage.Part = new(0.5f, 0, 0.5f, 0.5f);
        Ground("window", null, 9, game);
        var box = Ground("box", null, 0, stage);
        Ground("hidden", null, 99, preview);
        Assert.Equal("window", Under(100, 100));
        Assert.Equal("box", Under(740, 100));
        Assert.Equal("", Under(740, 400));

        Assert.Equal(new(640, 360), box.RootCanvas!.Rect.Size);
        Assert.True(box.ScreenToLocal(new(740, 100), out var local));
        // Subtracting Area.Min measures from the lower left corner of the box, wherever its pivot
        // is.
        Assert.InRange(Vector2.Distance(local - box.Area.Min, new(100, 100)), 0, 0.1f);
        Assert.InRange(Vector2.Distance(new(960, 180),
            new(stage.WorldToScreen(stage.Transform.WorldPosition).X, stage.WorldToScreen(stage.Transform.WorldPosition).Y)), 0, 0.1f);
    }

    [Fact]
    public void Mouse_buttons_wheel_and_fingers_work_independently()
    {
        var list = Make(root, "list", 0, 0, 300, 300, true);
        Listen<Picker>(list);
        var button = Make(list, "button", 100, 100, 100, 50, true);
        button.Object.Add<Button>().Clicked.Add(() => said.Add("clicked"));
        Listen<Picker>(button);
        MoveTo(120, 120);
        FakeDevices.Press("<Mouse>/rightButton");
        Frame();
        FakeDevices.Release("<Mouse>/rightButton");
        Frame();
        // The right button selects but does not click.
        Assert.Equal("button.select", Take());
        FakeDevices.Scroll(-2);
        Frame();
        Assert.Equal("button.scroll-2", Take());
        FakeDevices.Touch(0, new(10, 10), true);
        Frame();
        FakeDevices.Touch(0, new(10, 10), false);
        Frame();
        // The list has a Picker too, yet a touch on it brings no "list.select"; it only takes the
        // selection from the button.
        Assert.Equal("button.deselect", Take());
        FakeDevices.Touch(0, new(120, 120), true);
        FakeDevices.Touch(0, new(120, 120), false);
        Frame();
        Assert.Equal("button.select clicked", Take());
        // Beside it, a finger still means the button; a mouse does not, nor does a finger farther away.
        foreach (int x in (int[])[90, 40])
        {
            // At 90 the finger is 10 beside the button's left edge and still clicks it; at 40 it
            // is 60 away and only deselects.
            FakeDevices.Touch(0, new(x, 120), true);
            FakeDevices.Touch(0, new(x, 120), false);
            Frame();
        }
        Assert.Equal("clicked button.deselect", Take());
        MoveTo(90, 120);
        Press();
        Release();
        Assert.Equal("", Take());

        // Code can send the same events itself.
        var e = new PointerEvent();
        Assert.Equal(button.Object, UiEvents.SendUp<IPointerClick>(button.Object, e));
        // Send returns false because the list itself has nothing that takes clicks.
        Assert.False(UiEvents.Send<IPointerClick>(list.Object, e));
        Assert.Equal("clicked", Take());
    }
}
