using System.Text;
using Everglow.Engine.Animation;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Tests;

public sealed class AnimatorTests
{
    static readonly List<string> Said = [];
    readonly Host host;
    readonly SceneObject figure;
    readonly Transform arm;
    readonly Animator animator;

    sealed class StateWitness : Component, IStateListener
    {
        public void Entered(in StateInfo state) => Said.Add($"+{state.Name}@{state.Share:0.##}");
        public void Updated(in StateInfo state) => Said.Add($"{state.Share:0.##}");
        public void Left(in StateInfo state) => Said.Add($"-{state.Name}");
        [Bindable] public void Hear(string what) => Said.Add($"({what})");
        [Bindable] public void Count(int number, float volume) => Said.Add($"({number} at {volume})");
        public void Hidden(string what) => Said.Add("never");
    }

    sealed class Nobody : Component
    {
        [Bindable] public void Hear(string what) => Said.Add("never");
    }

    static FileElement Parse(string name, string xml) =>
        new Catalog().Open(new(name + ".xml", () => new MemoryStream(Encoding.UTF8.GetBytes(xml))));
    static Clip ReadClip(string name, string xml) => Clip.Read(Parse(name, xml));

    static readonly Clip Swing = ReadClip("poses/Swing", """
        <Clip Length="0.5">
          <Track path="Arm" set="Turn" keys="0,0 0.5,100"/>
          <Track path="Arm" set="SpriteRenderer.Color.A" keys="0,1 0.5,0"/>
          <Mark at="0.3" name="HitEvent"/>
          <Call at="0.4" method="StateWitness.Hear" arg="late"/>
          <Call at="0" method="StateWitness.Hear" arg="begin"/>
          <Call at="0.2" method="StateWitness.Count" arg="2;0.5"/>
          <Call at="0.2" method="Nobody.Hear" arg="x"/>
          <Call at="0.5" method="StateWitness.Hear" arg="end"/>
        </Clip>
        """);

    static readonly Clip Rest = ReadClip("Rest", """
        <Clip Length="1">
          <Track path="Arm" set="X" keys="0,5 1,6"/>
          <Track path="Arm" set="Active" steps="0,true 0.5,false"/>
          <Track path="Arm" set="Color" keys="0,#f00 1,#00f"/>
        </Clip>
        """);

    public AnimatorTests()
    {
        host = new Host(HostOptions.Headless);
        Said.Clear();
        figure = new SceneObject("Figure");
        arm = new SceneObject("Arm", figure.Transform).Transform;
        arm.Object.Add<SpriteRenderer>();
        arm.Position = new(1, 2, 0);
        figure.Add<StateWitness>();
        animator = figure.Add<Animator>();
        var set = new AnimatorSet("Figure", new AnimatorState("Idle", null), new AnimatorState("Swing", Swing),
            new AnimatorState("Spin", Swing, true),
            new AnimatorState("Rest", Rest), new AnimatorState("Once", Swing, next: "Idle"));
        set.AddTrigger("hit", "Swing");
        set.AddBool("spins", "Spin", "Idle");
        animator.Set = set;
    }

    string Run(params float[] frames)
    {
        foreach (float delta in frames) host.RunFrame(delta);
        string all = string.Join(" ", Said);
        Said.Clear();
        return all;
    }

    [Fact]
    public void Play_takes_effect_at_the_next_evaluation_with_the_requested_pose()
    {
        Assert.Equal("+Idle@0", Run(0.1f));
        animator.Play("Swing", 0.5f);
        animator.Play("Nothing");
        Assert.Equal("Idle", animator.Current.Name);
        Assert.Equal("-Idle +Swing@0.5", Run(0.1f));
        Assert.Equal(50, arm.Angles.Z);
        animator.Play("Swing");
        Assert.Equal("0.7", Run(0.1f));
        animator.Play("Swing", 0);
        Assert.Equal("-Swing +Swing@0 (begin)", Run(0.1f));
        Assert.True(animator.Has("Rest") && !animator.Has("rest"));
    }

    [Fact]
    public void Calls_come_in_order_when_their_time_is_passed_also_at_ten_frames_a_second_and_over_loops()
    {
        animator.Play("Spin");
        Assert.Equal("+Spin@0 (begin) 0.02 0.38 0.4 (2 at 0.5) 0.9 (late) 1 (end) (begin)", Run(0.1f, 0.01f, 0.18f, 0.01f, 0.25f, 0.05f));
        Assert.Equal("1.2 1.4 (2 at 0.5) 1.6 1.8 (late) 2 (end) (begin)", Run(0.1f, 0.1f, 0.1f, 0.1f, 0.1f));
        animator.Advance(1.25f);
        Assert.Equal("4.5 (2 at 0.5) (late) (end) (begin) (2 at 0.5) (late) (end) (begin) (2 at 0.5)", Run());
        animator.Play("Swing", 0.5f);
        Assert.Equal("-Spin +Swing@0.5 0.9 (late) 1.4 (end) 1.9", Run(0.1f, 0.2f, 0.25f, 0.25f));
        Assert.Equal(100, arm.Angles.Z);
        Assert.Equal(new Mark(0.3f, "HitEvent"), Assert.Single(animator.Current.Clip!.Marks));
    }

