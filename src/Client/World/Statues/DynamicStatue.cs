using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Items;

namespace Everglow.World;

/// <summary>A statue of a player, which is replaced as soon as the player has a newer picture. A click opens the shop for it.</summary>
[ForArchives]
public sealed class DynamicStatue : Component
{
    const int StatueShopID = 2744;
    const float ShopClickCooldown = 0.5f;
    /// <summary>Pictures are larger than people by this much.</summary>
    const float PictureScale = 0.34f;
    /// <summary>Where the name plate is in the picture, and how large its text can be.</summary>
    const float PlateY = 1.1f;
    const float PlateWidth = 1.4f, LargestText = 0.5f;
    static readonly Color PlateColor = new(0.72f, 0.72f, 0.72f, 1);

    [PerVisit] static float nextShopClickAt;

    /// <summary>The player that the map sets; 0 for none.</summary>
    public int charID;
    public float scale = 1;
    public bool flip;
    /// <summary>Shown until the picture is loaded.</summary>
    public Sprite? placeholder;
    public Font? plateFont;

    readonly WebPicture picture = new();
    Sprite? loadedSprite;
    long loadedVersion = -1;
    string plateName = "";
    WorldText? plateText;
    SceneObject? flameGO, press;

    protected override void OnEnabled()
    {
        if (Game.Instance == null) return;
        Hear(StatuePictures.Changed, changed =>
        {
            if (changed == charID) Load();
        });
        if (loadedSprite == null || loadedVersion != StatuePictures.CurrentVersion(charID)) Load();
        else ApplyMapScale();
    }

    protected override void OnDisabled() => picture.Cancel();
    protected override void OnDestroyed() => picture.Clear();

    /// <summary>Makes it the statue of another player.</summary>
    public void SetCid(int character, string name)
    {
        plateName = PlayerNames.Plain(name);
        if (character == charID && loadedSprite != null) EnsureNamePlate();
        else
        {
            charID = character;
            Load();
        }
    }

    void Load()
    {
        if (charID < 1 || !IsRunning) return;
        if (loadedSprite == null) ShowLoadingFlame();
        long version = StatuePictures.CurrentVersion(charID);
        picture.Load(StatuePictures.AddressOf(charID), found =>
        {
            flameGO?.Destroy();
            if (found == null) return;
            (loadedSprite, loadedVersion) = (found, version);
            Show(found);
            EnsureNamePlate();
        }, StatuePictures.FindPedestal);
    }

    /// <summary>Shows the placeholder, or a flame.</summary>
    public void ShowLoadingFlame()
    {
        if (placeholder != null) Show(placeholder);
        else if (!flameGO.IsAlive()) flameGO = Library.Load<Template>("LoadingFlame/LoadingFlame")?.Instantiate(Transform);
    }

    /// <summary>Shows another picture, for a pedestal that nobody gets.</summary>
    public void ShowFallback(Sprite? other)
    {
        flameGO?.Destroy();
        if (other != null) Show(other);
    }

    void Show(Sprite sprite)
    {
        var renderer = Object.Get<SpriteRenderer>() ?? Object.Add<SpriteRenderer>();
        (renderer.Sprite, renderer.FlipX) = (sprite, flip);
        if (Object.Get<SortingGroup>() == null) Object.Add<SortingGroup>();
        if (Object.Get<ZOffset>() == null) Object.Add<ZOffset>();
        ApplyMapScale();
        if (loadedSprite != null) EnsureClickCollider();
    }

    /// <summary>Gives it the size of the people in this cell.</summary>
    void ApplyMapScale()
    {
        float size = scale * (Object.GetAbove<MapCell>()?.entityScale ?? 1) * PictureScale;
        Transform.Scale = new(size, size, 1);
    }

    /// <summary>What can be pressed is an object of its own, since its layer is hidden during a talk.</summary>
    void EnsureClickCollider()
    {
        var area = Object.Get<SpriteRenderer>()!.LocalBounds;
        if (press == null)
        {
            press = new("Press", Transform) { Layer = Layers.Find("FakeUI") };
            press.Add<StatuePress>().statue = this;
        }
        var touch = press.Get<BoxCollider>() ?? press.Add<BoxCollider>();
        (touch.IsTrigger, touch.Size) = (true, new(area.Width * 0.25f, area.Height * 0.9f));
        touch.Offset = new(0, area.Y + 0.5f + touch.Size.Y / 2);
    }

    void EnsureNamePlate()
    {
        if (plateText == null)
        {
            plateText = new SceneObject("StatueName", Transform).Add<WorldText>();
            plateText.Transform.Position = new(0, PlateY, 0);
            (plateText.Order, plateText.Wrap, plateText.Rich, plateText.MaxLines, plateText.Color) = (1, false, false, 1, PlateColor);
            if (plateFont != null) plateText.Font = plateFont;
        }
        (plateText.Text, plateText.Size) = (plateName.ToUpper(), 1);
        plateText.Size = MathF.Min(LargestText, PlateWidth / MathF.Max(0.1f, plateText.Measure().X));
    }

    /// <summary>Opens the shop with the statue of this player.</summary>
    internal void OpenShop()
    {
        if (charID < 1 || Game.Instance is not { canInteractWithMap: true } || Clock.Now < nextShopClickAt) return;
        nextShopClickAt = Clock.Now + ShopClickCooldown;
        PendingRequests.Send(new RequestLoadShop(StatueShopID, charID));
    }
}

/// <summary>Where a statue can be pressed.</summary>
public sealed class StatuePress : Component, IWorldPress
{
    [CodeOnly] public DynamicStatue statue { get; internal set; } = null!;

    public void OnWorldPress(Vector2 world) => statue.OpenShop();
}
