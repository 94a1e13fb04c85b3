using System.Numerics;
using Everglow.Core.Comm;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Ui.Pointer;

namespace Everglow.Client.Tests.Entities;

/// <summary>The player walks about the town, and the server hears of it.</summary>
public sealed class WalkingTests : IDisposable
{
    readonly GameRun run = new();
    readonly List<string> sent = [];

    public WalkingTests()
    {
        run.Enter();
        Tellum.RawRequestSent.Add(Hear);
    }

    public void Dispose()
    {
        Tellum.RawRequestSent.Remove(Hear);
        run.Dispose();
    }

    void Hear(string line)
    {
        if (line.Contains("\"mv\"")) sent.Add(line);
    }

    static Vector3 Place => Entity.mainPlayer!.eGO!.Transform.WorldPosition;

    void Hold(string key, int frames)
    {
        FakeDevices.Press(key);
        run.Frames(frames);
        FakeDevices.Release(key);
        run.Frames(2);
    }

    void Click(float x, float y)
    {
        var at = Camera.Main!.WorldToScreen(new(x, y, 0));
        FakeDevices.Move(new(at.X, at.Y));
        FakeDevices.Press("<Mouse>/leftButton");
        run.Frames(1);
        FakeDevices.Release("<Mouse>/leftButton");
        run.Frames(1);
    }

    [Fact]
    public void Keys_walk_and_the_server_hears_of_start_turn_and_stop()
    {
        run.Frames(60);
        sent.Clear();
        var from = Place;
        FakeDevices.Press("s");
        run.Frames(5);
        FakeDevices.Press("a");
        run.Frames(5);
        FakeDevices.Release("a");
        FakeDevices.Release("s");
        run.Frames(20);
        Assert.Equal(3, sent.Count);
        Assert.True(Place.Y < from.Y - 0.5f && Place.X < from.X - 0.2f);
        Assert.Contains("\"0\",\"-1\",\"1\"", sent[0]);
        Assert.Contains("\"0\",\"0\",\"-1\"", sent[2]);
    }

    [Fact]
    public void Walls_stop_the_player_who_can_walk_away_again_by_a_click()
    {
        Hold("w", 200);
        Assert.InRange(Place.Y, -1.5f, -1.1f);
        Click(12, -9);
        run.Frames(200);
        Assert.Equal(12, Place.X, 0.1f);
        Assert.Equal(-9, Place.Y, 0.1f);
    }

    [Theory]
    [InlineData("Good evening", 0, true)]
    [InlineData("Good evening", 40, false)]
    [InlineData("<link=Wrenna>Wrennaaaaaaaaaaaaaaaaa</link>", 0, false)]
    public void A_tap_goes_through_the_chat_to_the_ground_unless_it_drags_or_hits_a_name(string text, float dragged, bool walks)
    {
        var chat = new SceneObject("Chat", Scenes.Find("HUDCanvas")!.Transform).Add<UiRect>();
        (chat.SizeDelta, chat.Place) = (new(600, 200), new(0, -300));
        var label = chat.Object.Add<TextLabel>();
        (label.Text, label.Size, label.Align, label.HitTarget) = (text, 60, Align.Left, true);
        chat.Object.Add<ScrollView>();
        chat.Object.Add<DragClickWalk>();
        run.Frames(2);
        var (from, at) = (Place, chat.RootCanvas!.WorldToScreen(chat.ToWorld(new(200, 0))));
        FakeDevices.Touch(1, at, true);
        run.Frames(1);
        FakeDevices.Touch(1, at + new Vector2(dragged, 0), true);
        run.Frames(1);
        Assert.Equal(dragged > 0, DragClickWalk.IsDraggingScroll);
        FakeDevices.Touch(1, at + new Vector2(dragged, 0), false);
        run.Frames(30);
        Assert.Equal(walks, Place != from);
        Assert.False(DragClickWalk.IsDraggingScroll);
    }

    [Fact]
    public void A_click_on_somebody_chooses_them_and_walks_nowhere()
    {
        var (from, other) = (Place, Scenes.Find("m:1")!.Transform.WorldPosition);
        Click(other.X, other.Y + 2);
        run.Frames(30);
        Assert.Equal("m:1", Entity.mainPlayer!.target?.TargetString);
        Assert.Equal(from, Place);
    }
}
