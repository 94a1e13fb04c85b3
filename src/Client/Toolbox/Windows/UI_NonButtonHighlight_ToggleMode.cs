namespace Everglow.Toolbox;

/// <summary>Switches a sprite to its other appearance while this is on.</summary>
[ForArchives]
public sealed class UI_NonButtonHighlight_ToggleMode : Component
{
    public UI_NonButtonHighlight? targetNonButton;
    public int normalIndex, highlightedIndex = 1;

    protected override void OnEnabled() => targetNonButton.OrNull()?.UseAlternateSprites(normalIndex, highlightedIndex);
    protected override void OnDisabled() => targetNonButton.OrNull()?.RestoreSprites();
}
