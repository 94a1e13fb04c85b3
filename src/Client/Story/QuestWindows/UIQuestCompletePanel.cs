using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Story;

/// <summary>Celebrates a completed quest: the title drops in, the rewards pop up, and the numbers count.</summary>
public sealed class UIQuestCompletePanel : Component
{
    [Required] public TextLabel titleText = null!, questNameText = null!, goldText = null!, expText = null!;
    [Required] public Graphic titleGlow = null!;
    [Required] public SceneObject underline = null!, itemRewardsParent = null!, numbers = null!, goldRow = null!, expRow = null!;
    [Required] public ParticleSystem coins = null!, sparkles = null!, confetti = null!;
    /// <summary>What the landing title shakes.</summary>
    [Required] public Transform shakeTarget = null!;
    public Vector2 shakePunch = new(0, -14);
    public float shakeDuration = 0.35f, titleStartScale = 2.4f, titleDropDuration = 0.45f, glowPeakAlpha = 0.85f, glowPeakScale = 1.5f,
        glowDuration = 0.9f,
        questNameDelay = 0.3f, rewardsDelay = 0.6f, rowStagger = 0.12f, rowPopDuration = 0.3f, countMinDuration = 1.2f,
        countMaxDuration = 2.5f, countStagger = 0.25f;

    Sequence? sequence;

    protected override void OnDisabled() => sequence?.Kill();

    /// <param name="quest">The completed quest.</param>
    /// <param name="chosenRewardID">The item that the player chose, or -1.</param>
    /// <param name="owner">The page, which makes the rows.</param>
    public void Play(Quest quest, int chosenRewardID, UIQuestDetail owner)
    {
        questNameText.Text = StringReplace.Replace(quest.Name);
        (goldRow.IsActive, expRow.IsActive) = (quest.Gold > 0, quest.Exp > 0);
        numbers.IsActive = goldRow.IsActive || expRow.IsActive;
        BuildRewardRows(quest, chosenRewardID, owner);
        sequence?.Kill();
        sequence = Tween.Sequence();
        sequence.Bind(this);
        DropTitle(sequence);
        PopRows(sequence, quest);
        PlayParticle(coins);
        PlayParticle(sparkles);
    }

    void BuildRewardRows(Quest quest, int chosenRewardID, UIQuestDetail owner)
    {
        itemRewardsParent.Transform.ClearChildren();
        if (quest.Rep > 0) owner.AddReputation(quest, itemRewardsParent.Transform);
        foreach (var (kind, items) in quest.Rewards ?? [])
            foreach (var item in items)
                if (kind == QuestRewardType.Static || kind == QuestRewardType.Choose && item.ID == chosenRewardID)
                    owner.AddItem(item, QuestRewardType.Static, itemRewardsParent.Transform);
    }

    void DropTitle(Sequence all)
    {
        float land = titleDropDuration * 0.8f;
        Begin(titleText, titleStartScale);
        Begin(questNameText, 0.85f);
        Begin(titleGlow, 0.4f);
        underline.Transform.Scale = new(0, 1, 1);
        all.Insert(0, Tween.Scale(titleText.Transform, Vector3.One, titleDropDuration).Ease(Ease.OutBack, 1.3f));
        all.Insert(0, Fade(titleText, 1, titleDropDuration * 0.5f));
        all.Call(land, OnTitleLanded);
        all.Insert(land, Tween.Scale(titleGlow.Transform, new(glowPeakScale), glowDuration).Ease(Ease.OutCubic));
        all.Insert(land, Fade(titleGlow, glowPeakAlpha, glowDuration * 0.2f));
        all.Insert(land + glowDuration * 0.2f, Fade(titleGlow, 0, glowDuration * 0.8f));
        all.Insert(land, Tween.Scale(underline.Transform, Vector3.One, 0.35f).Ease(Ease.OutCubic));
        all.Insert(questNameDelay, Tween.Scale(questNameText.Transform, Vector3.One, 0.3f).Ease(Ease.OutBack));
        all.Insert(questNameDelay, Fade(questNameText, 1, 0.25f));
    }

    static void Begin(Graphic it, float scale)
    {
        it.Transform.Scale = new(scale, scale, 1);
        it.Color = it.Color with { A = 0 };
    }

    static Tween Fade(Graphic it, float to, float time) =>
        Tween.To(() => it.Color.A, alpha => it.Color = it.Color with { A = alpha }, to, time);

    void PopRows(Sequence all, Quest quest)
    {
        float at = rewardsDelay, count = rewardsDelay;
        Pop(goldRow, goldText, quest.Gold);
        Pop(expRow, expText, quest.Exp);
        foreach (var row in itemRewardsParent.Transform.Children) Pop(row.Object);

        void Pop(SceneObject row, TextLabel? label = null, int amount = 0)
        {
            if (!row.IsActive) return;
            row.Transform.Scale = new(0, 0, 1);
            all.Insert(at, Tween.Scale(row.Transform, Vector3.One, rowPopDuration).Ease(Ease.OutBack));
            if (label != null)
            {
                float begins = MathF.Max(at, count);
                InsertCountUp(all, label, amount, begins);
                count = begins + countStagger;
            }
            at += rowStagger;
        }
    }

    /// <summary>Larger amounts take longer.</summary>
    void InsertCountUp(Sequence all, TextLabel label, int target, float at)
    {
        float duration = countMinDuration + (countMaxDuration - countMinDuration) * Num.Clamp01(MathF.Log10(Math.Max(target, 1)) / 5);
        float shown = 0;
        label.Text = "0";
        all.Insert(at, Tween.To(() => shown, value => label.Text = UIQuestDetail.InWords((int)(shown = value)), target, duration)
            .Ease(Ease.OutSine));
        all.Call(at + duration, () => label.Text = UIQuestDetail.InWords(target));
        all.Insert(at + duration, Tween.Punch(label.Transform, new(0.25f), 0.3f, 6, 0.6f));
    }

    void OnTitleLanded()
    {
        PlayParticle(confetti);
        Tween.PunchPlace(shakeTarget, shakePunch, shakeDuration, 10, 0.6f);
    }

    static void PlayParticle(ParticleSystem it)
    {
        it.Object.IsActive = true;
        it.Stop(clear: true);
        it.Play();
    }
}
