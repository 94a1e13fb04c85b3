namespace Everglow.Story;

/// <summary>Whose quests a window shows: those that an NPC offers, or the player's own.</summary>
public enum QuestMode { Quest, Log }
