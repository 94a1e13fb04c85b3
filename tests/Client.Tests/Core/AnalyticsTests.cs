using Everglow.Core;

namespace Everglow.Client.Tests.Core;

/// <summary>What the operator's service for analytics is told, and that its troubles are not the player's.</summary>
public sealed class AnalyticsTests : OnBareServer
{
    sealed class Service : IAnalyticsService
    {
        public readonly List<string> Told = [];

        public Service() => VorlanAnalytics.Service = this;      // before the game starts
        public void Start(string build) => Told.Add("start " + build);
        public void SendError(ErrorSeverity severity, string message) => throw new IOException("full");
        public void SendProgression(ProgressionStatus status, string name, int score) => Told.Add($"{(int)status} {name} {score}");
    }

    readonly Service service = new();

    [Fact]
    public void The_service_starts_with_the_game_and_hears_of_levels_and_quests()
    {
        game.Enter();
        TellAndWait("""{"Cmd":"getQuests","quests":{"5":{"QuestID":5,"Name":"Wolves","NotificationType":1}}}""",
            """{"Cmd":"LevelUp","unm":"Rowan","Level":4,"HPMax":300}""", """{"Cmd":"LevelUp","unm":"Finn","Level":9,"HPMax":300}""",
            """{"Cmd":"QComp","ID":5,"Success":true,"NotificationType":1}""");
        VorlanAnalytics.SendErrorEvent(ErrorSeverity.Error, "an archive");
        Assert.Equal(["start " + Main.Version, "2 LevelUp 4", "2 Wolves 5"], service.Told);

        VorlanAnalytics.Service = service;                       // as if it had not been started
        VorlanAnalytics.SendLevelUpEvent(5);
        VorlanAnalytics.Service = new LocalAnalytics();
        Assert.Equal(3, service.Told.Count);
    }
}
