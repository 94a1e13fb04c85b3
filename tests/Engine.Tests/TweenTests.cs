/*
 * Checks tweens by running frames by hand, mostly of 0.1, and comparing values and the order of
 * callbacks. Tweens run from their creation without a call to start them; the callbacks add words
 * to the list said, and Take joins and clears it, so each check sees just what has happened since
 * the last one. A TweenPlayer, by contrast, is started by the test.
 */
using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Tests;

public sealed class TweenTests
{
    readonly Host host = new(HostOptions.Headless);
    readonly List<string> said = [];

    /// <summary>
    /// Reading also empties the list, so a second call without new frames or callbacks gives an
    /// empty string.
    /// </summary>
    string Take()
    {
        string all = string.Join(" ", said);
        said.Clear();
        return all;
    }

    void Frames(int count, float delta = 0.1f)
    {
        for (int i = 0; i < count; i++) host.RunFrame(delta);
    }

    [Fact]
    public void A_tween_moves_in_its_first_frame_reads_its_start_after_the_delay_and_ends_exactly()
    {
        float value = 0;
        var tween = Tween.To(() => value, to => value = to, 10, 0.4f).Delay(0.2f);
        tween.Updated.Add(() => said.Add($"{value:0.##}"));
        tween.Completed.Add(() => said.Add("done"));
        tween.Killed.Add(() => said.Add("killed"));
        Frames(1);
        // Changed while the delay still runs. The tween must read its start afterwards, so it goes
        // from 2 to 10 in four steps of 2. The first "2" is the frame in which the delay ends.
        value = 2;
        // More frames than needed: nothing may be said after "done", and a normal end must not
        // count as killed.
        Frames(9);
        Assert.Equal("2 4 6 8 10 done", Take());
        Assert.False(tween.IsActive);
    }

    [Fact]
    public void Seek_plays_on_complete_ends_and_kill_stays_where_it_is()
    {
        float a = 0, b = 0, c = 0;
        var seeking = Tween.To(() => a, to => a = to, 1, 1);
        var completed = Tween.To(() => b, to => b = to, 1, 1);
        var killed = Tween.To(() => c, to => c = to, 1, 1);
        foreach (var (name, tween) in new[] { ("seeking", seeking), ("completed", completed), ("killed", killed) })
        {
            tween.Completed.Add(() => said.Add(name + " ended"));
            tween.Killed.Add(() => said.Add(name + " was killed"));
        }
        Frames(1);
        seeking.Seek(0.7f);
        completed.Complete();
        killed.Kill();
        // The seeking tween is silent, as a jump short of the end completes nothing. Complete
        // reports an end and Kill reports only the kill.
        Assert.Equal("completed ended killed was killed", Take());
        // Kill leaves c at the 0.1 reached in the first frame, while Complete puts b on its
        // target.
        Assert.Equal((0.7f, 1f, 0.1f), (a, b, c));
        Frames(4);
        Assert.Equal("seeking ended", Take());
        Assert.Equal((1f, 1f, 0.1f), (a, b, c));
    }

    [Fact]
    public void A_tween_ends_with_its_owner_and_unscaled_ones_run_while_the_game_is_paused()
    {
        var it = new SceneObject("it");
        var move = Tween.Move(it.Transform, new(10, 0, 3), 1);
        move.Killed.Add(() => said.Add("killed"));
        float still = 0, real = 0;
        Tween.To(() => still, to => still = to, 1, 1);
        Tween.To(() => real, to => real = to, 1, 1).Unscaled();
        Frames(1);
        Assert.Equal(new Vector3(1, 0, 0.3f), it.Transform.Position);
        it.DestroyNow();
        // With a scale of 0 the frame adds nothing to the ordinary tween, which stays at 0.1, but
        // the unscaled one goes on to 0.2.
        host.Clock.Scale = 0;
        Frames(1);
        Assert.Equal("killed", Take());
        Assert.Equal((0.1f, 0.2f), (still, real));
    }

    /// <summary>
    /// Has a member called Color without being a graphic, and is added before the renderer. A
    /// search that went by the name or took the first component would fade the wrong one.
    /// </summary>
    sealed class Misleading : Component
    {
        public Color Color = Color.Black;
    }

    [Fact]
    public void Fading_finds_the_graphic_and_does_nothing_without_one()
    {
        var it = new SceneObject("it");
        it.Add<Misleading>();
        var look = it.Add<SpriteRenderer>();
        Tween.Alpha(it.Transform, 0, 1);
        // Without a graphic the tween still lasts its time and completes, so code that waits for
        // it goes on.
        Tween.Alpha(new SceneObject("bare").Transform, 0, 0.1f).Completed.Add(() => said.Add("done"));
        Frames(1);
        Assert.Equal(new Color(1, 1, 1, 0.9f), look.Color);
        Assert.Equal("done", Take());
    }

