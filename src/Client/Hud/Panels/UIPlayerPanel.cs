/*
 * Keeps a HUD panel in step with one entity: the player's own, or with isTarget set, whatever he
 * targets. OnUpdate compares the player's target with the shown one and then binds the new one in
 * SetPlayerInfo, clears the panel in Hide, or polls the values in Refresh. SetPlayerInfo listens
 * to events of the entity, and Forget has to take those handlers off before target changes. The
 * portrait frame is only stored here, for NameplatePortraitFixer to pick up.
 */
using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Ui;

namespace Everglow.Hud;

/// <summary>Head, name and bars of the player or of his target.</summary>
public sealed class UIPlayerPanel : Component
{
    [Required] public TextLabel nameText = null!, classText = null!, levelText = null!;
    [Required] public Slider sliderHP = null!, sliderRP = null!;
    [Required] public TextLabel sliderHPText = null!, sliderRPText = null!;
    public AuraIconRow? auraRow;
    public NPCQuestHead? npcQuesthead;
    /// <summary>Whether it shows the player's target, and changes with it.</summary>
    public bool isTarget;
    /// <summary>The health bar and the colour of the name for targets that are no enemies.</summary>
    public Sprite? friendlyBar;
    public Color friendlyName;
    /// <summary>Leads staff to the page of the shown player or monster.</summary>
    [Required] public WebEditButton _webEd = null!;

    PendingFillBar? pendingHP;
    Graphic? fillRP;
    Image? fillHP;
    Sprite? usualHP;
    Color usualRP, usualName;
    (int HP, int MaxHP, int RP, int MaxRP, int Level)? shown;
    (InventoryItem? Class, int? Rank, string Text) shownClass = (null, null, "");
    PopupMenu? menu;

    [CodeOnly] public Entity? target { get; private set; }
    /// <summary>The frame of the shown player; a <see cref="NameplatePortraitFixer"/> draws it.</summary>
    [CodeOnly] public PortraitFrameId? portraitFrame { get; private set; }

    public void SetPortraitFrame(PortraitFrameId frame) => portraitFrame = frame;

    protected override void OnCreated()
    {
        // The original looks are read before Refresh overwrites them. The sprite and the name's
        // colour serve hostile targets, the energy colour those entities that bring none.
        pendingHP = sliderHP.Object.GetBelow<PendingFillBar>(true);
        fillRP = sliderRP.Fill?.Object.Get<Graphic>();
        usualRP = fillRP?.Color ?? default;
        fillHP = sliderHP.Fill?.Object.Get<Image>();
        (usualHP, usualName) = (fillHP?.Sprite, nameText.Color);
        // Not only while enabled: the target may die while a cutscene hides the panel.
        if (isTarget) Entity.DeathStarted.Add(OnAnyDeathStarted);
    }

    /// <summary>Shows another entity, or refreshes the same one.</summary>
    public void SetPlayerInfo(Entity? e)
    {
        // Runs while target is still the old entity; after the assignment its handlers could no
        // longer be found. It also keeps a refresh of the same entity from adding them twice.
        Forget();
        target = e;
        if (!isTarget) Object.IsActive = e != null;
        auraRow?.Bind(e);
        if (e == null) return;
        e.AssetUpdated.Add(ShowHead);
        e.OnDestroyed.Add(OnEntityDestroyed);
        (_webEd.AddURL, _webEd.AddParam) = (e is Player ? "Account?Morv_UserID=" : "Everglow/MonsterEdit?monID=", e.ID.ToString());
        // Monsters get the plain frame, or the one of the player shown before would stay.
        portraitFrame = (e as Player)?.portraitFrame ?? PortraitFrameId.Default;
        // Makes the next Refresh write level and bars whatever the last entity had.
        shown = null;
        Refresh(e);
        ShowHead();
    }

    void Forget()
    {
        target?.AssetUpdated.Remove(ShowHead);
        target?.OnDestroyed.Remove(OnEntityDestroyed);
    }

    /// <summary>Also clears the player's target.</summary>
    public void Hide()
    {
        if (target == null) return;
        Forget();
        (target, portraitFrame) = (null, null);
        auraRow?.Bind(null);
        // Closes the menu only if it is still the one opened from here; another popup stays open.
        if (menu.IsAlive() && menu == PopupMenu.Current) PopupMenu.Close();
        // Without this the next OnUpdate would see a difference and bind the same entity again.
        if (Entity.mainPlayer is { } player) player.target = null;
    }

    void OnEntityDestroyed(Entity e) => Hide();

    void OnAnyDeathStarted(Entity e)
    {
        if (e == target) Hide();
    }

    void ShowHead()
    {
        // Called on binding and again whenever the entity reports new assets. An entity with no
        // avatar yet is waited for like one that is still loading.
        if (target is not { } entity || !npcQuesthead.IsAlive()) return;
        if (entity is { avt.isLoading: false }) npcQuesthead.SetHead(entity);
        else npcQuesthead.WaitFor(entity);          // its avatar calls this again
    }

