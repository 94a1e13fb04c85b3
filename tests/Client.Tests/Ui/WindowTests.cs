using Everglow.Core;
using Everglow.Engine.Input;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Hud;
using Everglow.Input;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Ui;

/// <summary>Windows, the dialog popup below them, and the controller.</summary>
public sealed class WindowTests
{
    readonly Host host = new(HostOptions.Headless);
    readonly UiRect ground;
    readonly SceneObject area;
    readonly GameInput input;

    public WindowTests()
    {
        ground = new SceneObject("WindowList").Add<UiRect>();
        ground.Object.Add<Canvas>().Mode = CanvasMode.Overlay;
        area = Rect("SafeArea", ground, 1200);
        ground.Object.Add<WindowList>();
        input = new SceneObject("Input").Add<GameInput>();
        Frames(2);
    }

    sealed class CentredWindow : UIWindow
    {
        public override bool CentreOnScreen => true;
    }

    /// <summary>Asks a question on the key press that would also answer it with yes.</summary>
    [RunOrder(-500)]
    sealed class Opener : Component
    {
        public Action? Opened;

        protected override void OnUpdate()
        {
            if (!Devices.Keyboard[Key.E].WentDown) return;
            Opened?.Invoke();
            Object.Destroy();
        }
    }

    static SceneObject Rect(string name, Transform parent, float width)
    {
        var rect = new SceneObject(name, parent).Add<UiRect>();
        rect.SizeDelta = new(width, 100);
        return rect.Object;
    }

    void Frames(int count)
    {
        for (; count > 0; count--) host.RunFrame(0.02f);
    }

    void Press(string control)
    {
        FakeDevices.Press("<Gamepad>/" + control);
        Frames(1);
        FakeDevices.Release("<Gamepad>/" + control);
        Frames(1);
    }

    SceneObject Open<T>() where T : UIWindow, new()
    {
        var window = Rect("Window", ground, 300);
        window.Add<T>();
        Frames(2);
        return window;
    }

    [Fact]
    public void A_dialog_popup_is_shown_again_when_the_last_window_over_it_closes()
    {
        var popup = Rect("ApopScreen(Clone)", area.Transform, 400);
        popup.Add<Apop>();
        Frames(2);
        bool IsSeen() => popup.Get<CanvasGroup>() is not { Alpha: 0 };

        Open<CentredWindow>();
        Assert.True(IsSeen());
        var (first, second) = (Open<UIWindow>(), Open<UIWindow>());
        Assert.False(IsSeen());
        Assert.Equal(area.Transform, first.Transform.Parent);
        first.Destroy();
        Frames(2);
        Assert.False(IsSeen());
        second.IsActive = false;
        Assert.True(IsSeen());
    }

    [Theory]
    [InlineData("Inventory InventoryPreviewFin", "Inventory InventoryPreviewFin")]
    [InlineData("Inventory InventoryPreviewFin PatternPreview", "Inventory PatternPreview")]
    [InlineData("Inventory InventoryPreviewFin Shop", "Shop")]
    [InlineData("Inventory InventoryLoot InventoryPreviewFin", "Inventory InventoryLoot InventoryPreviewFin")]
    [InlineData("InventoryLoot Inventory", "InventoryLoot Inventory")]
    [InlineData("Inventory InventoryLoot Shop", "Shop")]
    [InlineData("Inventory InventoryLoot InventoryPreviewFin Map", "Map")]
    [InlineData("Map Quests Map", "Map")]
    public void A_window_replaces_others_and_a_list_stays_beside_its_selected_entry(string opened, string left)
    {
        foreach (string name in opened.Split(' '))
        {
            var kind = Library.Load<Template>("UI/" + name)!;
            Assert.Same(GameWindows.Show(kind, true), GameWindows.Find(kind));
            Frames(2);
        }
        Assert.Equal(left, string.Join(' ', area.Transform.Children.Select(static window => window.Object.Name.Replace("(Clone)", ""))));
    }

    [Fact]
    public void The_window_of_a_selected_entry_closes_before_its_list_and_with_it()
    {
        SceneObject Show(string name) => GameWindows.Show(Library.Load<Template>("UI/" + name)!, true)!;
        var (list, chosen) = (Show("Inventory"), Show("InventoryPreviewFin"));
        Frames(2);
        GameWindows.CloseChosen();
        Frames(2);
        Assert.Equal((true, false), (list.IsAlive(), chosen.IsAlive()));
        chosen = Show("InventoryPreviewFin");
        Frames(2);
        GameWindows.Close(list);
        Frames(20);                                // it slides away
        Assert.Equal((false, false), (list.IsAlive(), chosen.IsAlive()));
    }

    [Theory]
    [InlineData(1, 300, 450)]      // alone in the middle
    [InlineData(2, 300, 850)]      // alone against the right margin
    [InlineData(1, 1150, 25)]      // too wide for the margins: in the middle
    public void A_single_panel_is_placed_by_its_column(int column, float width, float left)
    {
        var band = Band(out _);
        var panel = Panel(band, width, column);
        Frames(3);
        Assert.Equal(left, LeftEdge(panel), 1f);
    }

