using Everglow.Audio;

namespace Everglow.World;

// What is heard of a map, and what of it goes along into the next.
public sealed partial class Area
{
    /// <summary>The music of the map; 0 is none. The map's scripts may choose another piece.</summary>
    [CodeOnly] public int SoundtrackID { get; set; }

    protected override void OnEnabled() => Music.Clear();

    /// <summary>Plays the music of the map, also after something else has played.</summary>
    public void EnableBGM()
    {
        if (SoundtrackID > 0) Music.Play(SoundtrackID, SoundChannel.Music, true, 0);
    }

    void StartMusic(MapPrefab map)
    {
        Library.Load<Template>("Audio Objects/Music")?.Instantiate(map.Transform);
        EnableBGM();
    }

    /// <summary>The next map keeps the music if it is its own too; without a next map all of it ends.</summary>
    static void HandOverSounds(Area? next)
    {
        if (next == null) AudioManager.LeaveArea();
        AudioManager.CarryOverStreams(next?.SoundtrackID ?? 0);
        if (next == null) AudioManager.ReleaseUnclaimed();
    }
}
