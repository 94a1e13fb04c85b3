using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Social;
using Everglow.World;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Entities;

/// <summary>How another player is shown, who may be elsewhere and whose movement reports arrive late.</summary>
public sealed class OthersTests : IDisposable
{
    const float Speed = 9 / 0.62f;        // 9 units of entities, converted to world units

    readonly GameRun run = new();
    readonly Player other;

    public OthersTests()
    {
        run.Enter();
        other = Arrive(901, new(0, -12));
    }

    public void Dispose() => run.Dispose();

    /// <summary>Another player with the equipment of one in the town.</summary>
    static ComUserData Guest(int id, Vector2 at)
    {
        string worn = JsonConvert.SerializeObject(Area.areaData!.uoBranch!.First(user => user.eqp?.Count > 0));
        var user = JsonConvert.DeserializeObject<ComUserData>(worn)!;
        (user.uid, user.Name, user.strFrame, user.x, user.y, user.intState) = (id, "Guest" + id, "Enter", at.X, at.Y, 1);
        return user;
    }

    Player Arrive(int id, Vector2 at)
    {
        run.Do(() => new ResponseAreaAdd { userData = Guest(id, at) }.Execute());
        var guest = Entity.getPlayer(id)!;
        run.Until(() => guest.animation.IsAlive() && !guest.IsDressing, "the guest's clothes");
        run.Frames(5);
        return guest;
    }

    Animator Figure => other.avt!.getAnimator()!;
    string State => Figure.Current.Name;
    Vector2 Place => other.getPosition();

    [Fact]
    public void A_player_who_changes_maps_at_the_same_time_is_shown_in_the_next_map()
    {
        var next = JsonConvert.DeserializeObject<ResponseAreaJoin>(JsonConvert.SerializeObject(Area.areaData))!;
        run.Do(() =>
        {
            next.Execute();
            new ResponseAreaAdd { userData = Guest(other.ID, new(0, -12)) }.Execute();
        });
        run.Until(() => Area.currentArea?.CurrentCell?.IsEveryoneLoaded == true, "the next map");
        Assert.NotNull(Entity.getPlayer(other.ID));
        Assert.NotNull(Scenes.Find(other.TargetString));
    }

    void Report(Vector2 at, Vector2 way) =>
        run.Host.Post(() =>
            new ResponseMovement { PlayerID = other.ID, position = new(at.X, at.Y), direction = new(way.X, way.Y) }.Execute());

    void Emote(string state) => run.Do(() => new ResponseEmote { strEmote = state, userID = other.ID }.Execute());

    [Theory]
    [InlineData(0, 0, 0)]                   // exactly at the position
    [InlineData(-1.2f, 0, 0)]               // one step too far: not worth turning round
    [InlineData(0.4f, 0.3f, 0)]
    [InlineData(-4, 0, 2)]                  // much too far: walks back, and then faces the old direction
    public void Other_players_follow_their_reports_and_stop_where_the_server_has_them(float x, float y, int turns)
    {
        var from = Place;
        Report(from, Vector2.UnitX);
        var steps = new List<float>();
        var (last, facing, turned) = (Place, 1f, 0);
        void Watch(int frames)
        {
            for (; frames > 0; frames--)
            {
                run.Frames(1);
                steps.Add(Vector2.Distance(Place, last));
                last = Place;
                if (MathF.Sign(other.eGO!.Transform.Scale.X) == facing) continue;
                facing = -facing;
                turned++;
            }
        }
        Watch(50);
        Assert.Equal("Run", State);
        Assert.InRange(Place.X - from.X, Speed * 0.9f, Speed * 1.1f);
        var goal = Place + new Vector2(x, y);
        Report(goal, default);
        Watch(50);
        Assert.Equal("Idle", State);
        Assert.True(Vector2.Distance(goal, Place) < 0.16f, $"{goal} {Place}");
        Assert.True(steps.Max() < Speed * 0.02f * 1.6f, $"a jump of {steps.Max()}");
        Assert.Equal(turns, turned);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(3)]                         // a busy client shows him far behind: he does not slide there while he strikes
    public void A_friends_first_blow_is_seen_as_he_arrives_and_he_looks_at_his_enemy(float behind)
    {
        Report(Place, Vector2.UnitX);
        run.Frames(20);
        var foe = Area.currentArea!.Monsters.Values.First(static it => it.Frame == "Enter");
        float goal = 0;
        run.Do(() =>
        {
            foe.setLocalPosition(Place.X - 4, Place.Y);
            goal = Place.X + behind;
            new ResponseMovement { PlayerID = other.ID, position = new(goal, Place.Y), direction = new(0, 0) }.Execute();
            new ResponseAttack
            {
                Caster = other.TargetString, Slot = 0, StatusCode = NodeStatusCode.Success,
                Nodes =
                    JArray.Parse($$"""[{"Name":"Range","Target":"{{foe.TargetString}}"},{"Name":"PlayerAnimation","Animation":"Attack1"}]"""),
            }.Execute();
        });
        run.Until(() => State == "Attack1", "the blow");
        Assert.InRange(Place.X, goal - 0.6f, goal + 0.1f);
        run.Frames(5);
        Assert.Equal("Attack1", State);
        Assert.True(other.eGO!.Transform.Scale.X < 0);
    }

    [Fact]
    public void The_name_of_a_player_who_rests_is_over_his_head()
    {
        float Height() => other.nameTag!.Transform.WorldPosition.Y - other.eGO!.Transform.WorldPosition.Y;
        float standing = Height();
        Emote("Em_Rest");
        run.Frames(90);
        Assert.InRange(standing - Height(), 1, 3);
        Report(Place, Vector2.UnitX);
        run.Frames(30);
        Assert.Equal(standing, Height(), 0.1f);
    }

