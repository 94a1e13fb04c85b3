using Everglow.Engine.Animation;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;

namespace Everglow.Hud;

/// <summary>The progress to the next level, and to the next rank of the player's class.</summary>
public sealed class UIXPManager : Singleton<UIXPManager>
{
    [Required] public TextLabel levelString = null!, rankString = null!;
    /// <summary>The bar that fills with the experience of the level.</summary>
    [Required] public Image RankFill = null!;
    /// <summary>The bar that fills with the points of the class, from the right.</summary>
    [Required] public Image XPFill = null!;
    /// <summary>A glow at the end of a bar when it has moved.</summary>
    public UiRect? RankShine, XPShine;
    public TweenPlayer? RankShineTween, XPShineTween;
    public float markerOffset;

    (int, int) shown = (-1, -1);
    (InventoryItem? Class, int Points) shownRank;

    protected override void OnEnabled() => RefreshAll();

    /// <summary>Levels, rewards, a change of class and a sign-in all change what is shown.</summary>
    protected override void OnUpdate() => RefreshAll();

    public void RefreshAll()
    {
        if (Entity.myPlayerData.Info is { } info) UpdateLevelXPBar(info.Exp, info.ExpToLevel);
        UpdateRankXPBar();
    }

    public void UpdateLevelXPBar(int num, int max)
    {
        if (shown == (num, max)) return;
        bool isFirst = shown.Item1 < 0;
        shown = (num, max);
        levelString.Text = $"{num:N0} / {max:N0} XP";
        RankFill.FillAmount = max == 0 ? 0 : (float)num / max;
        MoveEdgeShine(RankFill, RankShine, true);
        if (!isFirst) Shine(RankShineTween);
    }

    public void UpdateRankXPBar()
    {
        if (Entity.myPlayerData.playerInventory.Class is not { classRank: { } rank } job)
        {
            if (shownRank.Class == null && Entity.mainPlayer != null) (rankString.Text, XPFill.FillAmount) = ("", 0);
            return;
        }
        if (shownRank == (job, rank.rawValue)) return;
        bool isFirst = shownRank.Class == null;
        shownRank = (job, rank.rawValue);
        rankString.Text = $"{job.Name}, {rank.getProgressToRank()}";
        XPFill.FillAmount = rank.getProgressPercent();
        MoveEdgeShine(XPFill, XPShine, false);
        if (!isFirst) Shine(XPShineTween);
    }

    static void Shine(TweenPlayer? glow)
    {
        if (glow == null) return;
        glow.Object.IsActive = true;
        glow.Restart();
    }

    /// <summary>Moves the glow to the end of a bar.</summary>
    public void MoveEdgeShine(Image bar, UiRect? marker, bool fillsLeftToRight)
    {
        if (marker == null) return;
        float along = bar.Rect.Size.X * (fillsLeftToRight ? bar.FillAmount - 0.5f : 0.5f - bar.FillAmount);
        marker.Place = marker.Place with { X = along + markerOffset };
    }
}
