using Everglow.Core.Util;
using Everglow.Engine.Animation;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Hud;

/// <summary>How far the player is on the way to the next level, and which class the player has.</summary>
public sealed class UIXPManager : Singleton<UIXPManager>
{
    const float ShineTime = 1.2f;

    [Required] public TextLabel levelString = null!, rankString = null!;
    /// <summary>These two show the level.</summary>
    [Required] public Image RankFill = null!, RankShine = null!;
    /// <summary>These two show the class.</summary>
    [Required] public Image XPFill = null!, XPShine = null!;
    public float markerOffset;

    (int Num, int Max) level = (-1, -1);
    Tween? shine;

    protected override void OnEnabled()
    {
        RankShine.Object.IsActive = XPShine.Object.IsActive = false;
        Hear(PlayerInfo.MoneyUpdated, RefreshAll);
        RefreshAll();
    }

    public void RefreshAll()
    {
        if (Entity.myPlayerData.Info is { } info) UpdateLevelXPBar(info.Exp, info.ExpToLevel);
        UpdateRankXPBar();
    }

    public void UpdateLevelXPBar(int num, int max)
    {
        if (level == (num, max)) return;
        bool isNews = level.Num >= 0;
        level = (num, max);
        levelString.Text = string.Create(CultureInfo.InvariantCulture, $"{num:N0} / {max:N0} XP");
        RankFill.FillAmount = max == 0 ? 0 : Num.Clamp01((float)num / max);
        MoveEdgeShine(RankFill, RankShine, true);
        if (isNews) Shine(RankShine);
    }

    // Nothing counts the ranks of classes yet, so only the name is told.
    public void UpdateRankXPBar()
    {
        if (Entity.mainPlayer?.className is not { Length: > 0 } name) return;
        (rankString.Text, XPFill.FillAmount) = (name, 0);
    }

    void Shine(Image marker)
    {
        shine?.Kill();
        marker.Object.IsActive = true;
        marker.Color = marker.Color with { A = 1 };
        shine = Tween.To(() => marker.Color.A, alpha => marker.Color = marker.Color with { A = alpha }, 0, ShineTime).Bind(marker);
    }

    /// <summary>Puts a marker where a bar's filled part ends.</summary>
    public void MoveEdgeShine(Image? bar, Image? marker, bool fillsLeftToRight)
    {
        if (!bar.IsAlive() || !marker.IsAlive()) return;
        float way = bar.Rect.Size.X * (bar.FillAmount - 0.5f);
        marker.Rect.Place = marker.Rect.Place with { X = (fillsLeftToRight ? way : -way) + markerOffset };
    }
}
