using Everglow.Engine.Ui;

namespace Everglow.Photos;

/// <summary>Shows what of one kind is on the picture, with a list to choose from and a button that hides all of it.</summary>
public sealed class LayerRow : Component
{
    [Required] public ComboBox choices = null!;
    [Required] public SceneObject hideButton = null!, showButton = null!;

    /// <param name="index">What is chosen in the list; nothing new if it is below 0.</param>
    /// <param name="visible">Whether anything of the kind is on the picture.</param>
    public void Show(int index, bool visible)
    {
        if (index >= 0) choices.SetSilently(index);
        (hideButton.IsActive, showButton.IsActive) = (visible, !visible);
    }
}
