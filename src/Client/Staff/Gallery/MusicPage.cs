using Everglow.Audio;
using Everglow.World;

namespace Everglow.Staff;

/// <summary>Changes maps, enters shops and fights, and plays many sounds, to test how the music reacts.</summary>
public sealed class MusicPage : Component
{
    const float Beat = 0.08f;

    [Required] public PageNotes? Notes;

    protected override void OnCreated() => AudioManager.Init();

    /// <summary>Changes the music as a new map would.</summary>
    [Bindable]
    public void Travel(int soundtrack)
    {
        AudioManager.LeaveArea();
        AudioManager.CarryOverStreams(soundtrack);
        Music.Play(soundtrack, SoundChannel.Music, true, 0);
        Run(Arrive());
        Notes!.Say($"a place with the music {soundtrack}");
    }

    static IEnumerator<Wait> Arrive()
    {
        yield return Wait.Seconds(0.2f);
        AudioManager.ReleaseUnclaimed();
    }

    [Bindable] public void Cover(int soundtrack) => Music.PlayOver(soundtrack);
    [Bindable] public void Uncover(int soundtrack) => Music.EndOver(soundtrack);
    [Bindable] public void Follow(int soundtrack) => Music.Queue(soundtrack);
    [Bindable] public void PlaySound(string name) => AudioManager.Play(name);
    [Bindable] public void UseSnapshot(string name) => AudioManager.TransitionTo(name, 1);

    /// <summary>Plays more hits than the channel has voices.</summary>
    [Bindable] public void Fight() => Run(Strike());

    static IEnumerator<Wait> Strike()
    {
        for (int i = 0; i < 40; i++)
        {
            if (AudioManager.FindEngineSound($"SFX_Hit{i % 3 + 1}") is { } track)
                AudioManager.Play(SoundRequest.For(track) with { Type = i % 2 == 0 ? SFXType.Me : SFXType.NotMe,
                    Pan = i % 5 * 0.4f - 0.8f });
            yield return Wait.Seconds(Beat);
        }
    }
}