    protected override void OnUpdate()
    {
        if (Entity.mainPlayer is not { } player) return;
        if (isTarget && player.target != target)
        {
            if (player.target == null) Hide();
            else SetPlayerInfo(player.target);
        }
        else if (target != null) Refresh(target);
    }

    /// <summary>
    /// Runs at every update. Names, colours and pending health are written each time, level and
    /// bars only when one of their numbers has changed.
    /// </summary>
    void Refresh(Entity it)
    {
        nameText.Text = it.ShownName;
        // Others are told apart by hostility; the main player's class comes with its rank, that of
        // other players as a plain name.
        classText.Text = it is not Player player ? it.isHostile ? "Enemy" : "NPC"
            : player.isMainPlayer ? OwnClass
            : string.IsNullOrEmpty(player.className) ? "No Class" : player.className;
        if (isTarget)
        {
            nameText.Color = it.isHostile ? usualName : friendlyName;
            if (fillHP != null) fillHP.Sprite = it.isHostile ? usualHP : friendlyBar;
        }
        // Stands before the early return because PendingHP is not among the compared numbers and
        // can change while HP stays the same.
        pendingHP?.Set(it.HP, it.PendingHP, it.MaxHP);
        if (fillRP != null) fillRP.Color = ColorOfRP(it);
        var now = (it.HP, it.MaxHP, it.RP, it.MaxRP, it.Level);
        if (now == shown) return;
        shown = now;
        levelText.Text = it.Level.ToString();
        Fill(sliderHP, sliderHPText, it.HP, it.MaxHP);
        Fill(sliderRP, sliderRPText, it.RP, it.MaxRP);
        // Not every entity has energy.
        sliderRP.Object.IsActive = sliderRPText.Object.IsActive = it.MaxRP > 0;
    }

    /// <summary>The player's class with its rank.</summary>
    string OwnClass
    {
        get
        {
            var job = Entity.myPlayerData.playerInventory.Class;
            // The text is built again only for another class or rank. The test for an empty text
            // makes the first call build it, since a player without a class would otherwise match
            // the initial nulls.
            if (shownClass.Text == "" || shownClass.Class != job || shownClass.Rank != job?.classRank?.rankVal)
                shownClass = (job, job?.classRank?.rankVal,
                    job == null ? "No Class" : job.classRank == null ? job.Name ?? "" : job.Name + job.getRankQuantity());
            return shownClass.Text;
        }
    }

    /// <summary>Energy gets another colour from a certain amount on.</summary>
    Color ColorOfRP(Entity it)
    {
        // With a threshold of 50, 49 energy has the resource colour and 50 the threshold colour. A
        // threshold of 0 never switches, and a colour of 0 means the bar's original one.
        int color = it.Threshold > 0 && it.RP >= it.Threshold ? it.ThresholdColor : it.ResourceColor;
        return color == 0 ? usualRP : Util.IntToColor(color);
    }

    static void Fill(Slider bar, TextLabel text, int value, int most)
    {
        // The bar takes a percentage: 45 of 180 gives 25. The test avoids a division by zero and
        // keeps negative values at 0, while the text shows the value as it is.
        bar.Value = value < 1 || most < 1 ? 0 : 100f * value / most;
        text.Text = value.ToString();
    }

    /// <summary>What a press on the portrait does.</summary>
    [Bindable]
    public void OpenMenu()
    {
        if (!isTarget) HUDCanvas.SpawnContextMenu(HUDCanvas.ContextMenuTypes.OwnCharacter, target?.Name ?? "");
        else if (target is Player { Name: { } name }) HUDCanvas.SpawnContextMenu(HUDCanvas.ContextMenuTypes.TargetPlayer, name);
        else if (target is Monster monster) HUDCanvas.SpawnContextMenu(monster);
        // Kept so that Hide can tell whether the open menu belongs to this panel.
        menu = PopupMenu.Current;
    }

    [Bindable] public void ClearApops() => UIMiniMenu.Instance?.ClearApops();
    [Bindable] public void ToggleDevMode() => UIMiniMenu.Instance?.ToggleDevMode();
    [Bindable] public void OpenDevApop() => UIMiniMenu.Instance?.OpenDevApop();
    [Bindable] public void ToggleSkillForge() => UIMiniMenu.Instance?.ToggleSkillForge();
    [Bindable] public void ToggleDevClones() => UIMiniMenu.Instance?.ToggleDevClones();

    protected override void OnDestroyed()
    {
        // The entity and the static DeathStarted can outlive this panel and would go on calling
        // it.
        Forget();
        auraRow?.Bind(null);
        Entity.DeathStarted.Remove(OnAnyDeathStarted);
    }
}
