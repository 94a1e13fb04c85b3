using System.Numerics;
using Everglow.Core;
using Everglow.Engine.Input;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.World;

/// <summary>The on-screen joystick, the controller's pointer, and the choice of an NPC.</summary>
public sealed class PointerTests
{
    readonly Host host = new(HostOptions.Headless with { Width = 1920, Height = 1080 });

    void Frames(int count, float seconds = 0.02f)
    {
        for (; count > 0; count--) host.RunFrame(seconds);
    }

    JoystickScript Stick(Action<JoystickScript>? change = null)
    {
        var ground = new SceneObject("Ground").Add<UiRect>();
        ground.Object.Add<Canvas>().Mode = CanvasMode.Overlay;
        var stick = Library.Load<Template>("UI/Joystick")!.Instantiate(ground).GetBelow<JoystickScript>()!;
        change?.Invoke(stick);
        Frames(2);
        return stick;
    }

    static Vector2 Centre(JoystickScript stick) => stick.Transform.ToWorld(((UiRect)stick.Transform).Area.Center);
    static float Radius(JoystickScript stick) => ((UiRect)stick.Transform.Children[0]).Size.X / 2;

    void Drag(JoystickScript stick, Vector2 shares)
    {
        var centre = Centre(stick);
        FakeDevices.Touch(1, centre, true);
        Frames(1);
        // A finger has to move some distance before it drags.
        FakeDevices.Touch(1, centre + new Vector2(0, 30), true);
        Frames(1);
        FakeDevices.Touch(1, centre + shares * Radius(stick), true);
        Frames(1);
    }

    [Theory]
    [InlineData(0.19f, 0, 0, 0, 0)]
    [InlineData(0.6f, 0, 0, 0.5f, 0)]
    [InlineData(0, -1, 0, 0, -1)]
    [InlineData(3, 4, 0, 0.6f, 0.8f)]
    [InlineData(0.87f, 0.5f, 4, 1, 0)]
    [InlineData(0.64f, 0.77f, 4, 0, 1)]
    public void The_joystick_points_where_the_finger_drags_it(float x, float y, int directions, float outX, float outY)
    {
        var stick = Stick(it => (it.directions, it.vectorMode) = (directions, JoystickScript.VectorModeEnum.Real));
        Drag(stick, new(x, y));
        Assert.Equal(outX, stick.Output.X, 0.02f);
        Assert.Equal(outY, stick.Output.Y, 0.02f);
        Assert.Equal((outX, outY) != (0, 0), stick.IsWorking);
    }

    [Fact]
    public void The_joystick_is_released_with_the_finger_with_input_and_when_it_is_hidden()
    {
        var stick = Stick();
        Drag(stick, new(1, 0));
        FakeDevices.Touch(1, Centre(stick), false);
        Frames(1);
        Assert.Equal(default, stick.Output);
        Drag(stick, new(1, 0));
        InputManager.DisableInput();
        Assert.Equal(default, stick.Output);
        InputManager.EnableInput();
        Frames(1);
        Drag(stick, new(1, 0));
        stick.Object.IsActive = false;
        Assert.Equal(default, stick.Output);
    }

    [Fact]
    public void An_unused_joystick_fades_out_until_the_next_touch_or_until_it_was_hidden()
    {
        var stick = Stick();
        var group = stick.Object.Get<CanvasGroup>()!;
        Frames(29, 0.2f);
        Assert.Equal(1, group.Alpha);
        Frames(4, 0.2f);
        Assert.Equal(0, group.Alpha);
        FakeDevices.Touch(1, Centre(stick), true);
        Frames(1);
        Assert.Equal(1, group.Alpha);
        FakeDevices.Touch(1, Centre(stick), false);
        Frames(40, 0.2f);
        Assert.Equal(0, group.Alpha);
        stick.Object.IsActive = false;
        stick.Object.IsActive = true;
        Assert.Equal(1, group.Alpha);
    }

