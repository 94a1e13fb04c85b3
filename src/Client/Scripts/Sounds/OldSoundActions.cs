using Everglow.Audio;
using Everglow.Engine.Audio;
using Everglow.World;

namespace Everglow.Scripts;

// Steps of older maps. New ones use AS_PlaySoundAudio and AS_StopSoundAudio.

[ForArchives]
public sealed class AS_Play : AS_PlaySoundAudio;
[ForArchives]
public sealed class AS_Stop : AS_StopSoundAudio;

/// <summary>Plays a sound.</summary>
[ForArchives]
public class AS_SFX_AudioClip : ActionScript
{
    public Sound? audioClip;
    [PlayableChannel] public SoundChannel channel;

    public override string CustomInspectorName() => audioClip == null ? "Play Sound ( NULL!! )" : $"Play Sound: <b>{audioClip.Name}</b>";

    public override void StartAction()
    {
        if (audioClip != null) AudioManager.Play(SoundRequest.For(audioClip, channel));
    }
}

[ForArchives]
public sealed class AS_AudioClip : AS_SFX_AudioClip;

/// <summary>Plays one of several sounds.</summary>
[ForArchives]
public sealed class AS_SFX_AudioClipList : ActionScript
{
    public List<Sound> audioClips = [];
    public ListSelectionMode selectionMode;
    [PlayableChannel] public SoundChannel channel;
    int lastClipIndex = -1;

    public override string CustomInspectorName() => $"Play Sound ({Labels.Count(audioClips, selectionMode, "clips") ?? " NULL!! "})";

    public override void StartAction()
    {
        if (ListUtil.GetNext(audioClips, selectionMode, ref lastClipIndex) is { } clip) AudioManager.Play(SoundRequest.For(clip, channel));
    }
}

/// <summary>Plays a sound by its name.</summary>
[ForArchives]
public class AS_SFX_Engine : ActionScript
{
    public string SoundFX_String = "SFX_Hit1";

    public override string CustomInspectorName() => $"Play Sound ({SoundFX_String})";
    public override void StartAction() => AudioManager.Play(SoundFX_String);
}

