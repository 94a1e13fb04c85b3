namespace Everglow.Quests;

public enum QuestObjectiveType { Turnin, Killcount, Interact, Talk, Apop, Cutscene }
