/*
 * Shows one name with its count, which it reads from and writes to the dictionary passed to Show.
 * The buttons use the setter, which also rewrites the field; typing stores the number without
 * touching the text.
 */
using Everglow.Editing;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Films;

/// <summary>Something of an archive, and how often it is to be added.</summary>
public sealed class SearchRow : Component
{
    const int Most = 99;

    [Required] public TextLabel displayName = null!;
    [Required] public TextInput numberField = null!;
    [Required] public Button less = null!, more = null!;

    Dictionary<string, int> counts = [];

    int Count
    {
        get => counts.GetValueOrDefault(displayName.Text);
        set
        {
            counts[displayName.Text] = Math.Clamp(value, 0, Most);
            numberField.SetSilently($"{Count}");
        }
    }

    protected override void OnCreated()
    {
        less.Clicked.Add(() => Count--);
        more.Clicked.Add(() => Count++);
        numberField.Changed.Add(text =>
        {
            int count = Count;
            FieldValue.Read(text, ref count);
            // Goes past the setter, which would replace the text while the user is still typing.
            counts[displayName.Text] = Math.Clamp(count, 0, Most);
        });
        // Runs the setter for its effect on the field: after 150 was typed, it now shows the
        // stored 99.
        numberField.Ended.Add(_ => Count = Count);
    }

    public void Show(string name, Dictionary<string, int> all)
    {
        counts = all;
        displayName.Text = name;
        numberField.SetSilently($"{Count}");
    }
}
