using Everglow.Audio;
using Everglow.Engine.Audio;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.World;

namespace Everglow.Client.Tests.Audio;

/// <summary>A scene without an audio device; the tests read the mixer's output.</summary>
public abstract class SoundTestBase : IDisposable
{
    protected readonly Host host = new(HostOptions.Headless);
    protected readonly List<float> left = [], right = [];
    protected readonly List<string> warnings = [];
    readonly Action<LogLine> hear;

    protected SoundTestBase()
    {
        Library.MountGame();
        AudioManager.Init();
        foreach (var channel in Enum.GetValues<SoundChannel>()) AudioManager.SetMixerVolume(channel, 1);
        Mixer.Tape = block =>
        {
            for (int i = 0; i < block.Length; i += 2)
            {
                left.Add(block[i]);
                right.Add(block[i + 1]);
            }
        };
        hear = line =>
        {
            if (line.Level >= LogLevel.Warning) warnings.Add(line.Text);
        };
        Log.Written.Add(hear);
    }

    public virtual void Dispose()
    {
        Log.Written.Remove(hear);
        Game.IsCutsceneRunning = AudioManager.MuteForCutsceneLoad = false;
        GC.SuppressFinalize(this);
    }

    /// <summary>A sound of constant value, so that the output shows which sounds play and how loud.</summary>
    protected static Sound Flat(string name, float seconds = 10, float value = 0.1f)
    {
        float[] samples = new float[(int)(Mixer.Rate * seconds)];
        Array.Fill(samples, value);
        return new(name, Mixer.Rate, samples);
    }

    protected void Frames(int count)
    {
        for (; count > 0; count--) host.RunFrame(0.02f);
    }

    protected void Seconds(float time) => Frames((int)MathF.Round(time / 0.02f));

    /// <summary>The last sample of both sides together, where 1 is one sound of <see cref="Flat"/>.</summary>
    protected float Loudness => MathF.Round((left[^1] + right[^1]) / 0.2f, 3);

    protected static string Voices =>
        string.Join(" ", ChannelPlayer.Live.Where(it => it is { IsFadingOut: false, IsSuspended: false }).Select(it => it.Clip!.Name));
}
