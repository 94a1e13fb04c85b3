using System.Numerics;
using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Story;

// The height of the page follows its content.
public sealed partial class UIQuestDetail
{
    const float minWindowHeight = 480, footerToScrollGap = 10, bottomScreenPadding = 96, objectivesSidePadding = 50;
    /// <summary>Room that the speaker needs left of the middle, and the page right of it.</summary>
    const float RoomOfSpeaker = 1130, RoomOfPage = 530;

    [Required] public ScrollView scrollRect = null!;
    [Required] public UiRect scrollbarRect = null!, footerRect = null!;
    [Required] public SceneObject footerRowMain = null!, footerRowSub = null!;
    [Required] public VerticalGroup objectivesLayout = null!;
    [Required] public UIDefaultButton keys = null!;

    UiRect rootRect = null!, scrollViewRect = null!, contentRect = null!;
    float maxWindowHeight, scrollTopInset;
    /// <summary>A page that follows another one is at least as high, so that a chain of quests does not jump.</summary>
    float? lockedHeight;

    void Measure()
    {
        (rootRect, scrollViewRect, contentRect) = ((UiRect)Transform, (UiRect)scrollRect.Transform, scrollRect.Content!);
        (maxWindowHeight, scrollTopInset) = (rootRect.Size.Y, -scrollViewRect.OffsetMax.Y);
    }

    /// <summary>After the content has changed.</summary>
    void ShapeNow()
    {
        RefreshFooterRows();
        Layout.Now(footerRect);
        Layout.Now(contentRect);
        CentreObjectiveColumn();
        ApplyAutoHeight();
        scrollRect.Position = new(0, 1);
        // Before a quest is handed in, a reward has to be chosen.
        if (status == QuestStatus.TurnIn && selectReward < 0 && contentRect.Size.Y <= scrollViewRect.Size.Y + 1
            && rewardRows.Find(static row => row.selectable)?.Object.Get<Button>() is { } choice)
        {
            keys.Begin(choice);
            return;
        }
        // The most important button comes first.
        foreach (var row in (SceneObject[])[footerRowMain, footerRowSub])
            foreach (var child in row.Transform.Children)
                if (child.Object.IsActive && child.Object.Get<Button>() is { } first)
                {
                    keys.Begin(first);
                    return;
                }
        keys.Begin(button_close);
    }

    protected override void OnLateUpdate()
    {
        CentreObjectiveColumn();
        ApplyAutoHeight();
    }

    void RefreshFooterRows()
    {
        RefreshFooterRow(footerRowMain);
        RefreshFooterRow(footerRowSub);
    }

    static void RefreshFooterRow(SceneObject row)
    {
        bool isAny = false;
        foreach (var child in row.Transform.Children) isAny |= child.Object.IsActive;
        row.IsActive = isAny;
    }

    void ApplyAutoHeight()
    {
        float bottom = footerToScrollGap + footerRect.Size.Y + footerRect.Place.Y;
        SetBottom(scrollViewRect, bottom);
        SetBottom(scrollbarRect, bottom);
        float wanted = MathF.Max(lockedHeight ?? 0, bottom + scrollTopInset + contentRect.Size.Y);
        float height = Math.Clamp(wanted, minWindowHeight, MathF.Max(RoomLimitedMaxHeight(), minWindowHeight));
        if (MathF.Abs(rootRect.Size.Y - height) >= 0.5f) rootRect.SetSize(1, height);
        MakeRoomForSpeaker();
    }

    static void SetBottom(UiRect rect, float bottom)
    {
        if (!Num.Near(rect.OffsetMin.Y, bottom)) rect.OffsetMin = rect.OffsetMin with { Y = bottom };
    }

    float RoomLimitedMaxHeight()
    {
        if (rootRect.Parent is not UiRect above) return maxWindowHeight;
        float room = above.Size.Y * rootRect.AnchorMax.Y + rootRect.OffsetMax.Y - bottomScreenPadding;
        return room > 0 ? MathF.Min(room, maxWindowHeight) : maxWindowHeight;
    }

    /// <summary>On a narrow screen the page moves to the right, so that the speaker's face stays visible.</summary>
    void MakeRoomForSpeaker()
    {
        if (rootRect.Parent is not UiRect above) return;
        float half = above.Size.X / 2, x = MathF.Max(0, MathF.Min(RoomOfSpeaker - half, half - RoomOfPage));
        if (!Num.Near(rootRect.Place.X, x)) rootRect.Place = rootRect.Place with { X = x };
    }

    /// <summary>Puts the objectives in the middle as one column, whatever their lengths.</summary>
    void CentreObjectiveColumn()
    {
        if (!questObjectivesSection.IsActive) return;
        float width = objectivesLayout.Rect.Size.X, usable = width - 2 * objectivesSidePadding, widest = 0;
        var rows = questObjectivesParent.Transform.Children;
        for (int i = 0; i < rows.Count; i++)
        {
            var child = rows[i];
            var text = child.Object.Get<UIRequiredItemTMP>()?.itemText ?? child.Object.Get<ItemRewardTMP>()?.itemName;
            if (text != null) widest = MathF.Max(widest, ((UiRect)child).Size.X - text.Rect.Size.X + text.PreferredWidth);
        }
        if (usable <= 0 || widest <= 0) return;
        float inset = MathF.Floor((width - MathF.Min(MathF.Ceiling(widest) + 2, usable)) / 2);
        if (objectivesLayout.Padding.X != inset)
            objectivesLayout.Padding = new Vector4(inset, inset, objectivesLayout.Padding.Z, objectivesLayout.Padding.W);
    }
}
