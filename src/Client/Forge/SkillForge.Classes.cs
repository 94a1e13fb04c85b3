using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Skills;
using Everglow.Ui;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

// The page with the classes, and the skills of the chosen one.
public sealed partial class SkillForge
{
    /// <summary>All classes, and the skills of the chosen one.</summary>
    [Required] public RowList WC_Sidebar = null!, WC_Content = null!;
    [Required] public TextInput classSearch = null!;
    [Required] public SceneObject classPanel = null!, libraryButton = null!;
    [Required] public TextLabel classTitle = null!, classID = null!;

    List<string> classes = [];
    List<Entry> classSkills = [];

    /// <summary>Its name; empty before one is chosen.</summary>
    public string SelectedClass { get; private set; } = "";

    void PrepareClasses()
    {
        classSearch.Changed.Add(_ => ListClasses());
        WC_Sidebar.Pressed.Add(index => SelectClass(classes[index]));
        WC_Content.Pressed.Add(index =>
        {
            editContext = EditContext.Class;
            SetupSkills(classSkills[index].Skill);
        });
    }

    static int NumberOf(string className) => Util.ParseInt((CharacterClass.ClassNodes?[className] as JObject)?["ID"]?.ToString());

    /// <summary>Shows the classes, at first with the player's own one.</summary>
    void SetupClasses()
    {
        ListClasses();
        if (SelectedClass == "") SelectedClass = classes.Find(static name => NumberOf(name) == Entity.myPlayerData.Info?.ClassID) ?? "";
        SelectClass(SelectedClass);
    }

    void ListClasses()
    {
        classes = [.. (CharacterClass.ClassNodes?.Properties() ?? []).Select(static it => it.Name)
            .Where(name => name.Contains(classSearch.Text, StringComparison.OrdinalIgnoreCase))];
        WC_Sidebar.Show(classes, static (row, name) => row.Get<ForgeRow>()!.Show(name, $"Class ID #{NumberOf(name)}"));
        WC_Sidebar.Selected = classes.IndexOf(SelectedClass);
    }

    void SelectClass(string name)
    {
        SelectedClass = name;
        WC_Sidebar.Selected = classes.IndexOf(name);
        classPanel.IsActive = name != "";
        (classTitle.Text, classID.Text) = (name, $"Class ID #{NumberOf(name)}");
        classSkills = [.. SkillsOf(name), Entry.Add];
        WC_Content.Show(classSkills, ShowEntry);
        WC_Content.Selected = -1;
    }

    /// <summary>The skills of a class by their slots.</summary>
    static List<Entry> SkillsOf(string className)
    {
        var found = new List<Entry>();
        foreach (var (slot, skill) in SfClassSlots.Slots(className) ?? [])
        {
            int id = skill is { Type: JTokenType.Integer } ? (int)skill : 0;
            if (int.TryParse(slot, out int number) && CharacterClass.AllSkills?.ContainsKey(id) == true) found.Add(new(id, number));
            else Log.Warning($"{className} has no skill '{skill}' for slot {slot}");
        }
        return found;
    }
}
