using Everglow.Engine.Input;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.Client.Tests.Ui;

/// <summary>A long list in a window, seen through its rows: 480 high, with 80 from one row to the next.</summary>
public sealed class RowListTests
{
    sealed record Thing(int Id, string Name);

    readonly Host host = new(HostOptions.Headless);
    readonly GameInput input;
    readonly RowList list;
    readonly UiRect window;
    readonly List<int> pressed = [];

    public RowListTests()
    {
        Library.MountGame();
        UIGamepadNav.SetFocus(null);
        var canvas = new SceneObject("WindowList").Add<UiRect>();
        canvas.Object.Add<Canvas>().Mode = CanvasMode.Overlay;
        var area = new SceneObject("SafeArea", canvas).Add<UiRect>();
        window = new SceneObject("Window", area).Add<UiRect>();
        window.SizeDelta = new(400, 480);
        window.Object.Add<UIWindow>();
        input = new SceneObject("Input").Add<GameInput>();
        var view = Library.Load<Template>("UI/Kit/ScrollView")!.Instantiate(window, active: false);
        ((UiRect)view.Transform).SizeDelta = new(400, 480);
        list = view.Add<RowList>();
        list.row = Library.Load<Template>("UI/Kit/ItemRow")!;
        view.IsActive = true;
        list.Pressed.Add(pressed.Add);
        Frames(2);
    }

    void Frames(int count)
    {
        for (; count > 0; count--) host.RunFrame(0.02f);
    }

    void Press(string control)
    {
        FakeDevices.Press(control);
        Frames(1);
        FakeDevices.Release(control);
        Frames(1);
    }

    void Show(IEnumerable<int> ids, string again = "") => list.Show([.. ids.Select(id => new Thing(id, $"Thing {id}{again}"))],
        static (row, thing) => row.Find("Name")!.Get<TextLabel>()!.Text = thing.Name, static (a, b) => a.Id == b.Id);

    /// <summary>The visible texts, from the top; a star marks the selected one.</summary>
    List<string> Seen()
    {
        var view = list.Object.Get<ScrollView>()!.Viewport!;
        return [.. from row in list.Object.Get<ScrollView>()!.Content!.Children.Cast<UiRect>()
                   let middle = view.ToLocal(row.ToWorld(row.Area.Center)).Y
                   where row.Object.IsActive && middle > view.Area.Min.Y && middle < view.Area.Max.Y
                   orderby middle descending
                   select row.Object.Find("Name")!.Get<TextLabel>()!.Text + (row.Object.Find("Selected")!.IsActive ? "*" : "")];
    }

    static List<string> Things(int from, int count = 6) => [.. Enumerable.Range(from, count).Select(id => $"Thing {id}")];

    [Fact]
    public void A_thousand_entries_need_only_the_visible_rows()
    {
        Show(Enumerable.Range(0, 1000));
        Assert.Equal(Things(0), Seen());
        list.ScrollTo(500);
        Assert.Equal(Things(495), Seen());
        list.Object.Get<ScrollView>()!.OnScroll(new PointerEvent { Scroll = new(0, -8) });
        Frames(1);
        Assert.Equal(Things(501), Seen());
        list.ScrollTo(999);
        Assert.Equal(Things(994), Seen());
        Assert.InRange(list.Object.Get<ScrollView>()!.Content!.Children.Count, 7, 10);
    }

    [Fact]
    public void The_selected_entry_stays_selected_when_the_entries_change()
    {
        Show(Enumerable.Range(0, 20));
        list.Press(4);
        Show(Enumerable.Range(2, 20), " again");
        Assert.Equal(["Thing 2 again", "Thing 3 again", "Thing 4 again*"], Seen().Take(3));
        Assert.Equal((2, 4), (list.Selected, pressed.Single()));
        Show(Enumerable.Range(5, 3));
        Assert.Equal(-1, list.Selected);
        Assert.Equal(Things(5, 3), Seen());
    }

    [Fact]
    public void A_list_that_gets_shorter_scrolls_to_its_end()
    {
        Show(Enumerable.Range(0, 100));
        list.ScrollTo(99);
        Show(Enumerable.Range(0, 30));
        Assert.Equal(Things(24), Seen());
        Show([]);
        Assert.Empty(Seen());
        Show(Enumerable.Range(0, 30));
        Assert.Equal(Things(0), Seen());
    }

    [Fact]
    public void The_controller_moves_from_row_to_row_and_opens_one()
    {
        Show(Enumerable.Range(0, 30));
        input.EnableUIMap();
        Frames(1);
        Press("<Gamepad>/buttonSouth");
        Assert.Equal((0, 0), (list.Selected, pressed.Count));
        for (int i = 0; i < 7; i++) Press("<Gamepad>/dpad/down");
        Assert.Equal([.. Things(2, 5), "Thing 7*"], Seen());
        Press("<Gamepad>/buttonSouth");
        Assert.Equal([7], pressed);
        for (int i = 0; i < 8; i++) Press("<Gamepad>/dpad/up");
        Assert.Equal(-1, list.Selected);
        Assert.Equal(Things(0), Seen());
    }

    [Fact]
    public void Arrow_keys_move_through_the_list_also_while_the_player_types_into_its_search_field()
    {
        Show(Enumerable.Range(0, 30));
        Press("<Keyboard>/downArrow");
        Assert.Equal(0, list.Selected);
        var field = Library.Load<Template>("UI/Kit/SearchField")!.Instantiate(window).GetBelow<TextInput>()!;
        Frames(2);
        field.Activate();
        Press("<Keyboard>/downArrow");
        Press("<Keyboard>/downArrow");
        Press("<Keyboard>/enter");
        Assert.Equal([2], pressed);
    }
}
