namespace Everglow.Quests;

public enum QuestRewardType { Static, Roll, Choose, Random }
