using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>
/// Shows models and people inside a window: they stand out of sight of the world, and a camera of their own draws them into an image.
/// </summary>
public sealed class ModelStage : IDisposable
{
    const string Layer = "RenderTextures";
    const int MostPixels = 2048;
    const float Margin = 0.9f, Smallest = 0.15f, FarAway = 4000, Spacing = 100;

    static readonly HashSet<int> taken = [];

    readonly SceneObject ground = new("Stage");
    readonly RawImage image;
    readonly Camera camera;
    readonly int place;
    Texture? picture;
    Vector2 lastSize;
    SceneObject? model;
    Player? person;

    /// <param name="image">Is hidden while the stage is empty.</param>
    /// <param name="size">Half the height that the camera sees, in world units.</param>
    /// <param name="sharpness">Pixels for each unit of the image; without it, <see cref="FitPicture"/> decides.</param>
    public ModelStage(RawImage image, float size, float? sharpness = null)
    {
        while (!taken.Add(place)) place++;
        ground.Transform.Position = new(FarAway, FarAway + place * Spacing, 0);
        var eye = new SceneObject("Camera", ground.Transform);
        eye.Transform.Position = new(0, 0, -10);
        (this.image, camera) = (image, eye.Add<Camera>());
        (camera.Size, camera.Mask, camera.Background, camera.Smoothing) = (size, Layers.Mask(Layer), Color.Clear, 2);
        MakePicture(sharpness is { } pixels ? image.Rect.Size * pixels : lastSize = SizeOnScreen());
        Show(false);
    }

    /// <summary>Gives the picture as many pixels as the image has on the screen, once its window has stopped growing.</summary>
    public void FitPicture()
    {
        var size = SizeOnScreen();
        if (size == lastSize) MakePicture(size);
        lastSize = size;
    }

    Vector2 SizeOnScreen()
    {
        var (rect, area) = (image.Rect, image.Rect.Area);
        if (rect.RootCanvas is not { } canvas) return area.Size;
        var size = Vector2.Abs(canvas.WorldToScreen(rect.ToWorld(area.Max)) - canvas.WorldToScreen(rect.ToWorld(area.Min)));
        return size * MathF.Min(1, MostPixels / MathF.Max(1, MathF.Max(size.X, size.Y)));
    }

    void MakePicture(Vector2 size)
    {
        int width = Math.Max(1, (int)MathF.Round(size.X)), height = Math.Max(1, (int)MathF.Round(size.Y));
        if (picture != null && (picture.Width, picture.Height) == (width, height)) return;
        picture?.Destroy();
        camera.Target = image.Texture = picture = new(width, height);
    }

    void Show(bool on)
    {
        if (image.IsAlive()) image.Object.IsActive = on;
        camera.Enabled = on;
    }

    /// <summary>Removes what stands there.</summary>
    public void Clear()
    {
        person?.Dispose();
        model?.Destroy();
        (person, model) = (null, null);
        Show(false);
    }

    /// <summary>Shows a copy of a template, as large as the stage allows.</summary>
    /// <param name="template">The model.</param>
    /// <param name="most">The largest scale.</param>
    /// <param name="prepare">Changes the copy before it is measured.</param>
    public void ShowModel(Template template, float most, Action<SceneObject>? prepare = null)
    {
        Clear();
        model = template.Instantiate(ground.Transform);
        prepare?.Invoke(model);
        (model.Transform.Scale, model.Transform.Position) = (Vector3.One, default);
        Util.SetLayerRecursively(model, Layers.Find(Layer));
        FitToCamera(model, Measure(model), Margin, most);
        Show(true);
    }

    /// <summary>Shows a figure that is built already, with space for all poses in which it stands idle.</summary>
    /// <param name="figure">The figure, which now belongs to the stage.</param>
    /// <param name="fill">The share of the view's height, or width, that it takes.</param>
    public void ShowFigure(SceneObject figure, float fill)
    {
        Clear();
        model = figure;
        figure.Transform.SetParent(ground.Transform, false);
        figure.Transform.Position = default;
        Util.SetLayerRecursively(figure, Layers.Find(Layer));
        FitToCamera(figure, MeasureIdle(figure), fill, float.PositiveInfinity);
        ParticleDisablerOnMapSwitch.AttachTo(figure)!.HoldUntilSettled();
        Show(true);
    }

    void FitToCamera(SceneObject it, Rect bounds, float fill, float most)
    {
        var origin = ground.Transform.WorldPosition;
        float height = 2 * camera.Size,
            fit = MathF.Min(height * camera.Aspect / MathF.Max(bounds.Width, 0.001f), height / MathF.Max(bounds.Height, 0.001f)) * fill;
        float scale = MathF.Max(Smallest, MathF.Min(fit, most));
        it.Transform.Scale = new(scale, scale, scale);
        it.Transform.Position = new((origin.X - bounds.Center.X) * scale, (origin.Y - bounds.Center.Y) * scale, 1);
    }

    static Rect MeasureIdle(SceneObject it)
    {
        const string Idle = "Idle";
        const int Samples = 8;
        if (it.GetBelow<Animator>() is not { } animator || !animator.Has(Idle)) return Measure(it);
        Rect? all = null;
        for (float i = 0; i < Samples; i++)
        {
            animator.Play(Idle, i / Samples);
            animator.Advance(0);
            all = Join(all, Measure(it));
        }
        animator.Play(Idle, 0);
        return all!.Value;
    }

    static Rect Measure(SceneObject it)
    {
        var sprites = new List<SpriteRenderer>();
        it.GetAllBelow(sprites);
        Rect? all = null;
        foreach (var sprite in sprites)
            if (sprite is { Enabled: true, Sprite: not null, Color.A: > 0.01f }) all = Join(all, sprite.Bounds);
        var at = it.Transform.WorldPosition;
        return all ?? new(at.X - 0.5f, at.Y - 0.5f, 1, 1);
    }

    static Rect Join(Rect? all, Rect next) =>
        all is { } before ? Rect.FromCorners(Vector2.Min(before.Min, next.Min), Vector2.Max(before.Max, next.Max)) : next;

    /// <summary>Shows a player in other clothes. The world does not know the copy.</summary>
    public void ShowPlayer(Player player, Dictionary<EquipSpots, EquipItem> worn, float scale, Vector2 at)
    {
        Clear();
        var copy = person = new Player(player, worn, ground.Transform) { hideFlame = true, isMainPlayerStandIn = player.isMainPlayer };
        copy.eGO!.Add<SortingGroup>();
        (copy.eGO.Transform.Scale, copy.eGO.Transform.Position) = (new(scale, scale, 1), new(at, 1));
        copy.OnGameObjectLoaded.Add(figure =>
        {
            if (copy != person || figure == null) return;
            Util.SetLayerRecursively(figure, Layers.Find(Layer));
            Show(true);
        });
        copy.createAvatar();
    }

    public void Dispose()
    {
        Clear();
        taken.Remove(place);
        ground.Destroy();
        picture?.Destroy();
    }
}
