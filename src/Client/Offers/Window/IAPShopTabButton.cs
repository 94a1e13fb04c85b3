using System.Numerics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>Opens a page or a category of the shop; its label hops.</summary>
public sealed class IAPShopTabButton : Component
{
    [Required] public Button button = null!;
    public TextLabel? label;
    /// <summary>Also drifts behind the pages while the tab is open.</summary>
    public Image? icon;
    public SceneObject? selectedVisual, attentionBadge;
    public IAPTabTint? tint;
    public Color selectedTextColor = new(1, 0.86f, 0.5f), normalTextColor = new(0.8f, 0.8f, 0.8f);
    public float bounceHeight = 9, bounceDuration = 0.25f;

    Vector2? home;
    float bounceTime = -1;

    /// <summary>Whether the player can press it now.</summary>
    public bool IsUsable => button.IsUsable;

    public void SetContent(string text)
    {
        if (text != "") IAPShopUI.SetText(label, text);
    }

    public void SetSelected(bool selected)
    {
        IAPShopUI.SetActive(selectedVisual, selected);
        if (label != null) label.Color = selected ? selectedTextColor : normalTextColor;
        tint?.SetSelected(selected);
    }

    public void SetAttention(bool on) => IAPShopUI.SetActive(attentionBadge, on);

    public void Bounce()
    {
        home ??= label?.Rect.Place;
        bounceTime = 0;
    }

    protected override void OnUpdate()
    {
        if (bounceTime < 0 || label == null) return;
        bounceTime += Clock.UnscaledDelta;
        float t = bounceDuration > 0 ? bounceTime / bounceDuration : 1, offset = 0;
        if (t >= 1) bounceTime = -1;
        else
        {
            offset = MathF.Sin(MathF.PI * t) * bounceHeight;
            // It dips a little before it comes to rest.
            if (t > 0.75f) offset += MathF.Sin((t - 0.75f) * -4 * MathF.PI) * bounceHeight * 0.25f;
        }
        label.Rect.Place = home!.Value + new Vector2(0, offset);
    }

    /// <summary>The next tab that can be pressed, from one on in a direction and round again; the same one if there is no other.</summary>
    internal static int Next(IAPShopTabButton[] tabs, int from, int direction)
    {
        int count = tabs.Length, at = from >= 0 && from < count ? from : direction < 1 ? count : -1;
        for (int i = 0; i < count; i++)
        {
            at = ((at + direction) % count + count) % count;
            if (tabs[at].IsUsable) return at;
        }
        return from;
    }
}
