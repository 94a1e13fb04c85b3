/*
 * Edits the count kept for one name in a dictionary that Show is given, so the numbers live on
 * when the row is bound to another name. Typing stores the count at once, while the field is
 * written again only when editing ends or a button has stepped the count.
 */
using Everglow.Editing;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Films;

/// <summary>Something of an archive, and how often it is to be added.</summary>
public sealed class Dialogger_PrefabButton : Component
{
    const int Most = 99;

    [Required] public TextLabel displayName = null!;
    [Required] public TextInput numberField = null!;

    /// <summary>Those of all rows, by their names.</summary>
    Dictionary<string, int> counts = [];

    int prefCount
    {
        get => counts.GetValueOrDefault(displayName.Text);
        // Both ways of changing the count end here, so the range holds for each: 150 is stored as
        // 99, and a step down from 0 stays 0.
        set => counts[displayName.Text] = Math.Clamp(value, 0, Most);
    }

    protected override void OnCreated()
    {
        numberField.Changed.Add(SetPrefabCount);
        numberField.Ended.Add(_ => DisplayPrefabCount());
    }

    public void Show(string name, Dictionary<string, int> all)
    {
        counts = all;
        displayName.Text = name;
        DisplayPrefabCount();
    }

    void DisplayPrefabCount() => numberField.SetSilently($"{prefCount}");

    void SetPrefabCount(string text)
    {
        int count = prefCount;
        if (FieldValue.Read(text, ref count)) prefCount = count;
    }

    [Bindable] public void Button_AddPrefab() => Add(1);
    [Bindable] public void Button_SubPrefab() => Add(-1);

    void Add(int more)
    {
        prefCount += more;
        DisplayPrefabCount();
    }
}
