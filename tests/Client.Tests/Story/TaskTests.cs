using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Social;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Story;

public sealed class TaskTests : IDisposable
{
    const int Login = 1, Oil = 9;
    readonly GameRun game = new();

    public void Dispose() => game.Dispose();

    [Theory]
    [InlineData("off")]
    [InlineData("twice=taskClaim")]
    [InlineData("lose=taskClaim")]
    public void A_reward_is_paid_once_and_its_row_always_says_so(string trouble)
    {
        game.Enter("Staff Rowan");
        game.Do(() => UIChat.sendCommand("/dailies"));
        game.Until(() => DailyTaskState.Tasks.Count > 0, "the tasks");
        game.Trouble(trouble);
        int gold = Entity.myPlayerData.Info!.Gold;
        game.Do(() => FindRow(Login)!.claimButton.Click());
        game.Do(() => FindRow(Login)!.claimButton.Click());
        game.Frames(500);
        Assert.Equal((gold + 10, true, false),
            (Entity.myPlayerData.Info.Gold, FindRow(Login)!.claimedLabel!.IsActive, FindRow(Login)!.claimButton.Object.IsActive));
        Assert.NotEqual("Unable to claim that task right now.", UINotify.messageText?.Text);
    }

    [Fact]
    public void The_tasks_are_asked_for_again_if_no_answer_comes()
    {
        game.Enter("Staff Rowan");
        game.Trouble("lose=dailyTasks");
        game.Do(() => UIChat.sendCommand("/dailies"));
        game.Frames(300);
        Assert.Empty(DailyTaskState.Tasks);
        game.Trouble("off");
        game.Until(() => FindRow(Login) != null, "the tasks");
    }

    [Fact]
    public void A_task_leads_to_the_place_of_its_quest()
    {
        game.Enter("Staff Rowan");
        game.Do(() => UIChat.sendCommand("/dailies"));
        game.Until(() => FindRow(Oil)?.goButton!.Object.IsActive == true, "the way");
        game.Do(() => FindRow(Oil)!.goButton!.Click());
        game.Do(() => UIConfirmation.instance!.ClickYes());
        game.Until(() => Area.currentArea is { mapName: "mumblewood" }, "the wood");
    }

    [Fact]
    public void A_controller_reads_a_list_to_its_end_also_without_a_button_there()
    {
        game.Enter("Staff Rowan");
        game.Do(() => UIChat.sendCommand("/dailies"));
        game.Until(() => DailyTaskState.Tasks.Count > 0, "the tasks");
        game.Do(static () => GameWindows.Find<DailyWeeklyTasksMenu>()!.weeklyTab.IsOn = true);
        for (int i = 0; i < 16; i++)
        {
            FakeDevices.Press("<Gamepad>/dpad/down");
            game.Frames(3);
            FakeDevices.Release("<Gamepad>/dpad/down");
            game.Frames(3);
        }
        Assert.Equal(0, GameWindows.Find<DailyWeeklyTasksMenu>()!.weekly.Object.GetBelow<ScrollView>()!.Position.Y);
    }

    static TaskSlot? FindRow(int id)
    {
        var rows = new List<TaskSlot>();
        GameWindows.Find<DailyWeeklyTasksMenu>()!.Object.GetAllBelow(rows, true);
        return rows.Find(row => row.TaskId == id);
    }
}
