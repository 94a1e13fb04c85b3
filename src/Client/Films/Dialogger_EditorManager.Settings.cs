using Everglow.Editing;
using Everglow.Engine.Platform;
using Everglow.World;

namespace Everglow.Films;

// What staff choose for themselves, which is stored, and two marks of the film.
public sealed partial class Dialogger_EditorManager
{
    const string Order = "dl_order";

    [Required] public SettingPair autoKey = null!, autoAnimKey = null!, timers = null!, redirects = null!;
    [Required] public SettingPair sounds = null!, music = null!, guides = null!;

    /// <summary>Whether the list of the page begins with those who are seen (0), or goes by numbers (1).</summary>
    [Required] public PropertyRow order = null!;

    /// <summary>Marks of the whole film.</summary>
    [Required] public SettingPair invisibox = null!, musicOverride = null!;

    /// <summary>Whether the page keeps by itself what is changed on the stage.</summary>
    public bool autoKeyEnabled => autoKey.Value;
    /// <summary>Whether it keeps with that what everybody plays.</summary>
    public bool autoKeyAnims => autoAnimKey.Value;

    void PrepareSettings()
    {
        foreach (var pair in (ReadOnlySpan<SettingPair>)[timers, redirects, sounds, music, guides]) pair.Changed.Add(_ => ApplySettings());
        timers.Changed.Add(_ => RefreshButtonPressed());     // its time begins now, or ends
        order.Show($"{Store.GetInt(Order) ?? 0}");
        order.Edited.Add(() => Store.SetInt(Order, order.Whole));
        ShowMark(invisibox, "Invisibox");
        ShowMark(musicOverride, "OverrideMapMusic");
    }

    /// <summary>Tells the stage what staff have chosen.</summary>
    void ApplySettings()
    {
        (player.respectTimer, player.respectRedirects, player.ShowsGuides) = (timers.Value, redirects.Value, guides.Value);
        Button_MuteSounds(!sounds.Value);
        Button_MuteMusic(!music.Value);
    }

    void Button_MuteSounds(bool tf)
    {
        player.blockSounds = tf;
        if (tf) player.KillSounds();
    }

    void Button_MuteMusic(bool tf)
    {
        player.blockMusic = tf;
        if (tf) Music.Stop();
    }

    void ShowMark(SettingPair pair, string word)
    {
        Refreshed.Add(() => pair.Value = HasMark(word));
        pair.Changed.Add(isOn => SetMark(word, isOn));
    }
}
