using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Events;
using Everglow.Ui;

namespace Everglow.Offers;

/// <summary>How windows, pages and cards of the shop show things. What a template leaves out is skipped.</summary>
public static class IAPShopUI
{
    const string MissingLabel = "Missing Image Label";
    const string NotSet = "IMAGE NOT SET", NotFound = "IMAGE NOT FOUND";

    public static void SetActive(SceneObject? it, bool on)
    {
        if (it.IsAlive()) it.IsActive = on;
    }

    public static void SetText(TextLabel? label, string text, bool hideWhenEmpty = true)
    {
        if (label == null) return;
        label.Text = text;
        if (hideWhenEmpty) label.Object.IsActive = text != "";
    }

    public static bool HasImage(IAPImage source) =>
        IAPShopService.ServerImages ? source.path != "" : source.sprite != null || source.url != "";

    /// <summary>Shows a small picture, or hides its place. One that the server lacks keeps it, to say so.</summary>
    public static void SetIcon(Image? image, IAPImage source)
    {
        if (image == null) return;
        image.Object.IsActive = HasImage(source) || IAPShopService.ServerImages;
        if (image.Object.IsActive) SetImage(image, source, Color.Clear);
    }

    /// <param name="image">Where it appears.</param>
    /// <param name="source">The picture.</param>
    /// <param name="empty">The colour of the place while there is no picture.</param>
    public static void SetImage(Image? image, IAPImage source, Color empty)
    {
        if (image == null) return;
        bool fromServer = IAPShopService.ServerImages;
        var web = image.Object.Get<IAPWebImage>();
        web?.Picture.Cancel();
        ShowMissing(image, "");
        if (!fromServer && source.sprite != null)
        {
            ShowSprite(image, source.sprite);
            return;
        }
        (image.Sprite, image.Color) = (null, empty);
        string address = fromServer ? IAPShopSettings.Instance.ServerImageUrl(source.path) : source.url;
        if (address == "")
        {
            if (fromServer) ShowMissing(image, NotSet);
            return;
        }
        EventImageCache.Load((web ?? image.Object.Add<IAPWebImage>()).Picture, address, sprite =>
        {
            if (!image.IsAlive()) return;
            if (sprite != null) ShowSprite(image, sprite);
            else if (fromServer) ShowMissing(image, NotFound);
        });
    }

    static void ShowSprite(Image image, Sprite sprite)
    {
        (image.Sprite, image.Color, image.Enabled) = (sprite, Color.White, true);
        image.Object.Get<IAPCoverImage>()?.Fit();
    }

    static void ShowMissing(Image image, string text)
    {
        var label = image.Object.Find(MissingLabel);
        if (label == null && text != "")
        {
            label = Templates.Make("UI/IAPShop/" + MissingLabel, image.Transform);
            label?.Name = MissingLabel;
        }
        SetText(label?.Get<TextLabel>(), text);
    }

    /// <summary>Shows as many parts of a kind as are needed: copies of the first one, which stay hidden while they are too many.</summary>
    public static List<T> Pool<T>(Transform? root, int count) where T : Component
    {
        List<T> known = [.. (root?.Children ?? []).Select(static child => child.Object.Get<T>()).OfType<T>()];
        if (known.Count == 0) return known;
        var first = known[0].Object;
        for (int i = known.Count; i < count; i++)
        {
            var copy = first.Clone(root);
            copy.Name = $"{first.Name} {i + 1}";
            known.Add(copy.Get<T>()!);
        }
        for (int i = 0; i < known.Count; i++) known[i].Object.IsActive = i < count;
        return known[..count];
    }

    /// <summary>Keeps the player where he is while a window of the shop is open.</summary>
    public static void HoldGameplay(Component owner)
    {
        owner.Hold(Held.Keys);
        Entity.mainPlayer?.StopWalking();
    }
}

/// <summary>Keeps the picture from the web that an image of the shop shows.</summary>
public sealed class IAPWebImage : Component
{
    internal WebPicture Picture { get; } = new();

    protected override void OnDestroyed() => Picture.Clear();
}