    [Fact]
    public void A_following_ring_stays_within_half_of_its_area()
    {
        var stick = Stick(it => it.joystickMode = JoystickScript.JoystickModeEnum.Following);
        Drag(stick, new(9, 0));
        var (ring, area) = ((UiRect)stick.Transform.Children[0], (UiRect)stick.Transform);
        Assert.Equal(area.Size.X / 2, ring.Place.X, 0.01f);
        Assert.Equal(1, stick.Output.X, 0.01f);
    }

    static UiRect Box(UiRect ground, float x)
    {
        var box = new SceneObject("Box", ground).Add<UiRect>();
        (box.SizeDelta, box.Place) = (new(200, 100), new(x, 0));
        box.Object.Add<Image>();
        return box;
    }

    void Push(Vector2 stick, int frames)
    {
        FakeDevices.Stick(false, stick);
        Frames(frames);
        FakeDevices.Stick(false, default);
        Frames(1);
    }

    [Fact]
    public void The_controllers_pointer_appears_in_the_middle_clicks_drags_and_disappears()
    {
        var ground = new SceneObject("Ground").Add<UiRect>();
        ground.Object.Add<Canvas>().Mode = CanvasMode.Overlay;
        int clicks = 0;
        var (button, slider) = (Box(ground, 0).Object.Add<Button>(), Box(ground, 500).Object.Add<Slider>());
        button.Clicked.Add(() => clicks++);
        var cursor = new SceneObject("Cursor", ground).Add<UiRect>();
        var root = new SceneObject("Mouse") { IsActive = false };
        var mouse = root.Add<GamepadVirtualMouse>();
        (mouse.cursor, root.IsActive) = (cursor, true);
        Frames(2);
        float At() => cursor.WorldPosition.X;

        Push(new(0.19f, 0), 5);
        Assert.False(mouse.CursorVisible);
        Push(new(0.6f, 0), 1);
        Assert.Equal(960, At());
        FakeDevices.Press("<Gamepad>/rightTrigger");
        Frames(1);
        FakeDevices.Release("<Gamepad>/rightTrigger");
        Frames(1);
        Assert.Equal(1, clicks);

        // Pressing here and releasing elsewhere is no click.
        FakeDevices.Press("<Gamepad>/rightStickPress");
        Push(new(0.6f, 0), 10);
        Assert.Equal(960 + 10 * 20, At(), 1f);
        FakeDevices.Release("<Gamepad>/rightStickPress");
        Push(new(0.6f, 0), 13);
        Assert.Equal(1, clicks);

        FakeDevices.Press("<Gamepad>/rightTrigger");
        Frames(1);
        float before = slider.Value;
        Push(new(0.6f, 0), 2);
        Assert.True(slider.Value > before);
        Frames(200);
        Assert.True(mouse.CursorVisible);
        FakeDevices.Release("<Gamepad>/rightTrigger");
        Frames(149);
        Assert.True(mouse.CursorVisible);
        Frames(5);
        Assert.False(mouse.CursorVisible);
    }

    [Theory]
    [InlineData(1, 2, 1)]                          // both in front: the nearer one
    [InlineData(-1, 2, 2)]                         // the farther one is in front
    [InlineData(-0.2f, 2, -0.2f)]                  // so near counts as in front
    [InlineData(-1, 2.6f, -1)]                     // out of range
    [InlineData(-2.6f, 2.6f, 0)]
    public void The_nearest_NPC_in_front_of_the_player_is_chosen(float first, float second, float chosen)
    {
        foreach (float x in new[] { first, second })
            Library.Load<Template>("Prefab/NPCButton")!.Instantiate().Transform.Position = new(x, 0, 0);
        var interactor = new SceneObject("Interactor").Add<GamepadNPCInteractor>();
        Assert.Equal(chosen, interactor.FindBest(default, true)?.InteractPoint.X ?? 0);
        GamepadNPCInteractor.Active.Clear();
    }
}
