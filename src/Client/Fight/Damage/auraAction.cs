/*
 * Names three aura actions; Add, being zero, is the default value.
 */
namespace Everglow.Fight;

public enum auraAction { Add, Remove, Immune }
