namespace Everglow.Toolbox;

/// <summary>Gives a picture its other looks while this is on.</summary>
public sealed class UI_NonButtonHighlight_ToggleMode : Component
{
    public UI_NonButtonHighlight? targetNonButton;
    public int normalIndex, highlightedIndex = 1;

    protected override void OnEnabled() => targetNonButton.OrNull()?.UseAlternateSprites(normalIndex, highlightedIndex);
    protected override void OnDisabled() => targetNonButton.OrNull()?.RestoreSprites();
}