    [Fact]
    public void The_first_panel_keeps_its_place_when_another_closes()
    {
        var band = Band(out var group);
        SceneObject[] panels = [Panel(band, 200, 1), Panel(band, 200, 1), Panel(band, 200, 1)];
        Frames(3);
        float before = LeftEdge(panels[0]);
        panels[1].DestroyNow();
        Frames(3);
        Assert.Equal(before, LeftEdge(panels[0]), 1f);
        Assert.Equal(before + 200 + group.Spacing, LeftEdge(panels[2]), 1f);
    }

    SceneObject Band(out HorizontalGroup group)
    {
        var band = Rect("WindowBand", area.Transform, 1200);
        group = band.Add<HorizontalGroup>();
        (group.Align, group.Spacing) = (Align.Top, 85);
        band.Add<WindowBandAlign>();
        return band;
    }

    static SceneObject Panel(SceneObject band, float width, int column)
    {
        var panel = Rect("Panel", band.Transform, width);
        panel.Add<UIApopListManager>().panelPosition = column;
        return panel;
    }

    /// <summary>Relative to the left end of the band.</summary>
    static float LeftEdge(SceneObject panel)
    {
        var (rect, band) = ((UiRect)panel.Transform, (UiRect)panel.Transform.Parent!);
        return rect.Position.X + rect.Area.Min.X - band.Area.Min.X;
    }

    Button Button(Transform parent, float x, float y)
    {
        var it = Rect("Button", parent, 4);
        ((UiRect)it.Transform).Place = new(x, y);
        it.Add<Image>();
        return it.Add<Button>();
    }

    [Fact]
    public void The_controller_skips_disabled_buttons_and_wraps_around()
    {
        var row = Rect("Row", area.Transform, 400);
        Button[] buttons =
        [
            Button(row.Transform, 0, 0), Button(row.Transform, 10, 0), Button(row.Transform, 20, 0), Button(row.Transform, 30, 0)
        ];
        buttons[1].Interactable = false;
        int pressed = -1;
        for (int i = 0; i < buttons.Length; i++)
        {
            int at = i;
            buttons[i].Clicked.Add(() => pressed = at);
        }
        row.IsActive = false;
        var nav = row.Add<UIGamepadNav>();
        (nav.windowMode, nav.buttons) = (true, buttons);
        row.IsActive = true;
        input.EnableUIMap();
        Frames(3);
        var visited = new List<int> { nav.CurrentIndex };
        for (int i = 0; i < 3; i++)
        {
            Press("dpad/right");
            visited.Add(nav.CurrentIndex);
        }
        Assert.Equal([0, 2, 3, 0], visited);
        Press("dpad/left");
        Press("buttonSouth");
        Assert.Equal(3, pressed);
    }

    [Fact]
    public void The_controller_prefers_buttons_straight_ahead()
    {
        var page = Rect("Page", area.Transform, 400);
        var (start, ahead, aside) = (Button(page.Transform, 0, 0), Button(page.Transform, 10, 1), Button(page.Transform, 8, 6));
        page.IsActive = false;
        var nav = page.Add<UIGamepadNav>();
        (nav.windowMode, nav.spatial, nav.dpadInSpatial, nav.defaultSelection) = (true, true, true, start.Object);
        page.IsActive = true;
        input.EnableUIMap();
        Frames(3);
        Assert.Same(start, nav.SpatialSelection);
        Press("dpad/right");
        Assert.Same(ahead, nav.SpatialSelection);
        Press("dpad/up");
        Assert.Same(aside, nav.SpatialSelection);
    }

    /// <summary>Chooses its first button as it opens, like the menu of the chat.</summary>
    sealed class Menu : Component
    {
        protected override void OnEnabled() => Object.Get<UIGamepadNav>()!.SetButtons([Object.GetBelow<Button>(true)], true);
    }

    [Fact]
    public void A_menu_shows_a_controller_where_it_is_each_time_it_opens()
    {
        var page = Rect("Page", area.Transform, 400);
        var first = Button(page.Transform, 0, 0);
        page.IsActive = false;
        var nav = page.Add<UIGamepadNav>();
        (nav.windowMode, nav.spatial) = (true, true);
        page.Add<Menu>();
        input.EnableUIMap();
        Press("dpad/up");
        for (int i = 0; i < 2; i++)
        {
            page.IsActive = true;
            Frames(3);
            Assert.Equal((i, ControlState.Highlighted), (i, first.State));
            page.IsActive = false;
            Frames(2);
        }
    }

    [Fact]
    public void A_question_over_a_window_is_answered_by_the_controller_once_it_was_seen_which_then_returns_to_the_window()
    {
        MakeOverlays();
        Open<UIWindow>();
        input.EnableUIMap();
        string answer = "";
        UIConfirmation.Ask("Question", "Really?", "Yes", () => answer += "yes", "No", () => answer += "no");
        Assert.True(input.IsPlayerMapActive && input.IsUIMapActive);
        Frames(2);
        Press("buttonSouth");                   // meant for the window
        Assert.Equal("", answer);
        Frames(25);
        Press("dpad/right");
        Press("buttonSouth");
        Frames(2);
        Assert.Equal("no", answer);
        Assert.Equal((false, true, false), (input.IsPlayerMapActive, input.IsUIMapActive, UIConfirmation.instance.IsAlive()));
    }

