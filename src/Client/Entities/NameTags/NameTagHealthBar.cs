using System.Numerics;
using Everglow.Engine.Ui;
using Everglow.Settings;
using Everglow.Ui;

namespace Everglow.Entities;

/// <summary>The health bar over an entity's head, for players who switch it on.</summary>
public sealed class NameTagHealthBar : Component
{
    [Required] public Image fill = null!;
    public PendingFillBar? pending;
    public Color playerColor = new(0.24f, 0.84f, 0.29f), monsterColor = new(0.86f, 0.16f, 0.16f);
    public Vector2 monsterOffset = new(0, -20);

    Entity? owner;
    float lastPercent = -1;

    /// <summary>Adds a bar to a name tag.</summary>
    /// <param name="siblingIndex">Its place among the tag's children; -1 for the last.</param>
    public static NameTagHealthBar? Attach(Entity entity, Transform parent, int siblingIndex, bool useMonsterOffset)
    {
        if (Templates.Make("UI/NameTagHealthBar", parent) is not { } made) return null;
        made.Name = nameof(NameTagHealthBar);
        if (made.Get<NameTagHealthBar>() is not { } bar)
        {
            Log.Error("NameTagHealthBar: prefab is missing its NameTagHealthBar component");
            made.Destroy();
            return null;
        }
        if (useMonsterOffset && made.Transform is UiRect rect)
            (rect.AnchorMin, rect.AnchorMax, rect.Pivot, rect.Place) = (new(0.5f), new(0.5f), new(0.5f), bar.monsterOffset);
        if (siblingIndex >= 0) made.Transform.Index = siblingIndex;
        bar.Bind(entity);
        return bar;
    }

    public void Bind(Entity entity)
    {
        owner = entity;
        fill.Color = entity.isPlayer ? playerColor : monsterColor;
        // Not only while enabled: a hidden bar must notice that it may be shown again.
        SettingsManager.NameTagHealthBarsUpdated.Add(Apply);
        Apply(SettingsManager.ShowNameTagHealthBars);
        Refresh();
    }

    void Apply(bool showsBars) => Object.IsActive = showsBars;

    protected override void OnUpdate() => Refresh();

    void Refresh()
    {
        if (owner is not { } it) return;
        int most = it.MaxHP;
        pending?.Set(it.HP, it.PendingHP, most);
        float percent = most <= 0 ? 0 : Num.Clamp01((float)it.HP / most);
        if (Num.Near(percent, lastPercent)) return;
        lastPercent = percent;
        fill.Rect.AnchorMax = new(percent, 1);
    }

    protected override void OnDestroyed() => SettingsManager.NameTagHealthBarsUpdated.Remove(Apply);
}
