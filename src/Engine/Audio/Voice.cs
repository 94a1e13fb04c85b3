namespace Everglow.Engine.Audio;

/// <summary>One playing sound. The main thread writes what it should do, the mixing thread its progress.</summary>
sealed class Voice
{
    const int Ramp = Mixer.Rate / 200;                         // volume changes take 5 ms, else they would click

    // Written by the main thread.
    public Sound Sound = null!;
    public SampleStream? Stream;
    public long StartAt;
    public volatile bool Loops, IsPaused, IsStopping, IsSilent;
    /// <summary>The group to whose sum it adds.</summary>
    public volatile MixerGroup? Group;
    public volatile float LeftGain, RightGain, Pitch = 1, LowPass = 1;
    long seek = -1;

    // Written by the mixing thread.
    double at;
    long end = -1;
    float left, right, leftStep, rightStep, leftTarget, rightTarget, lowLeft, lowRight;
    int ramp;
    bool isFresh;
    /// <summary>Whether it has reached its end; the mixer then releases it.</summary>
    public bool HasEnded;
    /// <summary>Set by the mixer once it has released the voice, so that it can be reused.</summary>
    public volatile bool IsDone;

    public void Prepare(Sound sound, SampleStream? stream, long startAt, long from)
    {
        end = -1;
        (Sound, Stream, StartAt, at, seek) = (sound, stream, startAt, stream == null ? from : 0, -1);
        (IsPaused, IsStopping, IsSilent, HasEnded, isFresh, ramp) = (false, false, false, false, true, 0);
        IsDone = false;
        (lowLeft, lowRight) = (0, 0);
    }

    public double Position => Volatile.Read(ref at);
    public void Seek(long sample) => Volatile.Write(ref seek, sample);
    /// <summary>The sample of the mix after its last one; -1 while that is unknown.</summary>
    public long End => Volatile.Read(ref end);

    /// <summary>Adds its sound to interleaved stereo samples.</summary>
    public void Mix(Span<float> into, long now)
    {
        int frames = into.Length / 2, from = 0;
        if (StartAt > now)
        {
            if (StartAt - now >= frames)
            {
                Foresee(StartAt);
                HasEnded = IsStopping;
                return;
            }
            from = (int)(StartAt - now);
        }
        long jump = Interlocked.Exchange(ref seek, -1);
        if (jump >= 0) at = jump;
        bool fades = IsPaused || IsStopping;
        Aim(fades || IsSilent ? 0 : LeftGain, fades || IsSilent ? 0 : RightGain);
        if (fades && ramp == 0)
        {
            HasEnded = IsStopping;
            return;
        }
        Read(into[(from * 2)..]);
        Foresee(now + frames);
    }

    void Foresee(long next)
    {
        long length = Loops || Pitch <= 0 ? -1 : Stream == null ? Sound.Samples : Stream.IsEnded ? Stream.Written : -1;
        Volatile.Write(ref end, length < 0 ? -1 : next + (long)Math.Ceiling((length - at) / (Pitch * (double)Sound.Rate / Mixer.Rate)));
    }

    void Aim(float toLeft, float toRight)
    {
        if (isFresh)
        {
            // The first sample starts at full volume; only later changes are smoothed.
            (isFresh, ramp) = (false, 0);
            (left, right, leftTarget, rightTarget) = (toLeft, toRight, toLeft, toRight);
            return;
        }
        if (toLeft == leftTarget && toRight == rightTarget) return;
        (leftTarget, rightTarget, ramp) = (toLeft, toRight, Ramp);
        (leftStep, rightStep) = ((toLeft - left) / Ramp, (toRight - right) / Ramp);
    }

    void Read(Span<float> into)
    {
        var (l, r) = Stream == null ? (Sound.Left, Sound.Right) : (Stream.Left, Stream.Right);
        if (l == null || r == null) return;                    // not decoded yet: it starts when it is
        int mask = Stream == null ? int.MaxValue : SampleStream.Mask;
        long end = Stream?.Written ?? l.Length;
        bool wraps = Stream == null && Loops && end > 0, filters = LowPass < 1;
        double place = at, step = Math.Max(0, Pitch) * Sound.Rate / (double)Mixer.Rate;
        for (int i = 0; i < into.Length; i += 2)
        {
            long whole = (long)place;
            if (whole >= end)
            {
                if (!wraps)
                {
                    HasEnded = Stream == null || Stream.IsEnded && whole >= Stream.Written;
                    break;
                }
                place -= whole - whole % end;                  // a short sound may have passed several times
                whole %= end;
            }
            float part = (float)(place - whole), a = l[whole & mask], b = r[whole & mask];
            if (part > 0)
            {
                long next = whole + 1 < end ? whole + 1 : wraps ? 0 : whole;
                a += (l[next & mask] - a) * part;
                b += (r[next & mask] - b) * part;
            }
            if (filters)
            {
                a = lowLeft += (a - lowLeft) * LowPass;
                b = lowRight += (b - lowRight) * LowPass;
            }
            if (ramp > 0)
            {
                left += leftStep;
                right += rightStep;
                if (--ramp == 0) (left, right) = (leftTarget, rightTarget);
            }
            into[i] += a * left;
            into[i + 1] += b * right;
            place += step;
        }
        Volatile.Write(ref at, place);
        Stream?.Advance((long)place);
    }
}
