using Everglow.Editing;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Story;
using Newtonsoft.Json.Linq;

namespace Everglow.Tools;

/// <summary>A requirement of a pad, with the fields of its kind. One of a kind that the list does not have can only be removed.</summary>
public sealed class RequirementListItem : Component
{
    [Required] public TextLabel requirementText = null!;
    [Required] public SceneObject hasChanges = null!, met = null!, IDIndex = null!, Quantity = null!;
    [Required] public SceneObject comparisonValue = null!, requirementGender = null!;
    [Required] public PropertyRow requirementID = null!, requirementIndex = null!, requirementQuantity = null!;
    [Required] public PropertyRow requirementNotMessage = null!;
    [Required] public ComboBox comparisonDropdown = null!, requirementGenderDropdown = null!;
    [Required] public Toggle requirementFlag = null!;
    [Required] public Button delete = null!;

    ReqOption? option;
    JObject requirement = [];
    PadRequirements? all;

    public Signal Edited { get; } = new();
    public Signal Removed { get; } = new();

    protected override void OnCreated()
    {
        comparisonDropdown.SetOptions(Enum.GetNames<RequirementOperator>().Where(static name => name != nameof(RequirementOperator.Empty)));
        requirementGenderDropdown.SetOptions(Enum.GetNames<Player.genders>());
        requirementID.Edited.Add(() => Set(option?.IDKey, option?.IDIsText == true ? requirementID.Text : requirementID.Whole));
        requirementIndex.Edited.Add(() => Set(option?.IndexKey, requirementIndex.Whole));
        requirementQuantity.Edited.Add(() => Set(option?.QuantityKey, requirementQuantity.Whole));
        requirementNotMessage.Edited.Add(() => Set("FailMessage", requirementNotMessage.Text));
        comparisonDropdown.Changed.Add(value => Set("Operator", value));
        requirementGenderDropdown.Changed.Add(value => Set(option?.GenderKey, requirementGenderDropdown.Options[value].Text));
        requirementFlag.Changed.Add(on => Set(option?.FlagKey, on));
        delete.Clicked.Add(() =>
        {
            all?.All.Remove(requirement);
            Removed.Raise();
        });
    }

    public void Init(JObject requirement, PadRequirements all)
    {
        (this.requirement, this.all) = (requirement, all);
        string type = Read("Type");
        option = Array.Find(ReqOption.All, it => it.Type == type);
        requirementText.Text = option?.Label ?? Util.NeutralizeTags(Make()?.Describe() ?? type);

        requirementID.kind = option?.IDIsText == true ? PropertyKind.Text : PropertyKind.Whole;
        Show(requirementID, option?.IDKey);
        Show(requirementIndex, option?.IndexKey);
        Show(requirementQuantity, option?.QuantityKey);
        Show(requirementNotMessage, option == null ? null : "FailMessage");
        comparisonValue.IsActive = option?.Compares == true;
        comparisonDropdown.SetSilently(int.TryParse(Read("Operator"), out int compared) ? compared : 0);
        requirementGender.IsActive = option?.GenderKey != null;
        int gender = requirementGenderDropdown.Options.FindIndex(it => it.Text == Read(option?.GenderKey));
        requirementGenderDropdown.SetSilently(Math.Max(0, gender));
        requirementFlag.Object.IsActive = option?.FlagKey != null;
        requirementFlag.SetSilently(bool.TryParse(Read(option?.FlagKey), out bool on) && on);
        IDIndex.IsActive = option is { IDKey: not null } or { IndexKey: not null };
        Quantity.IsActive = option is { QuantityKey: not null } or { Compares: true };
        ShowMarks();
    }

    string Read(string? key) => key == null ? "" : (requirement[key] as JValue)?.ToString() ?? "";

    void Show(PropertyRow row, string? key)
    {
        row.Object.IsActive = key != null;
        row.Show(Read(key));
    }

    void Set(string? key, JToken value)
    {
        if (key == null) return;
        requirement[key] = value;
        ShowMarks();
        Edited.Raise();
    }

    void ShowMarks() => (hasChanges.IsActive, met.IsActive) = (option != null && all?.IsUnchanged(requirement) == false, IsMet());

    // Those that nobody can test would say so with every letter.
    bool IsMet() => Make() is { } made and not RequirementUntested && made.hasRequirement(Entity.mainPlayer);

    RequirementBase? Make()
    {
        try { return RequirementBase.CreateRequirement(requirement); }
        catch (Exception error) when (error is FormatException or InvalidCastException or ArgumentException or OverflowException)
        {
            Log.Warning($"a requirement makes no sense: {error.Message}");
            return null;
        }
    }
}
