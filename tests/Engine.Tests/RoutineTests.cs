/*
 * Checks when the steps of a routine run in relation to the frames of a headless host. A test
 * hands an iterator such as Steps to worker.Run, moves time on with Frame, and compares the list
 * said with the expected order. Take joins and empties that list, so an expected string covers
 * just what happened since the previous Take. A step that is missing from the string therefore
 * matters as much as one that is there.
 */
using Everglow.Engine.Scene;

namespace Everglow.Engine.Tests;

public sealed class RoutineTests
{
    sealed class Worker : Component;

    readonly List<string> said = [];
    readonly Host host = new(HostOptions.Headless);
    /// <summary>
    /// Field initializers run from top to bottom, so the host above exists before this object is
    /// made. Keep that order: a component belongs to the host it was made under.
    /// </summary>
    readonly Worker worker = new SceneObject("worker").Add<Worker>();

    string Take()
    {
        string all = string.Join(" ", said);
        said.Clear();
        return all;
    }

    void Frame(int count = 1)
    {
        for (; count > 0; count--) host.RunFrame(0.02f);
    }

    /// <summary>
    /// Says name0 on the first step, name1 after the first wait and so on, then name! from the
    /// finally block. Steps("b", x, y) gives b0 b1 b2 b! when it runs out, while a routine stopped
    /// during x gives b0 b!. A missing "!" thus shows that the iterator was dropped without being
    /// disposed.
    /// </summary>
    IEnumerator<Wait> Steps(string name, params Wait[] waits)
    {
        try
        {
            said.Add(name + "0");
            for (int i = 0; i < waits.Length; i++)
            {
                yield return waits[i];
                said.Add(name + (i + 1));
            }
        }
        finally
        {
            said.Add(name + "!");
        }
    }

    [Fact]
    public void A_routine_runs_to_its_first_wait_at_once()
    {
        Assert.False(worker.Run(Steps("a")).IsRunning);
        Assert.Equal("a0 a!", Take());
        var routine = worker.Run(Steps("b", Wait.NextFrame, Wait.Seconds(0)));
        Assert.Equal("b0", Take());
        Frame();
        Frame();
        Assert.Equal("b1 b2 b!", Take());
        Assert.False(routine.IsRunning);
    }

    [Fact]
    public void Steps_that_end_at_once_cost_no_frame()
    {
        var done = worker.Run(Steps("done"));
        Take();
        // No Frame is called here, so what is said comes from Run itself: the inner routine ends
        // at once, done has already ended, and the third wait holds the routine before a3.
        worker.Run(Steps("a", Wait.For(Steps("in")), Wait.For(done), Wait.NextFrame));
        Assert.Equal("a0 in0 in! a1 a2", Take());
    }

    [Fact]
    public void The_end_of_a_frame_comes_in_the_same_frame_and_seconds_follow_the_clock()
    {
        // The second EndOfFrame is asked for while the first frame is already ending, so it must
        // wait for the end of the next frame.
        worker.Run(Steps("end", Wait.EndOfFrame, Wait.EndOfFrame));
        Frame();
        Assert.Equal("end0 end1", Take());
        Frame();
        Assert.Equal("end2 end!", Take());

        worker.Run(Steps("game", Wait.Seconds(1)));
        worker.Run(Steps("real", Wait.RealSeconds(1)));
        Take();
        // At half speed a frame of 0.02 seconds adds 0.01 to game time. After 49 frames 0.98 real
        // seconds have passed and the 50th completes the second; game time needs 100 frames, hence
        // the second round of 49 and 1.
        host.Clock.Scale = 0.5f;
        Frame(49);
        Assert.Equal("", Take());
        Frame();
        Assert.Equal("real1 real!", Take());
        Frame(49);
        Assert.Equal("", Take());
        Frame();
        Assert.Equal("game1 game!", Take());
    }

