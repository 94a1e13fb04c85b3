namespace Everglow.Story;

public enum QuestObjectiveType { Turnin, Killcount, Interact, Talk, Apop, Cutscene }
