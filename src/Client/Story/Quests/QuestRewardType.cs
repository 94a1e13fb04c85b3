namespace Everglow.Story;

public enum QuestRewardType { Static, Roll, Choose, Random }
