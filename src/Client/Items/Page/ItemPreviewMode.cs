using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Engine.Ui;
using Everglow.Entities;

namespace Everglow.Items;

/// <summary>Lets the picture of an item fill its page, to look at it closely, and back.</summary>
public sealed class ItemPreviewMode : Component
{
    const float PanelHeight = 350, Swift = 0.3f, Slow = 0.8f, ZoomTime = 0.2f, ZoomStep = 0.2f, Smallest = 0.8f, Largest = 2.5f,
        WeaponTurn = 65;

    /// <summary>The scale of the picture on the page, and alone. Heads fill it, because their body ends at the lower edge.</summary>
    public Vector2 pSpriteScale = new(1.2f, 1.6f), pSpriteArmorScale = new(1, 1.8f), pSpriteModelScale = new(1, 1.5f),
        pSpriteHeadScale = new(1.2f, 2.1f);
    [Required] public ScrollView ContentScroll = null!, ItemPreviewScroll = null!;
    [Required] public UiRect PreviewContent = null!, PreviewPanel = null!;
    /// <summary>What is turned and scaled.</summary>
    [Required] public UiRect shown = null!;
    [Required] public SceneObject PreviewFocusModeControls = null!;
    [Required] public PreviewSpriteImage pSprite = null!;

    float _currentZoom = 1;

    /// <summary>The zoom of the picture; it is remembered when the page returns.</summary>
    [CodeOnly] public float CurrentZoom
    {
        get => _currentZoom;
        set
        {
            value = Math.Clamp(value, Smallest, Largest);
            if (value == _currentZoom) return;
            _currentZoom = value;
            SetZoom(value);
        }
    }

    protected override void OnStart() => Switch(false);

    [Bindable] public void SetToFocusMode() => Switch(true);
    [Bindable] public void SetToNormalMode() => Switch(false);
    [Bindable] public void ZoomIn() => CurrentZoom += ZoomStep;
    [Bindable] public void ZoomOut() => CurrentZoom -= ZoomStep;

    void SetZoom(float zoom) => Tween.Scale(ItemPreviewScroll.Content!, new(zoom, zoom, 1), ZoomTime).Ease(Ease.OutCubic);

    void Switch(bool isAlone)
    {
        ContentScroll.Vertical = !isAlone;
        (ItemPreviewScroll.Vertical, ItemPreviewScroll.Object.Get<Image>()!.HitTarget) = (isAlone, isAlone);
        PreviewContent.Object.Get<LayoutGroup>()!.Enabled = PreviewContent.Object.Get<SizeFitter>()!.Enabled = !isAlone;
        foreach (var part in PreviewContent.Children) part.Object.IsActive = !isAlone || part == PreviewPanel;
        PreviewFocusModeControls.IsActive = isAlone;
        Fill(PreviewContent, isAlone);
        Fill(PreviewPanel, isAlone);
        if (!isAlone) PreviewPanel.SetSize(1, PanelHeight);
        ItemPreviewScroll.Content!.Place = default;
        if (!isAlone) SetZoom(1);
        Tween.Alpha(pSprite.RarityImage.Transform, isAlone ? 0 : 1, Swift).Ease(Ease.OutCubic);
        Pose(isAlone);
    }

    /// <summary>Fills its parent, or hangs at its upper edge.</summary>
    static void Fill(UiRect rect, bool whole)
    {
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (new(0, whole ? 0 : 1), Vector2.One, new(0.5f, 1));
        (rect.OffsetMin, rect.OffsetMax) = (default, default);
    }

    void Pose(bool isAlone)
    {
        var scales = pSprite.spot switch
        {
            EquipSpots.Head => pSpriteHeadScale,
            EquipSpots.Back or EquipSpots.Pet or EquipSpots.HouseItem => pSpriteModelScale,
            EquipSpots.Class or EquipSpots.Armor => pSpriteArmorScale,
            _ => pSpriteScale,
        };
        float scale = isAlone ? scales.Y : scales.X, time = isAlone && scales == pSpriteScale ? Slow : Swift;
        Tween.Scale(shown, new(scale, scale, 1), time).Ease(Ease.OutCubic);
        if (pSprite.spot == EquipSpots.Weapon) Tween.Turn(shown, isAlone ? WeaponTurn : 0, time).Ease(Ease.OutCubic);
    }
}
