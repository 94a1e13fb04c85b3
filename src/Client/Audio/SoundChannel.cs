namespace Everglow.Audio;

/// <summary>What kind of thing a sound is; the player sets the volume of each.</summary>
public enum SoundChannel { SFX, Music, Ambient, [VolumeOnly] Master, Cinematic, CombatSelf, CombatOthers, WorldSFX, AmbientBed, UI, Jingle }

/// <summary>Marks a channel that only sets a volume; nothing plays on it.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class VolumeOnlyAttribute : Attribute;

/// <summary>Marks a field that names a channel on which something is played.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class PlayableChannelAttribute : Attribute;

/// <summary>Which sound is stopped when a channel is full.</summary>
public enum StealMode { Priority, Oldest, Farthest, None }

/// <summary>What a long sound does when the player goes to another map.</summary>
public enum AreaChange { Stop, KeepSameTrack, KeepPlaying }

/// <summary>Whose sound it is; the channel table leads some of these to channels of their own.</summary>
public enum SFXType { Cinematic, Dialogue, UI, Boss, MyCombat, Me, Combat, NotMe, Ambient, NotClassified }
