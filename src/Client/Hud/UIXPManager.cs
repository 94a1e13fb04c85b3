using Everglow.Engine.Animation;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;

namespace Everglow.Hud;

/// <summary>The progress to the next level.</summary>
public sealed class UIXPManager : Singleton<UIXPManager>
{
    [Required] public TextLabel levelString = null!;
    /// <summary>The bar that fills with the experience of the level.</summary>
    [Required] public Image RankFill = null!;
    /// <summary>A glow at the end of the bar when it has moved.</summary>
    public UiRect? RankShine;
    public TweenPlayer? RankShineTween;
    public float markerOffset;

    (int, int) shown = (-1, -1);

    protected override void OnEnabled()
    {
        Hear(PlayerInfo.MoneyUpdated, RefreshAll);
        RefreshAll();
    }

    public void RefreshAll()
    {
        if (Entity.myPlayerData.Info is { } info) UpdateLevelXPBar(info.Exp, info.ExpToLevel);
    }

    public void UpdateLevelXPBar(int num, int max)
    {
        if (shown == (num, max)) return;
        bool isFirst = shown.Item1 < 0;
        shown = (num, max);
        levelString.Text = string.Create(CultureInfo.InvariantCulture, $"{num:N0} / {max:N0} XP");
        RankFill.FillAmount = max == 0 ? 0 : (float)num / max;
        MoveEdgeShine(RankFill, RankShine, true);
        if (isFirst || RankShineTween == null) return;
        RankShineTween.Object.IsActive = true;
        RankShineTween.Restart();
    }

    /// <summary>Moves the glow to the end of a bar.</summary>
    public void MoveEdgeShine(Image bar, UiRect? marker, bool fillsLeftToRight)
    {
        if (marker == null) return;
        float along = bar.Rect.Size.X * (fillsLeftToRight ? bar.FillAmount - 0.5f : 0.5f - bar.FillAmount);
        marker.Place = marker.Place with { X = along + markerOffset };
    }
}
