using Everglow.Engine.Input;
using Everglow.Engine.Resources;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Hud;

/// <summary>One press does one thing, whoever else listens to the same key.</summary>
public sealed class OnePressTests : IDisposable
{
    readonly GameRun game = new();

    public void Dispose() => game.Dispose();

    void Press(string control)
    {
        FakeDevices.Press(control);
        game.Frames(2);
        FakeDevices.Release(control);
        game.Frames(4);
    }

    void Show(string window)
    {
        game.Do(() => GameWindows.Show(Library.Load<Template>("UI/" + window)!, true));
        game.Frames(3);
    }

    void Ask(Action? yes = null)
    {
        game.Do(() => UIConfirmation.Ask("Question", "Really?", "Yes", yes, "No"));
        game.Frames(25);
    }

    static string Open => string.Join(' ', new[]
    {
        UIConfirmation.instance != null ? "question" : "",
        GameWindows.Find(Library.Load<Template>("UI/InventoryPreviewFin")!) != null ? "page" : "",
        GameWindows.Find(Library.Load<Template>("UI/Inventory")!) != null ? "list" : "",
        Entity.mainPlayer!.target != null ? "target" : "",
    }.Where(it => it != ""));

    [Theory]
    [InlineData("escape")]
    [InlineData("<Gamepad>/buttonEast")]
    public void Each_press_of_cancel_closes_one_thing_and_the_target_comes_last(string cancel)
    {
        game.Enter();
        var player = Entity.mainPlayer!;
        game.Do(() => player.target = player);
        Show("Inventory");
        Show("InventoryPreviewFin");
        Ask();
        var steps = new List<string> { Open };
        for (int i = 0; i < 3; i++)
        {
            Press(cancel);
            steps.Add(Open);
        }
        Assert.Equal(["question page list target", "page list target", "list target", "target"], steps);
        Press("escape");
        Assert.Equal("", Open);
    }

    [Theory]
    [InlineData("QuickReplyMenu Inventory InventoryPreviewFin", "QuickReplyMenu Inventory, QuickReplyMenu, ")]
    [InlineData("Inventory InventoryPreviewFin QuickReplyMenu", "Inventory InventoryPreviewFin, Inventory, ")]
    [InlineData("Map QuickReplyMenu Map", "Map, ")]
    public void Windows_close_from_the_newest_to_the_oldest(string opened, string left)
    {
        game.Enter();
        foreach (string window in opened.Split(' ')) Show(window);
        var steps = new List<string>();
        do
        {
            Press("escape");
            steps.Add(string.Join(' ', opened.Split(' ').Distinct()
                .Where(static it => GameWindows.Find(Library.Load<Template>("UI/" + it)!) != null)));
        } while (steps[^1] != "" && steps.Count < 9);
        Assert.Equal(left, string.Join(", ", steps));
    }

    [Fact]
    public void The_next_visit_begins_with_nothing_open()
    {
        game.Enter();
        Show("Inventory");
        Ask();
        game.Do(static () => Game.Instance!.Logout());
        game.Until(static () => GameRun.State == "Login", "the way out");
        game.Enter();
        Assert.Null(Cancel.Hearer);
    }

    [Theory]
    [InlineData("leftArrow", false)]                 // chooses an answer
    [InlineData("a", true)]
    public void A_key_that_chooses_an_answer_does_not_move_the_hero(string key, bool walks)
    {
        game.Enter();
        var player = Entity.mainPlayer!;
        Ask();
        var from = player.eGO!.Transform.Position;
        FakeDevices.Press(key);
        game.Frames(10);
        FakeDevices.Release(key);
        game.Frames(2);
        Assert.Equal(walks, player.eGO!.Transform.Position != from);
    }

    [Fact]
    public void Enter_answers_a_question_or_opens_the_chat_but_not_both()
    {
        game.Enter();
        int answers = 0;
        Ask(() => answers++);
        Press("enter");
        Assert.Equal((1, false), (answers, TextInput.Active != null));
        Press("enter");
        Assert.Equal((1, true), (answers, TextInput.Active != null));
        Press("enter");
        Assert.Null(TextInput.Active);
    }
}
