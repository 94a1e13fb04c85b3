using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities.Avatars;

namespace Everglow.Hud;

/// <summary>Somebody's head, name and bars.</summary>
public sealed class UIPlayerPanel : Component
{
    [Required] public TextLabel NameText = null!;
    [Required] public TextLabel ClassText = null!;
    [Required] public TextLabel LevelText = null!;
    [Required] public Slider HealthBar = null!;
    [Required] public TextLabel HealthText = null!;
    [Required] public Slider EnergyBar = null!;
    [Required] public TextLabel EnergyText = null!;
    public NPCQuestHead? Head;

    (int HP, int MaxHP, int RP, int MaxRP, int Level) shown;

    [CodeOnly] public Entity? Entity { get; private set; }

    /// <summary>Shows another one, or the same one anew.</summary>
    public void SetPlayerInfo(Entity? entity)
    {
        if (Entity is { } former) former.AssetUpdated.Remove(ShowHead);
        Entity = entity;
        Object.IsActive = entity != null;
        if (entity == null) return;
        NameText.Text = entity.Name;
        ClassText.Text = (entity as Player)?.className ?? entity.Subtitle;
        shown = default;
        Refresh();
        entity.AssetUpdated.Add(ShowHead);
        ShowHead();
    }

    void ShowHead()
    {
        if (Entity is { avt.isLoading: false } entity && Head.IsAlive()) Head.SetHead(entity);
    }

    protected override void OnUpdate() => Refresh();

    void Refresh()
    {
        if (Entity is not { } it) return;
        var now = (it.HP, it.MaxHP, it.RP, it.MaxRP, it.Level);
        if (now == shown) return;
        shown = now;
        LevelText.Text = it.Level.ToString(CultureInfo.InvariantCulture);
        Fill(HealthBar, HealthText, it.HP, it.MaxHP);
        Fill(EnergyBar, EnergyText, it.RP, it.MaxRP);
    }

    static void Fill(Slider bar, TextLabel text, int value, int most)
    {
        bar.Object.IsActive = most > 0;             // not everybody has energy
        bar.Value = most <= 0 ? 0 : 100f * value / most;
        text.Text = string.Create(CultureInfo.InvariantCulture, $"{value:N0} / {most:N0}");
    }

    protected override void OnDestroyed()
    {
        if (Entity is { } former) former.AssetUpdated.Remove(ShowHead);
    }
}
