using Everglow.Audio;

namespace Everglow.World;

// The sounds of a map, and which of them go on in the next one.
public sealed partial class Area
{
    /// <summary>The music of the map; 0 for none. Scripts of the map may change it.</summary>
    [CodeOnly] public int SoundtrackID { get; set; }

    protected override void OnEnabled() => Music.Clear();

    /// <summary>Plays the music of the map, also after other music.</summary>
    public void EnableBGM()
    {
        if (SoundtrackID > 0) Music.Play(SoundtrackID, SoundChannel.Music, true, 0);
    }

    void StartMusic(MapPrefab map)
    {
        Library.Load<Template>("Audio Objects/Music")?.Instantiate(map.Transform);
        EnableBGM();
    }

    /// <summary>The next map keeps the music if it has the same; without a next map all music ends.</summary>
    static void HandOverSounds(Area? next)
    {
        if (next == null) AudioManager.LeaveArea();
        AudioManager.CarryOverStreams(next?.SoundtrackID ?? 0);
        if (next == null) AudioManager.ReleaseUnclaimed();
    }
}