    [Fact]
    public void A_sequence_plays_its_parts_and_calls_in_order_and_also_backwards()
    {
        float a = 0, b = 0;
        var sequence = Tween.Sequence()
            .Append(Tween.To(() => a, to => a = to, 1, 0.2f))
            .Append(Tween.To(() => b, to => b = to, 1, 0.2f))
            .Call(0.2f, () => said.Add($"call at {a:0.#} {b:0.#}"));
        sequence.Updated.Add(() => said.Add($"{a:0.##}/{b:0.##}"));
        sequence.Completed.Add(() => said.Add("done"));
        Frames(3);
        // The call belongs to time 0.2, when a has arrived and b has not begun. It comes before
        // the Updated of the same frame.
        Assert.Equal("0.5/0 call at 1 0 1/0 1/0.5", Take());
        sequence.Seek(0.1f);
        // Going back from 0.3 to 0.1 resets b to 0 and reports one update, but does not make the
        // call that is passed on the way. Playing forwards again does make it.
        Assert.Equal("0.5/0", Take());
        Frames(9);
        Assert.Equal("call at 1 0 1/0 1/0.5 1/1 done", Take());
    }

    [Fact]
    public void Tweens_run_oldest_first_and_one_created_in_Completed_starts_in_the_next_frame()
    {
        Tween.After(0.1f, () => said.Add("first"));
        Tween.After(0.1f, () =>
        {
            said.Add("second");
            Tween.After(0.1f, () => said.Add("third"));
        });
        // An exception in one callback must neither leave RunFrame nor keep the later tweens from
        // running, which "last" shows.
        Tween.After(0.1f, () => throw new InvalidOperationException("this one fails"));
        Tween.After(0.1f, () => said.Add("last"));
        Frames(1);
        Assert.Equal("first second last", Take());
        Frames(1);
        Assert.Equal("third", Take());
    }

    [Fact]
    public void Every_ease_begins_at_0_and_ends_at_1_without_a_jump()
    {
        foreach (var ease in Enum.GetValues<Ease>())
        {
            Assert.Equal(0, Easing.At(ease, 0));
            // A punch swings out and returns, so it ends at 0 where the others end at 1.
            Assert.Equal(ease == Ease.Punch ? 0 : 1, Easing.At(ease, 1));
            for (int i = 1; i <= 1000; i++)
            {
                // Compares neighbours a thousandth apart. The limit of 0.06 leaves room for steep
                // curves but not for a break between two pieces of one.
                float step = Math.Abs(Easing.At(ease, i / 1000f) - Easing.At(ease, (i - 1) / 1000f));
                Assert.True(step < 0.06f, $"{ease} jumps by {step} at {i}");
            }
        }
        Assert.True(Easing.TryParse("easeincubic", out var found) && found == Ease.InCubic);
        Assert.True(Easing.At(Ease.OutBack, 0.7f) > 1 && Easing.At(Ease.InBack, 0.3f) < 0);
        Assert.Equal(0.25f, Easing.At(Ease.InQuad, 0.5f));
        Assert.Equal(0.125f, Easing.At(Ease.InOutQuad, 0.25f));
    }

    [Fact]
    public void Punch_and_shake_return_to_the_start_and_leave_no_garbage()
    {
        var it = new SceneObject("it");
        Tween.Punch(it.Transform, new(0.5f), 1, 6, 0.5f);
        var offset = Vector3.Zero;
        float widest = 0, largest = 0, smallest = 9;
        Tween.Shake(to => offset = to, new(2, 1, 0), 1);
        // Lasts far beyond the test, so a plain tween with an ease is running throughout the
        // measurement.
        Tween.To(() => 0, _ => { }, 1, 1000).Ease(Ease.OutElastic);
        // Lets whatever is allocated once, at the start, happen before the counter is read.
        Frames(2, 0.01f);
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 90; i++)
        {
            host.RunFrame(0.01f);
            widest = Math.Max(widest, Math.Abs(offset.X));
            largest = Math.Max(largest, it.Transform.Scale.X);
            smallest = Math.Min(smallest, it.Transform.Scale.X);
        }
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        // 2 + 90 + 10 frames of 0.01 make 1.02, just past the duration of 1, so both effects have
        // ended and must be back at the start exactly.
        Frames(10, 0.01f);
        Assert.InRange(widest, 0.3f, 2);
        Assert.InRange(largest, 1.3f, 1.5f);
        Assert.InRange(smallest, 0.75f, 0.95f);
        Assert.Equal((Vector3.Zero, Vector3.One), (offset, it.Transform.Scale));
    }

    [Fact]
    public void A_TweenPlayer_plays_forwards_and_backwards()
    {
        var it = new SceneObject("it");
        var player = it.Add<TweenPlayer>();
        (player.From, player.To, player.Time, player.Ease) = (new(1, 0, 0), new(3, 0, 0), 0.4f, Ease.Linear);
        player.Completed.Add(() => said.Add($"at {it.Transform.Position.X}"));
        player.Restart();
        Frames(2);
        Assert.Equal(2, it.Transform.Position.X, 4);
        player.PlayBackwards();
        // Backwards from the middle: 2 units in 0.4 are 0.5 a frame, so 2 becomes 1.5 and the next
        // frame reaches 1, where Completed is raised as well.
        Frames(1);
        Assert.Equal(1.5f, it.Transform.Position.X, 4);
        Frames(1);
        // Restart returns to From and plays forwards again, even after PlayBackwards.
        player.Restart();
        Frames(4);
        Assert.Equal("at 1 at 3", Take());
    }
}
