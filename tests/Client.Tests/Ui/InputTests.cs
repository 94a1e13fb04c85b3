using System.Numerics;
using Everglow.Core.Comm;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Ui.Input;
using Everglow.Ui.Settings;
using Everglow.Ui.Windows;

namespace Everglow.Client.Tests.Ui;

/// <summary>Who has the input, what the player did with it, and the signs that tell how.</summary>
public sealed class InputTests : IDisposable
{
    readonly Host host = new(HostOptions.Headless);
    readonly GameInput input;
    readonly Player player;
    readonly List<(InputAction Action, bool IsRelease)> actions = [];

    public InputTests()
    {
        Library.MountGame();
        Log.ToConsole = false;
        SettingsManager.Restart();
        input = new SceneObject("Input").Add<GameInput>();
        player = new Player(new ComUserData { Name = "Rowan", id = 7 });
        Entity.setMainPlayer(player);
        InputManager.EnableInput();
        InputManager.ActionEvent += Hear;
        new SceneObject("Game").Add<FirstInFrame>();
        Frames(2);
    }

    /// <summary>Does for input what the game does at the start of each frame.</summary>
    [RunOrder(-200)]
    sealed class FirstInFrame : Component
    {
        protected override void OnUpdate() => InputManager.Update();
    }

    public void Dispose()
    {
        InputManager.ActionEvent -= Hear;
        (KeyBindings.IsListening, GamepadIconResolver.Override) = (false, GamepadConsole.Auto);
        InputManager.EnableInput();
        Entity.clearEntities();
        input.Object.DestroyNow();
    }

    void Hear(InputAction action, bool isRelease) => actions.Add((action, isRelease));

    void Frames(int count)
    {
        for (; count > 0; count--) host.RunFrame(0.02f);
    }

    /// <summary>Presses and lets go within one frame.</summary>
    void Tap(string control)
    {
        FakeDevices.Press(control);
        FakeDevices.Release(control);
        Frames(1);
    }
}
