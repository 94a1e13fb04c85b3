using Everglow.Core;
using Everglow.Engine.Animation;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Settings;
using Everglow.Toolbox;

namespace Everglow.Client.Tests.Toolbox;

/// <summary>Components for templates of other archives; nothing else of the game would notice a fault in them.</summary>
public sealed class ToolboxTests : IDisposable
{
    readonly GameRun game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void An_open_window_follows_the_scale_that_the_player_chooses()
    {
        var scaler = new SceneObject("window").Add<CanvasScaler>();
        scaler.Reference = new(1920, 1080);
        scaler.Object.Add<UIGetWindowScale>();
        SettingsManager.WindowScale.Set(1, false, false, true);
        Assert.Equal(new(1920, 937.5f), scaler.Reference);
        SettingsManager.WindowScale.Set(0, false, false, true);
        Assert.Equal(new(1920, 1875), scaler.Reference);
        SettingsManager.WindowScale.ResetToDefault(false, false, true);
    }

    [Fact]
    public void A_message_names_the_items_that_it_gives()
    {
        game.Enter("Rowan");
        var box = new SceneObject("box").Add<UIItemRewardMessageBox>();
        (box.itemPrefab, box.itemsContainer) = (Library.Load<Template>("UI/Story/RewardRow"), box.Transform);
        box.SpawnItems([new Item { Name = "Lantern" }, new Item { Name = "Ember", Quantity = 3 }]);
        Assert.Equal(["Lantern", "Ember x3"], box.Transform.Children.Select(static row => row.Object.Find("Name")!.Get<TextLabel>()!.Text));
    }

    [Fact]
    public void A_curve_leads_its_object_to_the_end_and_begins_again()
    {
        var it = new SceneObject("mover").Add<CurveEditorMovement>();
        (it.destinationPosition, it.myAnimationCurve) = (new(10, 0, 0), Curve.Linear);
        game.Frames(50);
        Assert.Equal(5, it.Transform.Position.X, 0.3f);
        game.Frames(75);
        Assert.Equal(2.5f, it.Transform.Position.X, 0.3f);
    }

    [Theory]
    [InlineData("/whisper Marla", 0x8000FF)]
    [InlineData("/join house", 0xB8860B)]
    [InlineData("/", 0)]
    public void The_colour_of_a_typed_line_tells_its_command(string text, int colour)
    {
        var field = Library.Load<Template>("UI/Tools/Field")!.Instantiate(null).Get<TextInput>()!;
        var holder = new SceneObject("line") { IsActive = false };
        holder.Add<InputFieldTest>().myInputField = field;
        holder.IsActive = true;
        field.Text = text;
        Assert.Equal(colour, Util.ColorToInt(field.Label!.Color));
    }

    [Fact]
    public void An_animation_is_led_from_event_to_event()
    {
        var clip = new Clip("Bow", 4) { Calls = [new(1, "SpecialEventAction.DoSpecialEvent", ""), new(3, "SpecialEventAction.DoSpecialEvent", "")] };
        var it = new SceneObject("actor");
        var animator = it.Add<Animator>();
        animator.Set = new("Actor", new AnimatorState("Bow", clip));
        var (named, other) = (it.Add<SpecialEventActionCommand>(), it.Add<SpecialEventActionCommand>());
        var action = it.Add<SpecialEventAction>();
        (named.commandName, action.actionName, action.Commands) = ("bow", "bow", [named, other]);
        int bows = 0;
        named.Events.Add(() => bows++);
        other.Events.Add(static () => Assert.Fail("another name"));
        var controller = it.Add<Dialogger_CinemaController>();
        game.Frames(60);
        Assert.Equal(1, bows);
        controller.PauseAnimation();
        foreach (var (index, share) in ((int, float)[])[(1, 0.75f), (5, 0.75f), (-1, 0.25f)])
        {
            controller.GoToEvent(index);
            game.Frames(3);
            Assert.Equal(share, animator.Current.Share, 0.01f);
        }
    }
}
