/*
 * Turns one serialized requirement of a pad into a row of editable fields. Init binds the row to a
 * JObject and its list, finds the ReqOption whose Type matches, and fills the fields from it. From
 * then on each edit goes through OnValueEdited, which writes into that same JObject, refreshes
 * both markers and raises Edited. OnCreated attaches the handlers, and these look up the option
 * when they run, so they follow what Init bound last.
 */
using Everglow.Editing;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Staff;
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

    /// <summary>
    /// Null when no ReqOption has the type of this requirement. The key lookups then give null too,
    /// which hides the inputs and makes their edits do nothing.
    /// </summary>
    ReqOption? option;
    /// <summary>
    /// The very object passed to Init, not a copy, so an edit is visible at once to whoever else
    /// holds it.
    /// </summary>
    JObject requirement = [];
    PadRequirements? all;

    public Signal Edited { get; } = new();
    public Signal Removed { get; } = new();

    protected override void OnCreated()
    {
        FillComparisonDropdown();
        requirementGenderDropdown.SetOptions(Enum.GetNames<Player.genders>());
        requirementID.Edited.Add(() => OnValueEdited(option?.IDKey, option?.IDIsText == true ? requirementID.Text : requirementID.Whole));
        requirementIndex.Edited.Add(() => OnValueEdited(option?.IndexKey, requirementIndex.Whole));
        requirementQuantity.Edited.Add(() => OnValueEdited(option?.QuantityKey, requirementQuantity.Whole));
        requirementNotMessage.Edited.Add(() => OnValueEdited("FailMessage", requirementNotMessage.Text));
        comparisonDropdown.Changed.Add(value => OnValueEdited("Operator", value));
        // Gender is stored by its name, while Operator above is stored as the position in its
        // dropdown; Populate reads each back the same way.
        requirementGenderDropdown.Changed.Add(value => OnValueEdited(option?.GenderKey, requirementGenderDropdown.Options[value].Text));
        requirementFlag.Changed.Add(on => OnValueEdited(option?.FlagKey, on));
        delete.Clicked.Add(DeleteClicked);
    }

    /// <summary>
    /// The positions in this list end up in the data as Operator, so changing its order changes
    /// what stored requirements mean here.
    /// </summary>
    void FillComparisonDropdown() =>
        comparisonDropdown.SetOptions(Enum.GetNames<RequirementOperator>().Where(static name => name != nameof(RequirementOperator.Empty)));

    void DeleteClicked()
    {
        all?.All.Remove(requirement);
        Removed.Raise();
    }

    /// <summary>
    /// The fields must be set first, because Read, Make and the markers work on them, and the
    /// option must be found before ShowInputs and Populate ask for its keys.
    /// </summary>
    public void Init(JObject requirement, PadRequirements all)
    {
        (this.requirement, this.all) = (requirement, all);
        string type = Read("Type");
        option = Array.Find(ReqOption.All, it => it.Type == type);
        // A kind without an option is named by the description of the requirement built from it,
        // or by its bare type if none can be built.
        requirementText.Text = option?.Label ?? Util.NeutralizeTags(Make()?.Describe() ?? type);
        ShowInputs();
        Populate();
        RefreshChangedMarker();
        RefreshMetMarker();
    }

    /// <summary>Shows the fields that its kind has.</summary>
    void ShowInputs()
    {
        requirementID.kind = option?.IDIsText == true ? PropertyKind.Text : PropertyKind.Whole;
        requirementID.Object.IsActive = option?.IDKey != null;
        requirementIndex.Object.IsActive = option?.IndexKey != null;
        requirementQuantity.Object.IsActive = option?.QuantityKey != null;
        requirementNotMessage.Object.IsActive = option != null;
        comparisonValue.IsActive = option?.Compares == true;
        requirementGender.IsActive = option?.GenderKey != null;
        requirementFlag.Object.IsActive = option?.FlagKey != null;
        // One of the two keys is enough to show this object; a null option matches neither pattern
        // and hides it.
        IDIndex.IsActive = option is { IDKey: not null } or { IndexKey: not null };
        Quantity.IsActive = option is { QuantityKey: not null } or { Compares: true };
    }

    /// <summary>
    /// A Changed raised from here would run OnValueEdited and count as an edit, hence SetSilently
    /// for the dropdowns and the toggle.
    /// </summary>
    void Populate()
    {
        requirementID.Show(Read(option?.IDKey));
        requirementIndex.Show(Read(option?.IndexKey));
        requirementQuantity.Show(Read(option?.QuantityKey));
        requirementNotMessage.Show(Read("FailMessage"));
        comparisonDropdown.SetSilently(int.TryParse(Read("Operator"), out int compared) ? compared : 0);
        // FindIndex gives -1 for a missing or unknown gender, which Math.Max turns into the first
        // entry. That is only shown; the stored value stays until someone edits it.
        int gender = requirementGenderDropdown.Options.FindIndex(it => it.Text == Read(option?.GenderKey));
        requirementGenderDropdown.SetSilently(Math.Max(0, gender));
        requirementFlag.SetSilently(bool.TryParse(Read(option?.FlagKey), out bool on) && on);
    }

    /// <summary>
    /// Gives an empty text for a null key, a missing entry, or an entry that is an object or array.
    /// </summary>
    string Read(string? key) => key == null ? "" : (requirement[key] as JValue)?.ToString() ?? "";

    /// <summary>
    /// The value is written before the markers are refreshed, since both read the requirement, and
    /// Edited comes last so that listeners find everything up to date.
    /// </summary>
    void OnValueEdited(string? key, JToken value)
    {
        if (key == null) return;
        requirement[key] = value;
        RefreshChangedMarker();
        RefreshMetMarker();
        Edited.Raise();
    }

    void RefreshChangedMarker() => hasChanges.IsActive = option != null && all?.IsRequirementUnchanged(requirement) == false;
    void RefreshMetMarker() => met.IsActive = IsMet();

    // Those that nobody can test would say so with every letter.
    bool IsMet() => Make() is { CanTest: true } made && made.hasRequirement(Entity.mainPlayer);

    /// <summary>
    /// Builds a new object from the current JSON at each call. Values that do not fit give a
    /// warning and null, which IsMet takes as not met; exceptions of other types pass through.
    /// </summary>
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
