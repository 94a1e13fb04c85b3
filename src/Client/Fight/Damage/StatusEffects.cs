namespace Everglow.Combat;

public enum StatusEffects { Normal, Stun, Root, Unroot }
