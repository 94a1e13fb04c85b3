/*
 * Moves a value linearly to its target, one step per frame, as a coroutine.
 */
using Everglow.Engine.Audio;

namespace Everglow.Audio;

/// <summary>Changes a volume evenly over time.</summary>
public static class AudioFade
{
    public static IEnumerator<Wait> Value(float from, float to, float duration, Action<float> apply, bool unscaled = false)
    {
        var clock = Host.Current.Clock;
        for (float elapsed = 0; elapsed < duration; elapsed += unscaled ? clock.UnscaledDelta : clock.Delta)
        {
            apply(Num.Lerp(from, to, elapsed / duration));
            yield return Wait.NextFrame;
        }
        // The loop ends before the ratio reaches 1, so this lands exactly on the target; with
        // duration 0 it is the only call.
        apply(to);
    }

    public static IEnumerator<Wait> Volume(AudioSource source, float to, float duration) =>
        Value(source.Volume, to, duration, value => source.Volume = value);
}
