using Everglow.Core;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Toolbox;

namespace Everglow.Client.Tests.Story;

public sealed class AchievementTests
{
    [Fact]
    public void Achievements_that_a_store_has_yet_to_hear_of_belong_to_their_character()
    {
        var manager = new SceneObject("Achievements").Add<AchievementsManager>();
        manager.database.achievements = [new() { id = "lamps", mode = AchievementMode.Increment }, new() { id = "lit" }];
        void Play(int character)
        {
            Entity.myPlayerData = new();
            Player.createMainPlayer(new ComUserData { uid = character, Name = "Rowan", strGender = "M", intLevel = 10 });
            manager.SyncPlayerState();
        }

        Play(12);
        manager.AddToAchievement("lamps", 3);
        manager.QueuePendingUnlock("lit");
        manager.QueuePendingUnlock("lamps");
        manager.QueuePendingUnlock("lit");
        Assert.Equal("""{"ids":["lit","lamps"]}""", ServerStore.GetText("AchPendingUnlocks_12"));
        Play(13);
        Assert.Equal((0, 0), (manager.Counts["lamps"], manager.Pending.Count));
        Play(12);
        Assert.Equal(["lit", "lamps"], manager.Pending);
        ServerStore.SetText("AchPendingUnlocks_12", "");
    }
}