    [Fact]
    public void Seeking_and_freezing_shows_exactly_one_moment()
    {
        animator.Speed = 0;
        for (int i = 0; i < 8; i++)
        {
            animator.Play("Swing", (i + 0.5f) / 8);
            host.RunFrame(0.1f);
            Assert.Equal((i + 0.5f) / 8 * 100, arm.Angles.Z, 3);
            host.RunFrame(0.1f);
            Assert.Equal((i + 0.5f) / 8 * 100, arm.Angles.Z, 3);
        }
        host.Post(() =>
        {
            animator.Play("Swing", 0.1f);
            animator.Advance(0);
            animator.Speed = 1;
        });
        host.RunFrame(0.1f);
        Assert.Equal(10, arm.Angles.Z, 3);
    }

    [Fact]
    public void Values_that_a_state_does_not_animate_return_to_their_defaults()
    {
        var look = arm.Object.Get<SpriteRenderer>()!;
        animator.Play("Rest", 0.6f);
        Run(0.1f);
        Assert.Equal((5.6f, 2f, false), (arm.Position.X, arm.Position.Y, arm.Object.IsActive));
        Assert.Equal(0.4f, look.Color.R, 4);
        animator.Play("Swing", 0.5f);
        Run(0.1f);
        Assert.Equal((1f, 50f, true), (arm.Position.X, arm.Angles.Z, arm.Object.IsActive));
        Assert.Equal(new Color(1, 1, 1, 0.5f), look.Color);
        animator.Set = null;
        Run(0.1f);
        Assert.Equal((0f, Color.White), (arm.Angles.Z, look.Color));
    }

    [Fact]
    public void Objects_added_later_are_animated_from_the_next_state_on()
    {
        arm.Object.DestroyNow();
        animator.SetBool("spins", true);
        Run(0.1f, 0.1f);
        var late = new SceneObject("Arm", figure.Transform).Transform;
        animator.Play("Swing", 0.5f);
        host.Post(() => animator.Advance(0));
        Run(0.1f);
        Assert.Equal(50, late.Angles.Z);
    }

    [Fact]
    public void A_state_goes_on_to_its_next_one_without_losing_time()
    {
        animator.Play("Once");
        Assert.Equal("+Once@0 (begin) 0.4 (2 at 0.5) 0.8 (late) (end) -Once +Idle@0.1 0.2", Run(0.1f, 0.2f, 0.2f, 0.2f, 0.1f));
    }

    [Fact]
    public void Triggers_and_bools_choose_states_and_deactivating_starts_over_unless_KeepState_is_set()
    {
        Run(0.1f);
        animator.SetBool("spins", true);
        animator.SetBool("spins", true);
        Assert.Equal("-Idle +Spin@0 (begin) 0.2", Run(0.1f, 0.1f));
        figure.IsActive = false;
        animator.Trigger("hit");
        figure.IsActive = true;
        Assert.Equal("+Idle@0", Run(0.1f));
        animator.Trigger("hit");
        animator.Trigger("unknown");
        Run(0.1f, 0.1f);
        animator.KeepState = true;
        figure.IsActive = false;
        Run(0.1f);
        figure.IsActive = true;
        Assert.Equal("0.4 (2 at 0.5)", Run(0.1f));
        animator.Enabled = false;
        Assert.Equal("", Run(0.1f));
    }

    [Fact]
    public void Another_set_starts_over_and_states_also_advance_out_of_view()
    {
        Run(0.1f);
        animator.Set = new AnimatorSet("Other", new AnimatorState("Walk", Swing, true));
        Assert.Equal("-Idle +Walk@0 (begin)", Run(0.1f));
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Size = 5;
        animator.RestUnseen = true;
        figure.Transform.Position = new(500, 0, 0);
        Assert.Equal("0.2 0.4 (2 at 0.5)", Run(0.1f, 0.1f));
        Assert.Equal(0, arm.Angles.Z);
        figure.Transform.Position = new(5, 0, 0);
        Run(0.1f);
        Assert.Equal(60, arm.Angles.Z, 3);
    }

