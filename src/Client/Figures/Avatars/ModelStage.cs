using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>Shows models and people inside a window: they stand out of sight of the world, and a camera of their own draws them into an image.</summary>
public sealed class ModelStage : IDisposable
{
    const string Layer = "RenderTextures";
    const float Margin = 0.9f, Smallest = 0.15f, FarAway = 4000, Spacing = 100;

    static readonly HashSet<int> taken = [];

    readonly SceneObject ground = new("Stage");
    readonly RawImage image;
    readonly Camera camera;
    readonly Texture picture;
    readonly int place;
    SceneObject? model;
    Player? person;

    /// <param name="image">Is hidden while the stage is empty.</param>
    /// <param name="size">Half the height that the camera sees, in world units.</param>
    /// <param name="sharpness">Pixels for each unit of the image.</param>
    public ModelStage(RawImage image, float size, float sharpness)
    {
        while (!taken.Add(place)) place++;
        ground.Transform.Position = new(FarAway, FarAway + place * Spacing, 0);
        var eye = new SceneObject("Camera", ground.Transform);
        eye.Transform.Position = new(0, 0, -10);
        var pixels = image.Rect.Size * sharpness;
        picture = new((int)pixels.X, (int)pixels.Y);
        camera = eye.Add<Camera>();
        (camera.Size, camera.Mask, camera.Background, camera.Target, camera.Smoothing) = (size, Layers.Mask(Layer), Color.Clear, picture, 2);
        (this.image, image.Texture) = (image, picture);
        Show(false);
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
        Util.SetLayerRecursively(model, Layers.Find(Layer));
        Fit(model, most);
        Show(true);
    }

    void Fit(SceneObject it, float most)
    {
        (it.Transform.Scale, it.Transform.Position) = (Vector3.One, default);
        var (origin, bounds) = (ground.Transform.WorldPosition, Measure(it));
        float height = 2 * camera.Size, fit = MathF.Min(height * camera.Aspect / MathF.Max(bounds.Width, 0.001f), height / MathF.Max(bounds.Height, 0.001f)) * Margin;
        float scale = MathF.Max(Smallest, MathF.Min(fit, most));
        it.Transform.Scale = new(scale, scale, scale);
        it.Transform.Position = new((origin.X - bounds.Center.X) * scale, (origin.Y - bounds.Center.Y) * scale, 1);
    }

    static Rect Measure(SceneObject it)
    {
        var sprites = new List<SpriteRenderer>();
        it.GetAllBelow(sprites);
        Rect? all = null;
        foreach (var sprite in sprites)
            if (sprite is { Enabled: true, Sprite: not null })
                all = all is { } before ? Rect.FromCorners(Vector2.Min(before.Min, sprite.Bounds.Min), Vector2.Max(before.Max, sprite.Bounds.Max)) : sprite.Bounds;
        var at = it.Transform.WorldPosition;
        return all ?? new(at.X - 0.5f, at.Y - 0.5f, 1, 1);
    }

    /// <summary>Shows a player in other clothes. The world does not know the copy.</summary>
    public void ShowPlayer(Player player, Dictionary<EquipSpots, EquipItem> worn, float scale, Vector2 at)
    {
        Clear();
        var copy = person = new Player(player, worn, ground.Transform) { hideFlame = true };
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
        picture.Destroy();
    }
}
