using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Tools;

// The requirements of the chosen pad: its monsters appear only for players who meet them.
public sealed partial class NPCEdit
{
    /// <summary>The room between the last requirement and the edge of the panel, and what they have at least.</summary>
    public float requirementsBottomPadding = 20, minRequirementListHeight = 120;

    [Required] public UiRect requirementsPanel = null!, requirementList = null!;
    [Required] public SceneObject requirementInfo = null!, requirementListRoot = null!, noRequirementsText = null!;
    [Required] public ComboBox requirementType = null!;
    /// <summary>Name what the kind in the list asks for.</summary>
    [Required] public SceneObject requirementID = null!, requirementIndex = null!, requirementQuantity = null!;
    [Required] public SceneObject comparisonValue = null!, requirementFlag = null!, requirementGender = null!;

    readonly List<SceneObject> reqList = [];

    ReqOption SelectedRequirementOption => ReqOption.All[requirementType.Value];

    void ListRequirementTypes()
    {
        requirementType.SetOptions(ReqOption.All.Select(static option => option.Label));
        requirementType.SetSilently(0);
        requirementType.Changed.Add(_ => OnRequirementSelected());
        OnRequirementSelected();
    }

    void OnRequirementSelected() => ShowRequirementFields(SelectedRequirementOption);

    void ShowRequirementFields(ReqOption option)
    {
        requirementID.IsActive = option.IDKey != null;
        requirementIndex.IsActive = option.IndexKey != null;
        requirementQuantity.IsActive = option.QuantityKey != null;
        comparisonValue.IsActive = option.Compares;
        requirementFlag.IsActive = option.FlagKey != null;
        requirementGender.IsActive = option.GenderKey != null;
    }

    [Bindable]
    public void AddRequirementClick()
    {
        if (pad is not { Requirements: { IsReadable: true, All: var all } }) return;
        all.Add(SelectedRequirementOption.BlankRequirementData());
        OnRequirementsChanged();
        requirementListRoot.Get<ScrollView>()?.Reveal(reqList.LastOrDefault()?.Transform as UiRect);
    }

    void OnRequirementsChanged()
    {
        ListPadRequirements();
        RefreshPadChanges();
    }

    void ListPadRequirements()
    {
        CleanList();
        requirementsPanel.Object.IsActive = pad is { IsNew: false } && monster == null;
        if (!requirementsPanel.Object.IsActive) return;
        var its = pad!.Requirements;
        ShowRequirementList(its.All.Count > 0);
        foreach (var one in its.All)
        {
            if (Templates.Make("UI/NPCEditor/RequirementListItem", requirementList) is not { } row) return;
            var item = row.Get<RequirementListItem>()!;
            item.Init(one, its);
            item.Edited.Add(RefreshPadChanges);
            item.Removed.Add(OnRequirementsChanged);
            reqList.Add(row);
        }
        requirementInfo.IsActive = its.IsReadable;
        noRequirementsText.Get<TextLabel>()!.Text =
            its.IsReadable ? "Everyone meets this pad's monsters." : "They cannot be read, and stay as they are.";
        ResizeRequirementsPanel();
    }

    void CleanList()
    {
        foreach (var row in reqList) row.DestroyNow();
        reqList.Clear();
    }

    void ShowRequirementList(bool hasRequirements) =>
        (requirementListRoot.IsActive, noRequirementsText.IsActive) = (hasRequirements, !hasRequirements);

    /// <summary>Makes the panel as high as its list, but not higher than the screen.</summary>
    void ResizeRequirementsPanel()
    {
        float most = ((UiRect)requirementsPanel.Parent!).Size.Y + 2 * requirementsPanel.Place.Y, list = 0;
        if (reqList.Count > 0)
        {
            Layout.Now(requirementList);
            list = MathF.Max(minRequirementListHeight, requirementList.Size.Y);
        }
        var none = (UiRect)noRequirementsText.Transform;
        requirementsPanel.SetSize(1, MathF.Min(most, MathF.Max(list, none.Size.Y) - none.Place.Y + requirementsBottomPadding));
    }
}