/// <summary>The same, with a list of names to choose from.</summary>
[ForArchives]
public sealed class AS_PlaySoundsFX_String : AS_SFX_Engine
{
    public enum SFXName
    {
        UseCustomString, SFX_Hit1, SFX_Hit2, SFX_Hit3, SFX_Equip, SFX_ClickMagic, SFX_ClickBig, SFX_Click, SFX_Coins, SFX_Bad,
        SFX_Evil, SFX_Fire, SFX_Water, SFX_Heal, SFX_Good, SFX_VeryGood, SFX_Miss, SFX_Energy, SFX_Block_A, SFX_Block_B, SFX_Block_C,
        SFX_Block_D, SFX_Block_E, SFX_Block_F, SFX_Block_G, SFX_Block_H, SFX_Whoosh_Light_A, SFX_Whoosh_Light_B, SFX_Whoosh_Light_C,
        SFX_Whoosh_Light_D, SFX_Whoosh_Medium_A, SFX_Whoosh_Medium_B, SFX_Whoosh_Medium_C, SFX_Whoosh_Medium_D, SFX_Whoosh_Heavy_A,
        SFX_Whoosh_Heavy_B, SFX_Whoosh_Heavy_C, SFX_Whoosh_Heavy_D, SFX_Whoosh_Axe_A, SFX_Whoosh_Axe_B, SFX_Whoosh_Axe_C, SFX_Whoosh_Axe_D,
        SFX_Whoosh_Blade_A, SFX_Whoosh_Blade_B, SFX_Whoosh_Blade_C, SFX_Whoosh_Blade_D, SFX_Whoosh_Dagger_A, SFX_Whoosh_Dagger_B,
        SFX_Whoosh_Dagger_C, SFX_Whoosh_Dagger_D, SFX_Whoosh_Knife_A, SFX_Whoosh_Knife_B, SFX_Whoosh_Knife_C, SFX_Whoosh_Knife_D,
        SFX_Whoosh_Shortsword_A, SFX_Whoosh_Shortsword_B, SFX_Whoosh_Shortsword_C, SFX_Whoosh_Shortsword_D, SFX_PowerUp_Sword_A,
        SFX_PowerUp_Sword_B, SFX_PowerUp_Sword_C, SFX_Miss_A, SFX_Miss_B, SFX_Miss_C, SFX_Impact_Bone_A, SFX_Impact_Bone_B,
        SFX_Impact_Bone_C, SFX_Impact_Earth_A, SFX_Impact_Earth_B, SFX_Impact_Earth_C, SFX_Impact_Fire_A, SFX_Impact_Fire_B,
        SFX_Impact_Fire_C, SFX_Impact_Flesh_A, SFX_Impact_Flesh_B, SFX_Impact_Flesh_C, SFX_Impact_Ghost_A, SFX_Impact_Ghost_B,
        SFX_Impact_Ghost_C, SFX_Impact_Ice_A, SFX_Impact_Ice_B, SFX_Impact_Ice_C, SFX_Impact_Lightning_A, SFX_Impact_Lightning_B,
        SFX_Impact_Lightning_C, SFX_Impact_Metal_A, SFX_Impact_Metal_B, SFX_Impact_Metal_C, SFX_Impact_Nature_A, SFX_Impact_Nature_B,
        SFX_Impact_Nature_C, SFX_Impact_Water_A, SFX_Impact_Water_B, SFX_Impact_Water_C, SFX_Quest_Accept, SFX_Level_Up, sfx_mage_explosion,
        sfx_mage_fireball_cast, sfx_mage_ice_cast, sfx_mage_ice_impact, sfx_mage_shield, sfx_mage_magic_missile, sfx_mage_missile_impact,
        sfx_healer_aa, sfx_healer_energyflow, sfx_healer_healingword, sfx_healer_heartbeat, sfx_healer_holy, sfx_healer_impact,
        sfx_rogue_aa, sfx_rogue_viperskiss, sfx_rogue_footwork, sfx_rogue_footwork2, sfx_rogue_stilleto, sfx_rogue_opportunitystrike,
        sfx_warrior_aa, sfx_warrior_decisivestrike, sfx_warrior_imbalancingstrike, sfx_warrior_onguard, sfx_warrior_preparedstrike,
        SFX_DragonSlayer_1A, SFX_DragonSlayer_1B, SFX_DragonSlayer_1C, SFX_DragonSlayer_2A, SFX_DragonSlayer_3A, SFX_DragonSlayer_3B,
        SFX_DragonSlayer_4A, SFX_DragonSlayer_4B, SFX_DragonSlayer_5A, Magic_Spell_Shield4, Chest_Locked, Chest_Common, Chest_Uncommon,
        Chest_Rare, TreasureChestOpen, SFX_DragonSlayer_1Combo, SFX_DragonSlayer_3Full,
    }

    public SFXName SelectedSFX;

    public override void StartAction()
    {
        if (SelectedSFX != SFXName.UseCustomString) SoundFX_String = SelectedSFX.ToString();
        base.StartAction();
    }
}

/// <summary>Plays one of several sounds by its name.</summary>
[ForArchives]
public sealed class AS_SFX_EngineList : ActionScript
{
    const string Usual = "SFX_Hit1";

    public List<string> soundFXNames = [Usual];
    public ListSelectionMode selectionMode;
    int lastSoundFXIndex = -1;

    public override string CustomInspectorName() => $"Play Sound ({Labels.Count(soundFXNames, selectionMode, "sounds") ?? Usual})";

    public override void StartAction()
    {
        if (soundFXNames is not { Count: > 0 }) soundFXNames = [Usual];
        AudioManager.Play(ListUtil.GetNext(soundFXNames, selectionMode, ref lastSoundFXIndex));
    }
}

