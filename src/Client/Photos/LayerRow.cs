using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.Photos;

/// <summary>Chooses what of one kind is on the picture. The last choice of its list is nothing.</summary>
public sealed class LayerRow : Component
{
    [Required] public ComboBox choices = null!;
    /// <summary>Hides the kind, and shows what was chosen before.</summary>
    [Required] public SceneObject hide = null!, show = null!;
    /// <summary>Shows the choice outside of the list, too.</summary>
    public Image? sign;
    public Sprite?[] signs = [];

    int lastShown;

    public int Choice => choices.Value;
    public bool IsHidden => Choice == choices.Options.Count - 1;

    /// <summary>Makes the first choice, before anybody hears of changes.</summary>
    public void Begin(int choice)
    {
        choices.SetSilently(choice);
        Refresh();
    }

    /// <summary>Shows what is chosen.</summary>
    public void Refresh()
    {
        if (!IsHidden) lastShown = Choice;
        (hide.IsActive, show.IsActive) = (!IsHidden, IsHidden);
        if (sign != null && Choice < signs.Length) sign.Sprite = signs[Choice];
    }

    [Bindable] public void Hide() => choices.Value = choices.Options.Count - 1;
    [Bindable] public void Show() => choices.Value = lastShown;
    [Bindable] public void Next() => choices.Value = (Choice + 1) % choices.Options.Count;

    /// <summary>From all to nothing, and from anything else to all.</summary>
    [Bindable] public void Toggle() => choices.Value = Choice == 0 ? choices.Options.Count - 1 : 0;
}
