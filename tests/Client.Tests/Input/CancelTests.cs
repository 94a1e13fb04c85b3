using System.Text.RegularExpressions;
using Everglow.Core;
using Everglow.Engine.Input;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Client.Tests.Input;

/// <summary>Who hears Escape and the controller's right button.</summary>
public sealed partial class CancelTests
{
    readonly Host host = new(HostOptions.Headless);
    readonly List<string> heard = [];

    public CancelTests()
    {
        new SceneObject("Input").Add<GameInput>();
        Frames(2);
    }

    sealed class Thing : Component;

    Thing Open(string name, bool inFront = false)
    {
        var it = new SceneObject(name).Add<Thing>();
        it.OnCancel(() => heard.Add(name), inFront);
        return it;
    }

    void Frames(int count)
    {
        for (; count > 0; count--) host.RunFrame(0.02f);
    }

    /// <summary>Returns who has heard a press.</summary>
    string Press(string control = "escape")
    {
        heard.Clear();
        FakeDevices.Press(control);
        Frames(2);
        FakeDevices.Release(control);
        Frames(1);
        return string.Join(' ', heard);
    }

    [Theory]
    [InlineData("escape")]
    [InlineData("<Gamepad>/buttonEast")]
    public void What_was_opened_last_hears_the_press_alone(string cancel)
    {
        var (list, page) = (Open("list"), Open("page"));
        Frames(1);
        Assert.Equal("page", Press(cancel));
        list.OnCancel(() => heard.Add("list again"));
        Frames(1);
        Assert.Equal("list again", Press(cancel));
        list.Object.IsActive = false;
        Assert.Equal("page", Press(cancel));
        list.Object.IsActive = true;                 // it has not said anything again
        Assert.Equal("page", Press(cancel));
        page.OnCancel(null);
        Assert.Equal("", Press(cancel));
    }

    [Fact]
    public void What_opens_behind_a_question_waits_for_its_end()
    {
        var question = Open("question", true);
        Open("window");
        Frames(1);
        Assert.Equal("question", Press());
        question.Object.DestroyNow();
        Assert.Equal("window", Press());
    }

    [Theory]
    [InlineData("escape")]
    [InlineData("<Gamepad>/buttonEast")]
    public void Typing_ends_before_its_window_closes(string cancel)
    {
        Library.MountGame();
        var canvas = new SceneObject("Canvas").Add<Canvas>();
        var field = Library.Load<Template>("UI/Kit/TextField")!.Instantiate(canvas.Transform).GetBelow<TextInput>()!;
        Open("window");
        GameInput.Instance!.EnableUIMap();
        Frames(2);
        field.Activate();
        Assert.Equal(("", false), (Press(cancel), field.IsEditing));
        Assert.Equal("window", Press(cancel));
    }

    [Fact]
    public void An_open_list_closes_before_its_window_but_after_a_question()
    {
        Library.MountGame();
        var canvas = new SceneObject("Canvas").Add<Canvas>();
        var list = Library.Load<Template>("UI/Kit/DropDown")!.Instantiate(canvas.Transform).GetBelow<ComboBox>()!;
        list.SetOptions(["Short", "Long"]);
        Open("window");
        Frames(2);
        list.Open();
        var question = Open("question", true);
        Frames(1);
        Assert.Equal(("question", true), (Press(), list.IsOpen));
        question.Object.DestroyNow();
        Assert.Equal(("", false), (Press(), list.IsOpen));
        Assert.Equal("window", Press());
    }

    [Fact]
    public void A_press_belongs_to_what_was_open_when_it_began_until_it_ends()
    {
        var film = Open("film");
        Frames(1);
        FakeDevices.Press("escape");
        Thing question = null!;
        host.Post(() => question = Open("question"));
        Frames(3);
        Assert.Equal(("film", true, false), (string.Join(' ', heard), film.HoldsCancel, question.HoldsCancel));
        film.Object.DestroyNow();
        Frames(3);
        Assert.Equal(("film", false), (string.Join(' ', heard), question.HoldsCancel));
        FakeDevices.Release("escape");
        Frames(1);
        Assert.Equal("question", Press());
        Assert.False(question.HoldsCancel);
    }

    [GeneratedRegex(@"Key\.Escape|""buttonEast""|UICancel\w*PressedThisFrame")]
    private static partial Regex Questions();

    [Fact]
    public void Nobody_else_asks_for_the_keys_of_Cancel()
    {
        string client = Path.Combine(Path.GetDirectoryName(Library.MountGame()!)!, "src/Client");
        var others = Directory.GetDirectories(client).Where(static area => Path.GetFileName(area) is not ("Input" or "bin" or "obj"))
            .SelectMany(static area => Directory.GetFiles(area, "*.cs", SearchOption.AllDirectories));
        Assert.DoesNotContain(others, static file => Questions().IsMatch(File.ReadAllText(file)));
    }
}
