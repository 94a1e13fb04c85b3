/*
 * Lists the states that StatusEffect sets; Normal, being zero, is the default.
 */
namespace Everglow.Fight;

public enum StatusEffects { Normal, Stun, Root, Unroot }
