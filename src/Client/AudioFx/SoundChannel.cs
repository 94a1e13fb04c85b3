namespace Everglow.AudioFx;

/// <summary>What kind of thing a sound is.</summary>
public enum SoundChannel { SFX, Music, Ambient, Master, Cinematic, CombatSelf, CombatOthers, WorldSFX, AmbientBed, UI, Jingle }