    void MakeOverlays()
    {
        Overlays.Make();
        Frames(2);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_question_that_closes_without_an_answer_gives_the_input_back(bool isWindowOpen)
    {
        MakeOverlays();
        if (isWindowOpen) Open<UIWindow>();
        string answer = "";
        UIConfirmation.Ask("Summons", "Travel to them?", "Yes", null, "No", () => answer += "no");
        Frames(2);
        UIManager.Exit();
        Frames(2);
        Assert.Equal(("no", !isWindowOpen, isWindowOpen), (answer, input.IsPlayerMapActive, input.IsUIMapActive));
    }

    [Fact]
    public void The_key_that_takes_the_input_back_from_a_window_also_does_its_own_action()
    {
        input.EnableUIMap();
        Frames(2);
        int jumps = 0;
        input.inputActions.Player.Get("Jump")!.Performed.Add(() => jumps++);
        FakeDevices.Press("<Keyboard>/space");
        Frames(3);
        FakeDevices.Release("<Keyboard>/space");
        Frames(2);
        Assert.Equal((1, true), (jumps, input.IsPlayerMapActive));
    }

    [Fact]
    public void A_long_question_fits_into_its_box()
    {
        MakeOverlays();
        string text = string.Concat(Enumerable.Repeat("She looks at you for rather a long time. ", 14));
        UIConfirmation.Ask("Marla", text, "Yes", null, "No");
        Frames(4);
        var label = UIConfirmation.instance!.textMessage;
        Assert.True(label.Rect.Size.Y + 1 >= label.Measure(label.Rect.Size.X).Y,
            $"{label.Rect.Size.Y} for {label.Measure(label.Rect.Size.X).Y}");
        Assert.True(label.Rect.Size.Y > 200);
    }

    [Fact]
    public void A_long_notice_fits_into_its_box()
    {
        Library.Load<Template>("UI/Notice")!.Instantiate(ground);
        Frames(2);
        UINotify.Show(string.Concat(Enumerable.Repeat("The server goes home for tonight. ", 12)));
        Frames(4);
        var label = UINotify.messageText!;
        Assert.True(label.Rect.Size.Y + 1 >= label.Measure(label.Rect.Size.X).Y,
            $"{label.Rect.Size.Y} for {label.Measure(label.Rect.Size.X).Y}");
    }

    [Theory]
    [InlineData(2150, 1209, 1.54f)]
    [InlineData(2150, 1612, 1.6f)]          // a tablet
    [InlineData(1720, 968, 0.74f)]          // a larger interface
    public void A_phones_chat_leaves_space_for_the_thumbs(float width, float height, float scale)
    {
        var canvas = new SceneObject("Canvas");
        var screen = canvas.Add<UiRect>();
        canvas.Add<Canvas>().Mode = CanvasMode.World;
        screen.SizeDelta = new(width, height);
        var chat = Library.Load<Template>("UI/UIChatMobile")!.Instantiate(canvas.Transform);
        Frames(3);
        Assert.Equal(scale, chat.Transform.Scale.X, 0.01f);
    }

    [Fact]
    public void A_question_is_declined_once_by_the_next_one_and_not_answered_by_the_press_that_opened_it()
    {
        MakeOverlays();
        string answers = "";
        void Ask(string name) =>
            UIConfirmation.Ask("Question", name, "Yes", () => answers += name + "+", "No", () => answers += name + "-");

        new SceneObject("Door").Add<Opener>().Opened = () => Ask("a");
        FakeDevices.Press("<Keyboard>/e");
        Frames(2);
        Assert.Equal(("", true), (answers, UIConfirmation.instance.IsAlive()));
        FakeDevices.Release("<Keyboard>/e");
        Ask("b");
        Frames(25);
        Assert.Equal("a-", answers);
        FakeDevices.Press("<Keyboard>/e");
        Frames(3);
        Assert.Equal("a-b+", answers);
    }

    [Fact]
    public void The_popup_closes_while_the_screen_is_black()
    {
        var popup = Rect("ApopScreen(Clone)", area.Transform, 400);
        popup.Add<Apop>();
        var black = Library.Load<Template>("UI/BlackScreen")!.Instantiate(ground);
        var fader = ground.Object.Add<UIFader>();
        fader.Faders = [black.Get<Everglow.Engine.Animation.Animator>()!, black.Get<Everglow.Engine.Animation.Animator>()!];
        Frames(2);
        fader.FadeToThenFromBlack(10, 1, "closeApop");
        Frames(20);
        Assert.Equal((true, true), (popup.IsAlive(), black.Find("Shade")!.IsActive));
        Frames(8);
        Assert.Equal((false, "FadeFromBlack"), (popup.IsAlive(), fader.lastFadeWas[1]));
        Frames(10);
        Assert.False(black.Find("Shade")!.IsActive);
    }
}
