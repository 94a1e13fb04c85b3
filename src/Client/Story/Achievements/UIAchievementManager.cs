using Everglow.Audio;
using Everglow.Engine.Text;

namespace Everglow.Story;

/// <summary>Announces achievements over the game, the newest on top.</summary>
public sealed class UIAchievementManager : Component
{
    const float BoxTime = 2;

    [Required] public Template boxPrefab = null!;

    readonly List<string> waiting = [];

    // Talks and the pages of quests hide it, and that is when most achievements are earned.
    protected override void OnCreated() => ResponseQuestComplete.Answered.Add(Take);
    protected override void OnDestroyed() => ResponseQuestComplete.Answered.Remove(Take);

    void Take(ResponseQuestComplete answer)
    {
        if (answer is not { Success: true, NotificationType: (int)Quest.NotificationTypes.Achievement }) return;
        waiting.Add($"{answer.Title} - {answer.Message}");
        if (IsRunning) ShowWaiting();
    }

    protected override void OnEnabled() => ShowWaiting();

    void ShowWaiting()
    {
        waiting.ForEach(ShowAchievement);
        waiting.Clear();
    }

    public void ShowAchievement(string text)
    {
        var box = boxPrefab.Instantiate(Transform);
        if (box.GetBelow<TextLabel>() is { } label) label.Text = text;
        box.Transform.Index = 0;
        box.Destroy(BoxTime);
        AudioManager.Play("SFX_Achievement_Unlock");
    }
}
