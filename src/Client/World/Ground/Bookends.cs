using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;

namespace Everglow.World;

/// <summary>The dark areas beside a cell that is narrower than the screen. They adapt when the window is resized.</summary>
public sealed class Bookends : Component
{
    const int Outside = 20;
    readonly SpriteRenderer[] sprites = new SpriteRenderer[4];
    SceneObject? holder;
    BoxCollider? bounds;
    MapCell.bookEndOptions option;
    Vector2 seen;

    SpriteRenderer BookEndLeft => sprites[0];
    SpriteRenderer BookEndRight => sprites[2];

    /// <summary>Places them around the area that the camera may show.</summary>
    public void Frame(BoxCollider around, MapCell.bookEndOptions show, Color color)
    {
        (bounds, option) = (around, show);
        if (!holder.IsAlive())
        {
            holder = new SceneObject("Bookends", Transform);
            Make(0, nameof(BookEndLeft), "Bookend-GradientMask", color);
            Make(1, "BlankLeft", "WhiteTile-RightPivot", color);
            Make(2, nameof(BookEndRight), "Bookend-GradientMask", color);
            Make(3, "BlankRight", "WhiteTile-RightPivot", color);
        }
        seen = default;
        OnLateUpdate();
    }

    void Make(int index, string name, string sprite, Color color)
    {
        var picture = sprites[index] = new SceneObject(name, holder!.Transform) { Layer = Outside }.Add<SpriteRenderer>();
        (picture.Sprite, picture.Color, picture.SortingLayer, picture.Order) = (Library.Load<Sprite>("Props/" + sprite), color, "UI", -10);
    }

    protected override void OnLateUpdate()
    {
        if (!bounds.IsAlive() || Camera.Main is not { } camera) return;
        var now = new Vector2(camera.Size, camera.Aspect);
        if (now == seen) return;
        seen = now;
        var area = bounds.Bounds;
        float half = camera.Size * camera.Aspect, height = camera.Size * 2 + area.Height;
        bool shows = option == MapCell.bookEndOptions.AlwaysShow || option == MapCell.bookEndOptions.Normal && half * 2 > area.Width;
        for (int i = 0; i < sprites.Length; i++)
        {
            bool isRight = i > 1, isGradient = i % 2 == 0;
            var size = sprites[i].Sprite?.Local.Size ?? Vector2.One;
            // The gradient lies inside the edge, the plain part fills the rest of the screen.
            sprites[i].Transform.WorldPosition = new(isRight ? area.Max.X : area.X, area.Center.Y, 1);
            float width = isGradient ? 1 : MathF.Max(half, 1) / size.X;
            sprites[i].Transform.Scale = new(isRight ? -width : width, height / size.Y, 1);
            sprites[i].Enabled = shows;
        }
    }
}
