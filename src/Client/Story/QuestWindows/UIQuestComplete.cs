using Everglow.Engine.Animation;
using Everglow.Engine.Text;
using Everglow.World;

namespace Everglow.Story;

/// <summary>A ribbon that names a completed quest, and then the next one.</summary>
public sealed class UIQuestComplete : Component
{
    const float Reading = 1.5f, ReadingNext = 2.3f, SizeOnHud = 0.8f;

    [Required] public TextLabel questStatusText = null!, questName = null!;
    [Required] public TweenPlayer TweenIntro = null!, TweenNextQuest = null!;

    Quest? quest, next;
    bool opensPage;

    /// <summary>Unrolls the ribbon for a completed quest.</summary>
    public static void Show(Quest quest, Transform? place)
    {
        if (Templates.Make("UI/QuestComplete 2026", place)?.Get<UIQuestComplete>() is not { } ribbon) return;
        (ribbon.quest, ribbon.questName.Text) = (quest, StringReplace.Replace(quest.Name));
        ribbon.Transform.Scale *= SizeOnHud;
    }

    /// <summary>Accepts the quest that follows a completed one, and the same one again if it repeats.</summary>
    /// <returns>The next quest, which may still be locked.</returns>
    public static Quest? AcceptNextQuestAfter(Quest quest)
    {
        if (quest.AutoRepeat) PlayerQuestData.Mine.acceptQuest(quest);
        if (Quests.GetNextQuest(quest) is not { } next) return null;
        Quest.CurrentQuest = next;
        PlayerQuestData.Mine.acceptQuest(next);
        return next;
    }

    protected override void OnEnabled()
    {
        Hear(Area.OnChangeAreaStart, () => Object.Destroy());
        Run(GoOn());
    }

    /// <summary>Begins again when a talk has hidden the ribbon meanwhile.</summary>
    IEnumerator<Wait> GoOn()
    {
        yield return Wait.NextFrame;
        if (quest is { } done)
        {
            yield return Wait.Seconds(Reading);
            quest = null;
            opensPage = !done.AutoTurnIn;
            if (AcceptNextQuestAfter(done) is { } follower && follower.isQuestAvailable()) next = follower;
        }
        if (next != null)
        {
            (questStatusText.Text, questName.Text) = ("NEW QUEST!", StringReplace.Replace(next.Name));
            TweenNextQuest.Restart();
            yield return Wait.Seconds(ReadingNext);
            if (opensPage && UIQuestDetail.Instance == null)
            {
                UIQuestDetail.Open(next, QuestMode.Quest);
                Object.Destroy();
                yield break;
            }
        }
        TweenIntro.PlayBackwards();
        yield return Wait.Seconds(TweenIntro.Time);
        Object.Destroy();
    }
}
