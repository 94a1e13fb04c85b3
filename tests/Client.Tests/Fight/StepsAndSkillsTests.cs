using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Fight;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Fight;

/// <summary>Keys and the mouse move the player while a skill charges, or needs him to stand still.</summary>
public sealed class StepsAndSkillsTests : IDisposable
{
    readonly Arena arena = new();

    public void Dispose()
    {
        foreach (string key in (string[])["a", "w", "<Mouse>/leftButton"]) FakeDevices.Release(key);
        arena.Dispose();
    }

    static Vector2 Place => Arena.Player.getPosition();
    static bool Runs => Arena.Driver.ExecutionState.ChargingSlot != null;

    void Ask(string request) =>
        arena.Run.Do(() => new ResponseAttackInput { Caster = Arena.Player.TargetString, ContextId = "c1",
            Response = JObject.Parse(request.Replace('\'', '"')) }.Execute());

    void RunToFoe()
    {
        arena.Run.Do(() => arena.Foe.setLocalPosition(Place.X + 12, Place.Y));
        Ask("{'Name':'Range','slot':1,'mode':'find','type':'Hostile','hrange':1,'vrange':1,'charge':true}");
    }

    [Fact]
    public void A_held_key_does_not_interrupt_a_charge_but_a_new_one_does()
    {
        FakeDevices.Press("a");
        arena.Run.Frames(30);
        RunToFoe();
        var from = Place;
        arena.Run.Frames(5);
        Assert.True(Runs);
        Assert.True(Place.X > from.X + 0.5f, $"{from} {Place}");
        FakeDevices.Press("w");
        arena.Run.Frames(3);
        Assert.False(Runs);
        Assert.Contains(arena.Sent, static line => line.Contains("cancelCharge"));
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_held_mouse_does_not_interrupt_a_charge_but_a_new_press_does_without_a_jump(bool isHeld)
    {
        var at = Camera.Main!.WorldToScreen(new(13, -9, 0));
        FakeDevices.Move(new(at.X, at.Y));
        if (isHeld) FakeDevices.Press("<Mouse>/leftButton");
        arena.Run.Frames(20);
        RunToFoe();
        arena.Run.Frames(3);
        FakeDevices.Press("<Mouse>/leftButton");
        var (last, longest) = (Place, 0f);
        for (int i = 0; i < 60; i++)
        {
            arena.Run.Frames(1);
            longest = MathF.Max(longest, Vector2.Distance(last, Place));
            last = Place;
        }
        Assert.True(longest < 1, $"a jump of {longest}");
        Assert.Equal(isHeld, arena.Sent.Exists(static line => line.Contains("\"find\",\"true\",\"m:900\"")));
        Assert.False(Runs);
    }

    /// <summary>The other thumb lies on the joystick.</summary>
    [Theory, InlineData(3, false), InlineData(30, true)]
    public void A_finger_attacks_an_enemy_only_if_it_stays_there_whatever_the_other_one_does(int frames, bool attacks)
    {
        arena.Run.Do(() => arena.Foe.setLocalPosition(Place.X + 22, Place.Y + 1));
        arena.Run.Do(static () => Arena.Player.target = null);
        FakeDevices.Touch(1, Vector2.One, true);
        arena.Run.Frames(30);
        var at = Camera.Main!.WorldToScreen(arena.Foe.eGO!.Transform.WorldPosition + Vector3.UnitY).AsVector2();
        FakeDevices.Touch(2, at, true);
        arena.Run.Frames(frames);
        FakeDevices.Touch(2, at, false);
        arena.Run.Frames(20);
        FakeDevices.Touch(1, Vector2.One, false);
        arena.Run.Frames(2);
        Assert.Equal(arena.Foe, Arena.Player.target);
        Assert.Equal(attacks, arena.Sent.Exists(static line => line.Contains("startCharge")));
    }

    [Fact]
    public void A_held_key_does_not_interrupt_a_cast_but_a_new_one_does()
    {
        FakeDevices.Press("a");
        arena.Run.Frames(10);
        void Cast() => Ask("{'Name':'Cast','slot':2,'Time':4000,'MoveBreak':true}");
        Cast();
        arena.Run.Frames(1);
        var from = Place;
        arena.Run.Frames(50);
        Assert.True(MaximumSkillHoldBar.Get()!.IsShowing);
        Assert.True(Vector2.Distance(from, Place) < 0.2f);
        FakeDevices.Press("w");
        arena.Run.Frames(50);
        Assert.False(MaximumSkillHoldBar.Get()!.IsShowing);
        Assert.Contains(arena.Sent, static line => line.Contains("[\"2\",\"c1\",\"Cast\",\"false\"]"));
    }
}
