/*
 * Shows one entity at a time and polls its values on every update. SetPlayerInfo binds the panel
 * to an entity, and Release undoes the event subscriptions before another is bound or the panel
 * goes away. With isTarget set, the panel also picks up the main player's target by itself, and
 * hides when that target dies. The last shown health, energy and level are kept, so that Refresh
 * rewrites those labels only when a number has changed.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities.Avatars;

namespace Everglow.Hud;

/// <summary>Somebody's head, name, bars and auras: the player's own, or those of the player's target.</summary>
public sealed class UIPlayerPanel : Component
{
    [Required] public TextLabel nameText = null!, classText = null!, levelText = null!;
    [Required] public Slider sliderHP = null!, sliderRP = null!;
    [Required] public TextLabel sliderHPText = null!, sliderRPText = null!;
    public PendingFillBar? pendingHP;
    public AuraIconRow? auraRow;
    public NPCQuestHead? npcQuesthead;
    /// <summary>It follows whom the player chooses.</summary>
    public bool isTarget;

    (int Value, int Most) hp, rp;
    int level;
    /// <summary>
    /// Looked up at the first Refresh that finds the energy bar's fill, then reused.
    /// </summary>
    Graphic? energy;

    /// <summary>Who is shown.</summary>
    [CodeOnly] public Entity? target { get; private set; }
    /// <summary>The frame of the shown player's portrait.</summary>
    [CodeOnly] public PortraitFrameId? portraitFrame { get; private set; }

    public void SetPortraitFrame(PortraitFrameId frame) => portraitFrame = frame;
    public PortraitFrameId? GetPortraitFrame() => portraitFrame;

    protected override void OnEnabled() => Hear(Entity.DeathStarted, OnAnyDeathStarted);

    void OnAnyDeathStarted(Entity e)
    {
        if (isTarget && e == target) Hide();
    }

    /// <summary>Shows another one, or the same one anew.</summary>
    public void SetPlayerInfo(Entity? entity)
    {
        // Has to come before target changes, because it unsubscribes from whoever target still
        // names.
        Release();
        target = entity;
        if (entity == null) return;
        Object.IsActive = true;
        entity.AssetUpdated.Add(ShowHead);
        entity.OnDestroyed.Add(OnEntityDestroyed);
        if (auraRow.IsAlive()) auraRow.Bind(entity);
        (hp, rp, level) = ((-1, -1), (-1, -1), -1);
        // The stored numbers were just set to -1, so this writes the bars and the level even if
        // the new entity has the same values as the former one.
        Refresh(entity);
        ShowHead();
        SetPortraitFrame((entity as Player)?.portraitFrame ?? PortraitFrameId.Default);
    }

    void Release()
    {
        if (target is not { } former) return;
        former.AssetUpdated.Remove(ShowHead);
        former.OnDestroyed.Remove(OnEntityDestroyed);
    }

    void OnEntityDestroyed(Entity e) => Hide();

    /// <summary>Lets go of whom it shows; the player does so too.</summary>
    public void Hide()
    {
        if (target == null) return;
        Release();
        (target, portraitFrame) = (null, null);
        if (auraRow.IsAlive()) auraRow.Bind(null);
        if (!isTarget) return;
        // Otherwise OnUpdate would find the same target still chosen and bind the panel to it
        // again.
        if (Entity.mainPlayer is { } player) player.target = null;
        Game.Instance?.showTarget(false);
    }

    void ShowHead()
    {
        // While the avatar is loading nothing is set; AssetUpdated calls this again later.
        if (target is { avt.isLoading: false } entity && npcQuesthead.IsAlive()) npcQuesthead.SetHead(entity);
    }

    protected override void OnUpdate()
    {
        if (Entity.mainPlayer is not { } player) return;
        // If the player has no target, the one already shown goes on being refreshed until Hide is
        // called.
        if (isTarget && player.target is { } chosen && chosen != target) SetPlayerInfo(chosen);
        else if (target != null) Refresh(target);
    }

    void Refresh(Entity it)
    {
        nameText.Text = it.Name;
        // Players are matched first, so a hostile player still shows a class and not "Enemy".
        classText.Text = it switch { Player player => string.IsNullOrEmpty(player.className) ? "No Class" : player.className, { isHostile: true } => "Enemy", _ => "NPC" };
        if (level != it.Level) levelText.Text = (level = it.Level).ToString(CultureInfo.InvariantCulture);
        Fill(ref hp, sliderHP, sliderHPText, it.HP, it.MaxHP);
        Fill(ref rp, sliderRP, sliderRPText, it.RP, it.MaxRP);
        energy ??= sliderRP.Fill?.Object.Get<Graphic>();
        // With a threshold of 50, 60 energy gives ThresholdColor and 40 gives ResourceColor. A
        // threshold of 0 or less leaves it at ResourceColor.
        if (energy != null) energy.Color = Core.Util.Util.IntToColor(it.Threshold > 0 && it.Threshold <= it.RP ? it.ThresholdColor : it.ResourceColor);
        if (pendingHP.IsAlive()) pendingHP.Set(it.HP, it.PendingHP, it.MaxHP);
    }

    static void Fill(ref (int, int) shown, Slider bar, TextLabel text, int value, int most)
    {
        if (shown == (value, most)) return;
        shown = (value, most);
        bar.Object.IsActive = text.Object.IsActive = most > 0;             // not everybody has energy
        // The bar runs from 0 to 100: 50 of 200 gives 25. A value or maximum below 1 gives 0,
        // which also avoids a division by zero.
        bar.Value = value < 1 || most < 1 ? 0 : 100f * value / most;
        text.Text = value.ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>
    /// Takes the handlers off the entity, which may outlive the panel, but leaves the player's
    /// target as it is.
    /// </summary>
    protected override void OnDestroyed() => Release();
}
