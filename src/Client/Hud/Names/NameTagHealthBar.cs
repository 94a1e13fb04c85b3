using System.Numerics;
using Everglow.Engine.Ui;

namespace Everglow.Hud;

/// <summary>Somebody's health over the head, for those who want to see it.</summary>
public sealed class NameTagHealthBar : Component
{
    const string Template = "UI/NameTagHealthBar";

    [Required] public Image fill = null!;
    public PendingFillBar? pending;
    public Color playerColor = new(0.24f, 0.84f, 0.29f), monsterColor = new(0.86f, 0.16f, 0.16f);
    public Vector2 monsterOffset = new(0, -20);

    Entity? owner;
    float lastPercent = -1;
    (int HP, int Pending) last = (-1, -1);

    /// <summary>Puts a bar for somebody below a parent.</summary>
    public static NameTagHealthBar? Attach(Entity? entity, Transform? parent, int siblingIndex, bool useMonsterOffset)
    {
        if (entity == null || !parent.IsAlive()) return null;
        if (Library.Load<Template>(Template) is not { } template)
        {
            Log.Error($"NameTagHealthBar: prefab not found at Resources/{Template}");
            return null;
        }
        var made = template.Instantiate(parent);
        made.Name = "NameTagHealthBar";
        if (made.Get<NameTagHealthBar>() is not { } bar)
        {
            Log.Error("NameTagHealthBar: prefab is missing its NameTagHealthBar component");
            made.Destroy();
            return null;
        }
        if (useMonsterOffset && made.Transform is UiRect rect) (rect.AnchorMin, rect.AnchorMax, rect.Pivot, rect.Place) = (new(0.5f), new(0.5f), new(0.5f), bar.monsterOffset);
        if (siblingIndex >= 0) made.Transform.Index = siblingIndex;
        bar.Bind(entity);
        return bar;
    }

    public void Bind(Entity? entity)
    {
        owner = entity;
        fill.Color = entity is { isPlayer: true } ? playerColor : monsterColor;
        (lastPercent, last) = (-1, (-1, -1));
        Refresh();
    }

    // A hidden bar has to hear what brings it back.
    protected override void OnCreated()
    {
        SettingsManager.NameTagHealthBarsUpdated.Add(Apply);
        Apply(SettingsManager.ShowNameTagHealthBars);
    }

    protected override void OnDestroyed() => SettingsManager.NameTagHealthBarsUpdated.Remove(Apply);

    void Apply(bool areShown) => Object.IsActive = areShown;

    protected override void OnUpdate() => Refresh();

    void Refresh()
    {
        if (owner == null) return;
        int most = owner.MaxHP, hp = most > 0 ? owner.HP : 0;
        if (pending.IsAlive() && last != (hp, owner.PendingHP))
        {
            last = (hp, owner.PendingHP);
            pending.Set(hp, last.Pending, most);
        }
        float percent = most > 0 ? Num.Clamp01((float)hp / most) : 0;
        if (Num.Near(percent, lastPercent)) return;
        lastPercent = percent;
        PendingFillBar.Span((UiRect)fill.Transform, 0, percent);
    }
}
