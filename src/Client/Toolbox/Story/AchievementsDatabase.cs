namespace Everglow.Toolbox;

public enum AchievementType { Gameplay, Social, Minigame, Challenge }

/// <summary>Whether an achievement is earned at once or by counting.</summary>
public enum AchievementMode { Unlock, Increment }

/// <summary>The definition of an achievement, with its ids in the stores of other companies.</summary>
[ForArchives]
public sealed class AchievementSettings
{
    public AchievementType type;
    public AchievementMode mode;
    public string name = "";
    public string icon = "";
    public string description = "";
    public string id = "";
    public bool steam, googlePlay, appleStore;
    public string steamAchievementId = "", googlePlayAchievementId = "", appleStoreAchievementId = "";
}

/// <summary>All achievements that there are.</summary>
[ForArchives]
public sealed class AchievementsDatabase
{
    public List<AchievementSettings> achievements = [];

    public AchievementSettings? Find(string id) => achievements.Find(one => one.id == id);

    /// <summary>Keeps the achievements that the server names, in its order; unknown ones are added by their id.</summary>
    public void UpdateAchievementList(IReadOnlyList<string>? ids)
    {
        if (ids != null) achievements = [.. ids.Select(id => Find(id) ?? new() { id = id, name = id })];
    }
}