    [Fact]
    public void A_player_who_was_already_walking_is_corrected_by_the_next_report()
    {
        var at = Place + new Vector2(9, 1);
        Report(at, -Vector2.UnitX);
        run.Frames(2);
        Assert.True(Vector2.Distance(at, Place) < 1.5f, $"{at} {Place}");
    }

    [Fact]
    public void An_emote_ends_and_the_next_jump_is_shown()
    {
        Emote("Em_Wave");
        run.Frames(10);
        Assert.Equal("Em_Wave", State);
        run.Until(() => State == "Idle", "the end of the wave");
        Emote(EmoteManager.Jump);
        run.Frames(3);
        Assert.Equal(EmoteManager.Jump, State);
        run.Frames(60);
        Assert.Equal("Idle", State);
    }

    /// <summary>The server tells it before the figures are built.</summary>
    [Fact]
    public void Who_arrives_sees_others_dance_until_they_walk()
    {
        run.Do(() =>
        {
            new ResponseCellJoin { Frame = "Enter", Pad = "Spawn" }.Execute();
            new ResponseEmote { strEmote = "Em_Dance", userID = other.ID }.Execute();
        });
        Assert.False(other.animation.IsAlive());
        run.Until(() => other.animation.IsAlive() && !other.IsDressing, "the dancer's clothes");
        run.Frames(60);
        Assert.Equal("Em_Dance", State);
        run.Do(() => other.ChangeGender(other.GetGenderString() == "M" ? "F" : "M"));
        run.Until(() => !other.IsDressing, "the dancer's other clothes");
        run.Frames(5);
        Assert.Equal("Em_Dance", State);
        Report(Place, Vector2.UnitX);
        run.Frames(5);
        Assert.Equal("Run", State);
    }

    [Fact]
    public void An_emote_of_a_player_in_another_cell_shows_nothing()
    {
        run.Do(() => new ResponseCellMove { unm = other.Name, Frame = "Lane", Pad = "Spawn" }.Execute());
        Emote("Em_Wave");
        Emote(EmoteManager.Jump);
        run.Frames(3);
        Assert.Null(Scenes.Find(other.TargetString));
    }

    [Fact]
    public void A_revived_player_stands_up_at_once()
    {
        run.Do(() => new ResponseChangeState { unm = other.Name, State = Entity.State.Dead }.Execute());
        run.Frames(30);
        Assert.Equal("Die", State);
        run.Do(() => new ResponseResPlayer { unm = other.Name, HP = 10, MaxHP = 10 }.Execute());
        run.Frames(2);
        Assert.Equal("Wake", State);
        run.Frames(120);
        Assert.Equal("Idle", State);
    }

    [Fact]
    public void Stunned_and_dead_players_cannot_dance_jump_or_walk()
    {
        void Try(string wanted)
        {
            var from = Place;
            foreach (var act in (Action[])[() => Emote("Em_Wave"), () => Emote(EmoteManager.Jump),
                () => Report(from + Vector2.UnitX, Vector2.UnitX)])
            {
                act();
                for (int i = 0; i < 20; i++)
                {
                    run.Frames(1);
                    Assert.Equal(wanted, State);
                }
            }
            Assert.True(Vector2.Distance(from, Place) < 1.1f, $"{from} {Place}");
        }
        Emote("Em_Dance");
        run.Frames(5);
        void Say(StatusEffects what) => run.Do(() => new StatusEffect { targetString = other.TargetString, status = what }.Execute());
        void ExpectCaught(Vector2 at)
        {
            run.Frames(40);
            Assert.True(Vector2.Distance(at, Place) < 0.16f, $"{at} {Place}");
        }
        // The report of where the stun catches him comes before it, or after it.
        var caught = Place + new Vector2(-2, 0);
        Report(caught, default);
        Say(StatusEffects.Stun);
        ExpectCaught(caught);
        Try("Fall");
        Report(caught += new Vector2(2, 0), default);
        ExpectCaught(caught);
        Say(StatusEffects.Normal);
        run.Frames(2);
        Assert.Equal("Idle", State);
        run.Do(() => new ResponseChangeState { unm = other.Name, State = Entity.State.Dead }.Execute());
        run.Frames(2);
        Try("Die");
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_animation_that_a_figure_lacks_does_not_block_it(bool own)
    {
        var who = own ? Entity.mainPlayer! : other;
        run.Do(() => who.animation!.Play(new HighPriorityAnimation("Juggle")));
        run.Frames(3);
        Assert.True(who.animation!.IsAnimationPlaying("Idle"));
        run.Do(() => Assert.True(who.animation!.PlayEmote("Em_Wave")));
        run.Frames(2);
        Assert.True(who.animation!.IsAnimationPlaying("Em_Wave"));
    }

    [Fact]
    public void A_walking_player_keeps_walking_while_changing_clothes()
    {
        Report(Place, -Vector2.UnitX);
        run.Frames(10);
        run.Do(() => other.ChangeGender(other.GetGenderString() == "M" ? "F" : "M"));
        var former = other.avt;
        bool isOld = true;
        for (int i = 0; i < 60 || isOld && i < 2000; i++)
        {
            if (isOld) Thread.Sleep(1);
            run.Frames(1);
            // A new figure starts its animation one frame after it was put on.
            if (isOld && other.avt != former) run.Frames(2);
            isOld = other.avt == former;
            Assert.Equal("Run", State);
            if (i % 30 == 29) Report(new(10, -12), -Vector2.UnitX);
        }
        Assert.False(isOld);
    }
}