    [Fact]
    public void Stopping_runs_the_inner_finally_blocks_first_and_disabling_the_object_runs_none()
    {
        var routine = worker.Run(Steps("out", Wait.For(Steps("in", Wait.Seconds(9)))));
        Take();
        routine.Stop();
        Assert.Equal("in! out!", Take());

        worker.Run(Steps("dropped", Wait.NextFrame));
        var other = new SceneObject("other").Add<Worker>();
        // The waiter belongs to another object and the inner routine to worker, so ending worker's
        // routines must release the waiter without ending it.
        other.Run(Steps("waiter", Wait.For(worker.Run(Steps("inner", Wait.NextFrame)))));
        Take();
        // The component is switched off first, so the object has to drop the routines of a
        // component that is already disabled. Neither "dropped!" nor "inner!" is said.
        worker.Enabled = false;
        worker.Object.IsActive = false;
        Assert.Equal("waiter1 waiter!", Take());
        Frame(2);
        Assert.Equal("", Take());
        // On an inactive object not even the first step runs, otherwise never0 would be said.
        Assert.False(worker.Run(Steps("never", Wait.NextFrame)).IsRunning);
        Assert.Equal("", Take());
    }

    [Fact]
    public void Disabling_only_the_component_does_not_stop_its_routines()
    {
        worker.Run(Steps("a", Wait.NextFrame));
        worker.Enabled = false;
        Frame();
        Assert.Equal("a0 a1 a!", Take());
    }

    [Fact]
    public void A_routine_that_waits_for_another_continues_when_that_one_fails_or_stops()
    {
        Routine? self = null;
        IEnumerator<Wait> Failing()
        {
            yield return Wait.NextFrame;
            throw new InvalidOperationException("on purpose");
        }
        IEnumerator<Wait> StopsItself()
        {
            yield return Wait.NextFrame;
            // Stop is called from inside the running step, which can't be cut off: it goes on to
            // its next yield and says "still". The wait before it is needed because self is
            // assigned only after Run has returned.
            self!.Stop();
            said.Add("still");
            yield return Wait.NextFrame;
            said.Add("never");
        }
        worker.Run(Steps("a", Wait.For(worker.Run(Failing()))));
        worker.Run(Steps("b", Wait.For(self = worker.Run(StopsItself()))));
        Take();
        Frame();
        Assert.Equal("a1 a! still b1 b!", Take());
    }

    [Fact]
    public void Conditions_are_checked_once_a_frame_and_tasks_complete_in_a_later_one()
    {
        int asked = 0;
        var task = new TaskCompletionSource();
        // The test for exactly 3 counts the checks: Run itself makes none, two frames make two,
        // and the third frame lets the routine go on.
        worker.Run(Steps("a", Wait.Until(() => ++asked == 3), Wait.For(task.Task)));
        Frame(2);
        Assert.Equal("a0", Take());
        Frame();
        // A failed task counts as finished too, but the routine takes its next step inside a frame
        // and not within this call.
        task.SetException(new InvalidOperationException("on purpose"));
        Assert.Equal("a1", Take());
        Frame();
        Assert.Equal("a2 a!", Take());
    }

    [Fact]
    public void Awaited_tasks_and_posted_work_come_back_at_the_start_of_a_frame()
    {
        async void Load()
        {
            await Task.Run(() => { });
            said.Add(Environment.CurrentManagedThreadId == main ? "main" : "elsewhere");
        }
        // Once waits a frame first, so Load starts inside RunFrame and its await resumes under the
        // conditions that hold there.
        worker.Run(Once(Load));
        // Frames must keep running while the task finishes, since the continuation is carried out
        // by a frame; the wait gives up after 5000 milliseconds.
        SpinWait.SpinUntil(() => { Frame(); return said.Count > 0; }, 5000);
        Assert.Equal("main", Take());
        host.Post(() => said.Add("posted"));
        Frame();
        Assert.Equal("posted", Take());
    }

    /// <summary>
    /// Taken while the test object is constructed, and compared in Load with the thread that
    /// continues after the await.
    /// </summary>
    readonly int main = Environment.CurrentManagedThreadId;

    static IEnumerator<Wait> Once(Action work)
    {
        yield return Wait.NextFrame;
        work();
    }
}
