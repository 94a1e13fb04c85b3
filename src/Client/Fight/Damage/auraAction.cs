namespace Everglow.Combat;

public enum auraAction { Add, Remove, Immune }