    [Fact]
    public void States_blend_but_signals_and_calls_come_only_from_the_new_one()
    {
        var look = arm.Object.Get<SpriteRenderer>()!;
        var set = new AnimatorSet("Figure", new AnimatorState("Spin", Swing, true), new AnimatorState("Swing", Swing) { Blend = 0.4f },
            new AnimatorState("Rest", Rest) { Blend = 0.2f, BlendOut = 0.6f }, new AnimatorState("Still", null) { Blend = 0.2f });
        animator.Set = set;
        Assert.Equal("+Spin@0 (begin) 0.2 0.4 (2 at 0.5)", Run(0.1f, 0.1f, 0.1f));

        // The arm blends from 40 degrees; only the new state's marks and calls are reported.
        animator.Play("Swing");
        Assert.Equal("-Spin +Swing@0 (begin)", Run(0.1f));
        Assert.Equal("Swing", animator.Current.Name);
        Assert.InRange(arm.Angles.Z, 30, 39);
        Assert.Equal("0.2 0.4 (2 at 0.5) 0.6", Run(0.1f, 0.1f, 0.1f));
        Assert.Equal(60, arm.Angles.Z, 3);

        // Values that the next state does not animate blend back to their defaults.
        animator.Play("Rest");
        Run(0.1f);
        Assert.InRange(arm.Angles.Z, 1, 59);
        Assert.InRange(arm.Position.X, 1.1f, 4.9f);
        Run(0.1f);
        Assert.Equal((0f, 5.1f), (arm.Angles.Z, MathF.Round(arm.Position.X, 3)));

        // An interrupted blend continues from the present pose, and BlendOut lengthens it.
        animator.Play("Still");
        Run(0.3f);
        float halfway = arm.Position.X;
        Assert.InRange(halfway, 2, 4.5f);
        animator.Play("Swing");
        Run(0.01f);
        Assert.Equal(halfway, arm.Position.X, 1);

        // Values that cannot be interpolated change half-way.
        animator.Play("Rest", 0.9f);
        Run(0.1f);
        Assert.False(arm.Object.IsActive);
        animator.Play("Still");
        Assert.Equal("False False True", string.Join(" ", Enumerable.Range(0, 3).Select(_ => { Run(0.14f); return arm.Object.IsActive; })));

        // A state with a start time is shown without a blend.
        animator.Play("Swing", 0.5f);
        Run(0.1f);
        Assert.Equal((50f, 1f, 0.5f), (arm.Angles.Z, arm.Position.X, look.Color.A));
    }

    [Fact]
    public void Limbs_blend_the_short_way_round()
    {
        var set = new AnimatorSet("Figure",
            new AnimatorState("Over", new Clip("Over", 1) { Tracks = [new Track("Arm", "Turn", new Curve(new CurveKey(0, -373)))] }),
            new AnimatorState("Down",
                new Clip("Down", 1) { Tracks = [new Track("Arm", "Turn", new Curve(new CurveKey(0, -10)))] }) { Blend = 0.2f });
        animator.Set = set;
        Run(0.1f);
        animator.Play("Down");
        for (int i = 0; i < 4; i++)
        {
            Run(0.04f);
            Assert.InRange(MathF.IEEERemainder(arm.Angles.Z, 360), -13.01f, -9.99f);
        }
    }

    [Fact]
    public void A_crowd_of_figures_leaves_no_garbage()
    {
        animator.Play("Spin");
        for (int i = 0; i < 5; i++)
        {
            var other = new SceneObject("Figure");
            new SceneObject("Arm", other.Transform).Add<SpriteRenderer>();
            var it = other.Add<Animator>();
            it.Set = new AnimatorSet("Figure", new AnimatorState("Rest", Rest, true));
        }
        figure.Get<StateWitness>()!.DestroyNow();
        for (int i = 0; i < 60; i++) host.RunFrame(0.02f);
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 100; i++) host.RunFrame(0.02f);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void A_fault_in_a_clip_or_set_costs_only_its_own_part()
    {
        var clip = ReadClip("Swing", "<Clip Length='1'><Track path='a' set='Trun' keys='0,0'/><Track path='a' set='Active' steps='0,1 "
            + "0.5,no'/><Track path='a' set='Turn' keys='0,5'/><Mark at='0.5' name='HitEvnt'/></Clip>");
        Assert.Equal((1f, "Turn", 0.5f), (clip.Length, Assert.Single(clip.Tracks).Set, clip.Marks[0].Time));
        var set = AnimatorSet.Read(Parse("ui/Fader", "<AnimatorSet blend='0.2'><State name='A' next='C' clip='None'/><State name='B' "
            + "loop='true' next='A' blend='0'/><Trigger name='go' state='B'/></AnimatorSet>"));
        Assert.Equal(("Fader", "A", null, 0.2f), (set.Name, set.States[0].Name, set.States[0].Next, set.States[0].Blend));
        Assert.Equal((true, "A", 0f, true), (set.States[1].Loop, set.States[1].Next, set.States[1].Blend, set.Trigger("go", out _)));
    }
}
