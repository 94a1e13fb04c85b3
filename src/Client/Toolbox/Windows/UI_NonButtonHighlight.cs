using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Hud;
using Everglow.Input;

namespace Everglow.Toolbox;

/// <summary>Highlights a sprite in the world, such as a place on a map, while the pointer is near.</summary>
[ForArchives]
public sealed class UI_NonButtonHighlight : Component
{
    const float RangeForWidth = 50;

    public Sprite? normal, highlighted;
    public SpriteRenderer? sp;
    public Sprite[] alternateSprites = [];
    /// <summary>Whether the controller has selected it.</summary>
    public bool gamepadHighlight;

    float buttonRange = 500;
    Sprite? normalOriginal, highlightedOriginal;

    protected override void OnUpdate()
    {
        if (!sp.IsAlive()) return;
        var shown = gamepadHighlight || InputManager.InputEnabled && IsPointerNear(sp) ? highlighted : normal;
        if (sp.Sprite != shown) sp.Sprite = shown;
    }

    bool IsPointerNear(SpriteRenderer picture)
    {
        if (Camera.Main is not { } camera || WindowList.Instance is not { } windows) return false;
        var at = Transform.WorldPosition;
        var half = new Vector3(picture.Bounds.Width / 2, 0, 0);
        buttonRange = Vector3.Distance(camera.WorldToScreen(at - half), camera.WorldToScreen(at + half)) * RangeForWidth;
        float range = buttonRange * windows.Transform.WorldScale.X;
        var (middle, pointer) = (camera.WorldToScreen(at), InputManager.MousePosition);
        return MathF.Abs(pointer.X - middle.X) <= range && MathF.Abs(pointer.Y - middle.Y) <= range;
    }

    public void UseAlternateSprites(int normalIndex, int highlightedIndex)
    {
        if (Has(normalIndex))
        {
            normalOriginal ??= normal;
            normal = alternateSprites[normalIndex];
        }
        if (!Has(highlightedIndex)) return;
        highlightedOriginal ??= highlighted;
        highlighted = alternateSprites[highlightedIndex];
    }

    bool Has(int index) => index >= 0 && index < alternateSprites.Length;

    public void RestoreSprites() => (normal, highlighted) = (normalOriginal ?? normal, highlightedOriginal ?? highlighted);
}
