using Everglow.Editing;
using Everglow.World;

namespace Everglow.Films;

// What staff choose for themselves: it is stored, and no part of the film.
public sealed partial class Dialogger_EditorManager
{
    [Required] public SettingPair autoKey = null!, autoAnimKey = null!, timers = null!, redirects = null!, sounds = null!, music = null!;

    /// <summary>Whether the page keeps by itself what is changed on the stage.</summary>
    public bool autoKeyEnabled => autoKey.Value;
    /// <summary>Whether it keeps with that what everybody plays.</summary>
    public bool autoKeyAnims => autoAnimKey.Value;

    void PrepareSettings()
    {
        foreach (var pair in (ReadOnlySpan<SettingPair>)[timers, redirects, sounds, music]) pair.Changed.Add(_ => ApplySettings());
        music.Changed.Add(static isOn =>
        {
            if (!isOn) Music.Stop();
        });
    }

    void ApplySettings() =>
        (player.respectTimer, player.respectRedirects, player.blockSounds, player.blockMusic) = (timers.Value, redirects.Value, !sounds.Value, !music.Value);
}
