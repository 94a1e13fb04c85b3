using Everglow.Audio;
using Everglow.Engine.Text;

namespace Everglow.Story;

/// <summary>Announces achievements over the game, the newest on top.</summary>
public sealed class UIAchievementManager : Component
{
    const float BoxTime = 2;

    [Required] public Template boxPrefab = null!;

    protected override void OnEnabled() => Hear(ResponseQuestComplete.Answered, answer =>
    {
        if (answer is { Success: true, NotificationType: (int)Quest.NotificationTypes.Achievement }) ShowAchievement($"{answer.Title} - {answer.Message}");
    });

    public void ShowAchievement(string text)
    {
        var box = boxPrefab.Instantiate(Transform);
        if (box.GetBelow<TextLabel>() is { } label) label.Text = text;
        box.Transform.Index = 0;
        box.Destroy(BoxTime);
        AudioManager.Play("SFX_Achievement_Unlock");
    }
}
