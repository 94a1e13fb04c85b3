using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Skills;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>The page of one class: what it is like, its skills and passives, and the button that changes to it.</summary>
[Window("UI/InventoryPreviewFin_Classes")]
public sealed class UIClassPreview : UIWindow
{
    /// <summary>How far a controller scrolls the skills at once.</summary>
    const float ScrollStep = 0.25f;

    [Required] public TextLabel className = null!, rankText = null!, overviewDesc = null!, equipLabel = null!;
    [Required] public Image crest = null!;
    [Required] public Button equipButton = null!, overviewTabButton = null!, skillsTabButton = null!;
    [Required] public SceneObject contentOverview = null!, overviewActive = null!, skillsActive = null!, passiveTitle = null!;
    [Required] public ScrollView skillsScroll = null!;
    /// <summary>A row for each place on the skill bar. The last one is for food and potions, unless a class has a skill there.</summary>
    [Required] public ClassSkill[] skillEntries = [];
    [Required] public Template passiveRow = null!;
    [Required] public UIGamepadNav nav = null!;

    readonly List<ClassSkill> passiveRows = [];
    InventoryItem item = new();

    /// <summary>Shows a class, in place of the one that was shown before.</summary>
    public static void Open(InventoryItem shown)
    {
        if (GameWindows.Open<UIClassPreview>() is not { } page) return;
        page.Object.Name = "InventoryPreview(Clone)";
        page.Setup(shown);
    }

    protected override void OnCreated()
    {
        overviewTabButton.Clicked.Add(() => ShowTab(false));
        skillsTabButton.Clicked.Add(() => ShowTab(true));
        equipButton.Clicked.Add(OnEquipPressed);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        var owned = Entity.myPlayerData.playerInventory;
        Hear(owned.RefreshEquips, RefreshHeader);
        Hear(owned.itemUpdated, _ => RefreshHeader());
        Hear(PlayerInfo.MoneyUpdated, RefreshHeader);        // a reward may raise the rank
    }

    void Setup(InventoryItem shown)
    {
        item = shown;
        className.Text = item.Name ?? "";
        crest.Sprite = ItemLine.PictureOf(item);
        overviewDesc.Text = string.IsNullOrEmpty(item.Description) ? "No description yet." : item.Description;
        skillsTabButton.Interactable = true;
        ShowTab(false);
        ShowSkills([]);
        BuildPassives([]);
        RefreshHeader();
        if (Entity.myPlayerData.playerInventory.GetClassSkills(item.ID) != null) OnSkillsReceived(item.ID);
        else PendingRequests.Send(new RequestGetClassSkills(item.ID));
        if (LastUsedInputDevice.IsGamepad) SetupGamepadNav();
    }

    /// <summary>Lets a controller begin with the page's button.</summary>
    void SetupGamepadNav()
    {
        nav.SetButtons([overviewTabButton, skillsTabButton, equipButton], true);
        if (equipButton.Interactable) nav.SelectButtonOf(equipButton.Object);
    }

    /// <summary>Shows the skills of a class, if it is the one of this page.</summary>
    public void OnSkillsReceived(int itemID)
    {
        var owned = Entity.myPlayerData.playerInventory;
        if (itemID != item.ID || owned.GetClassSkills(itemID) is not { } skills) return;
        SetImplemented(skills.Count > 0);
        if (skills.Count == 0) return;
        ShowSkills([.. skills.OrderBy(static entry => entry.Key).Select(static entry => entry.Value)]);
        BuildPassives(owned.GetClassPassives(itemID) ?? []);
        RefreshHeader();
    }

    void SetImplemented(bool implemented)
    {
        skillsTabButton.Interactable = implemented;
        if (implemented) return;
        overviewDesc.Text = "THIS CLASS IS NOT YET IMPLEMENTED.";
        ShowTab(false);
    }

    void ShowSkills(List<ResponseActions.SkillData> skills)
    {
        for (int i = 0; i < skillEntries.Length; i++)
        {
            skillEntries[i].Show(i + 1, skills.ElementAtOrDefault(i));
            skillEntries[i].Object.IsActive = i < skillEntries.Length - 1 || i < skills.Count;
        }
    }

    void BuildPassives(List<ClassPassive> passives)
    {
        foreach (var row in passiveRows) row.Object.Destroy();
        passiveRows.Clear();
        passiveTitle.IsActive = passives.Count > 0;
        foreach (var passive in passives)
        {
            var row = passiveRow.Instantiate(skillsScroll.Content).Get<ClassSkill>()!;
            row.Show(passive);
            passiveRows.Add(row);
        }
    }

    void ShowTab(bool skills)
    {
        contentOverview.IsActive = overviewActive.IsActive = !skills;
        skillsScroll.Object.IsActive = skillsActive.IsActive = skills;
        if (skills) skillsScroll.Position = new(0, 1);
    }

    /// <summary>Shows what may have changed since the page was opened.</summary>
    void RefreshHeader()
    {
        item = Entity.myPlayerData.playerInventory[item.ID] ?? item;
        int rank = item.classRank?.rankVal ?? 1;
        rankText.Text = $"Rank {rank}";
        equipLabel.Text = item.Equipped ? "EQUIPPED" : "EQUIP";
        equipButton.Interactable = !item.Equipped;
        foreach (var row in passiveRows) row.ShowRank(rank);
    }

    void OnEquipPressed()
    {
        if (ItemPreviewNew.Refusal(item, Entity.mainPlayer) is var (title, why)) UIMessageBox.Show(title, why, "SFX_Error");
        else PendingRequests.Send(new RequestEquipItem(item.ID));
    }

    protected override void OnUpdate()
    {
        if (!skillsScroll.Object.IsActive || UIGamepadNav.FocusedWindowNav != nav || UIManager.IsDialogOpen) return;
        if (GameInput.Instance is not { Ready: true, IsUIMapActive: true } input) return;
        if (input.UIListDownRepeatThisFrame()) Scroll(-ScrollStep);
        else if (input.UIListUpRepeatThisFrame()) Scroll(ScrollStep);
    }

    void Scroll(float by) => skillsScroll.Position = new(0, Math.Clamp(skillsScroll.Position.Y + by, 0, 1));
}