/// <summary>Plays a source of the map.</summary>
[ForArchives]
public sealed class AS_PlayAudioSource : LeavableSound
{
    public AudioSource? audioSource;
    public List<Sound> audioClips = [];
    public ListSelectionMode selectionMode;
    public float delayStart, fadeInTime = 2, targetVolume = 1, minPitch = 1, maxPitch = 1;
    public bool restart, stopOnLeave = true;
    public float fadeOutTime = 2;
    int lastClipIndex = -1;

    AudioSource? Source => audioSource.OrNull() ?? Object.GetAbove<AudioSource>(true);

    public override string CustomInspectorName() =>
        $"Play Audio Source: <b>{Labels.Count(audioClips, selectionMode, "clips") ?? Source?.Sound?.Name ?? "( NULL!! )"}</b>";
    public override void StartAction() =>
        PlacedSound.Play(Source, audioClips, selectionMode, ref lastClipIndex, delayStart, fadeInTime, targetVolume, minPitch,
            maxPitch, restart);

    protected override void OnPlayerLeaves()
    {
        if (stopOnLeave) AudioManager.Stop(Source, fadeOutTime);
    }
}

/// <summary>Stops a source of the map.</summary>
[ForArchives]
public sealed class AS_StopAudioSource : ActionScript
{
    public AudioSource? audioSource;
    public float fadeOutTime = 2;

    AudioSource? Source => audioSource.OrNull() ?? Object.GetAbove<AudioSource>(true);

    public override string CustomInspectorName() => $"Stop Audio Source: <b>{Source?.Sound?.Name ?? "( NULL!! )"}</b>";
    public override void StartAction() => AudioManager.Stop(Source, fadeOutTime);
}

/// <summary>Changes the music of the map.</summary>
[ForArchives]
public sealed class AS_PlayBackgroundMusic : ActionScript
{
    public int soundTrackID = 1;
    [PlayableChannel] public SoundChannel channel = SoundChannel.Music;

    public override string CustomInspectorName() =>
        channel == SoundChannel.Music ? $"Play Background Music ({soundTrackID})" : $"Play {channel} Track ({soundTrackID})";

    public override void StartAction() => Music.Play(soundTrackID, channel, true);
}

/// <summary>Changes the music of the map to one of several pieces.</summary>
[ForArchives]
public sealed class AS_PlayBackgroundMusicFromList : ActionScript
{
    public List<int> soundTrackIDs = [];
    public ListSelectionMode selectionMode;
    [PlayableChannel] public SoundChannel channel = SoundChannel.Music;
    int lastTrackIndex = -1;

    public override string CustomInspectorName() =>
        $"Play {(channel == SoundChannel.Music ? "Background Music" : $"{channel} Track")} "
            + $"({Labels.Count(soundTrackIDs, selectionMode, "tracks") ?? " NONE SET! "})";

    public override void StartAction()
    {
        if (soundTrackIDs is not { Count: > 0 })
            Log.Error($"{Object.Name} used AS_PlayBackgroundMusicFromList but the soundtrack ID list is empty!");
        else Music.Play(ListUtil.GetNext(soundTrackIDs, selectionMode, ref lastTrackIndex), channel, true);
    }
}

/// <summary>Plays other music while its state lasts.</summary>
[ForArchives]
public sealed class AS_PlayTemporaryMusic : ActionScript
{
    public int soundTrackID = 1;
    bool playing;

    public override string CustomInspectorName() => $"Play Temporary Music ({soundTrackID})";

    public override void StartAction()
    {
        if (soundTrackID <= 0) return;
        playing = true;
        Music.PlayOver(soundTrackID);
    }

    protected override void OnDisabled()
    {
        if (playing) Music.EndOver(soundTrackID);
        playing = false;
    }
}

/// <summary>Ends the music of the map.</summary>
[ForArchives]
public sealed class AS_StopBackgroundMusic : ActionScript
{
    public float fadeOutDuration;
    [PlayableChannel] public SoundChannel channel = SoundChannel.Music;

    public override string CustomInspectorName() => channel == SoundChannel.Music ? "Stop Background Music" : $"Stop {channel} Track";
    public override void StartAction() => Music.Stop(channel, fadeOutDuration);
}
