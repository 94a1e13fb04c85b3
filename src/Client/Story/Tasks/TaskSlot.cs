using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Story;

/// <summary>A task in a list: how far it is, what it gives, and the buttons to go there and to claim the reward.</summary>
public sealed class TaskSlot : Component
{
    [Required] public TextLabel titleText = null!, goldRewardText = null!, expRewardText = null!, effortCoinsRewardText = null!,
        progressValueText = null!;
    [Required] public Image progressFill = null!;
    [Required] public Button claimButton = null!;
    public Button? goButton;
    public SceneObject? claimedLabel, claimNotification;

    /// <summary>0 while it shows none.</summary>
    [CodeOnly] public int TaskId { get; private set; }

    public Signal<int> ClaimClicked { get; } = new();
    public Signal<int> GoClicked { get; } = new();

    protected override void OnCreated()
    {
        claimButton.Clicked.Add(() => ClaimClicked.Raise(TaskId));
        goButton?.Clicked.Add(() => GoClicked.Raise(TaskId));
    }

    public void Show(DailyTaskInfo? task, bool canGo, bool claimPending)
    {
        TaskId = task?.TaskID ?? 0;
        Object.IsActive = task != null;
        if (task == null) return;
        // The reward for all tasks keeps the title of its page.
        if (!task.IsCompleteAll) titleText.Text = task.Objective;
        goldRewardText.Text = $"x{task.RewardGold}";
        expRewardText.Text = $"x{task.RewardExp}";
        effortCoinsRewardText.Text = $"x{task.RewardAmount}";
        int required = Math.Max(0, task.TargetQty), current = Math.Clamp(task.CurrentQty, 0, required);
        progressFill.FillAmount = required < 1 ? 0 : (float)current / required;
        progressValueText.Text = $"{current}/{required}";
        bool isReady = task.ReadyToClaim && !claimPending;
        claimButton.Object.IsActive = !task.Completed;
        claimButton.Interactable = isReady;
        if (claimNotification != null) claimNotification.IsActive = isReady;
        if (claimedLabel != null) claimedLabel.IsActive = task.Completed;
        if (goButton != null) goButton.Object.IsActive = canGo && !task.Completed && !task.ReadyToClaim;
    }
}
