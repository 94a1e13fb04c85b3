using System.Numerics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Editing;

/// <summary>Says what a button does, where its own text does not.</summary>
public sealed class Explained : Component
{
    public string by = "";
}

/// <summary>Says what a sign does when the pointer has rested on it: the name of its object.</summary>
/// <remarks>Of buttons with a text only those that are <see cref="Explained"/> say more.</remarks>
public sealed class SignWords : Component
{
    const float Delay = 0.5f, Gap = 4;

    /// <summary>Where the word is shown.</summary>
    [Required] public UiRect word = null!;
    [Required] public TextLabel text = null!;

    SceneObject? sign;
    float since;

    protected override void OnUpdate()
    {
        var now = UiEvents.Hovered?.GetAbove<Button>()?.Object;
        if (now != sign) (sign, since, word.Object.IsActive) = (now, Clock.Unscaled, false);
        if (sign.OrNull() == null || word.Object.IsActive || Clock.Unscaled - since < Delay) return;
        string? words = sign!.GetAbove<Explained>()?.by ?? (sign.GetBelow<TextLabel>() == null ? sign.Name : null);
        if (words == null) return;
        text.Text = words;
        word.Object.IsActive = true;
        word.Index = int.MaxValue;
        Layout.Now(word);
        Place((UiRect)sign.Transform);
    }

    /// <summary>Below the sign, or above it at the lower edge of the window.</summary>
    void Place(UiRect below)
    {
        var (all, size) = ((UiRect)Transform, word.Size);
        var (low, high) = (all.ToLocal(below.ToWorld(below.Area.Min)), all.ToLocal(below.ToWorld(below.Area.Max)));
        float y = low.Y - Gap - size.Y < all.Area.Min.Y ? high.Y + Gap + size.Y / 2 : low.Y - Gap - size.Y / 2;
        float x = Math.Clamp((low.X + high.X) / 2, all.Area.Min.X + size.X / 2 + Gap, all.Area.Max.X - size.X / 2 - Gap);
        word.Position = new(new Vector2(x, y), 0);
    }
}
