/*
 * Renders a request by placing a quad for each of its tasks in front of a camera that draws into
 * the request's texture. FinalizeJob aims the camera and calls Lay for each task; Lay chooses a
 * material, has Quad place a pooled object with its own copy of it, and fills in the colours and
 * textures. The list of used quads is both what the camera draws and what ClearTable gives back,
 * so it has to be empty between requests.
 */
using System.Numerics;
using Everglow.Engine.Graphics;

namespace Everglow.Figures;

/// <summary>Lays each region out as a square in front of a camera of its own, and renders it.</summary>
public sealed class TextureCompositorOrtho : TextureCompositor
{
    [Required] public Material rMatSkin = null!, rMatArmor = null!, rMatAlpha = null!, rMatDiffuse = null!;
    [Required] public Material rMatCMPartial = null!, rMatArmorColorMask = null!, rMatSprite = null!;
    [Required] public Camera cam = null!;
    [Required] public SceneObject rQuad = null!;

    readonly List<SceneObject> used = [];
    VorlanUtility.ObjectPool<SceneObject>? quadPool;

    protected override void OnStart()
    {
        base.OnStart();
        // The coroutine started by the base class waits for the end of the frame before its first
        // job, so the pool exists by then.
        quadPool = new(rQuad, 0);
    }

    protected override void FinalizeJob(CompositorRequest request)
    {
        // Returning is not a failure: Finish still calls OnComplete for a request whose texture is
        // gone.
        if (request.tex.OrNull() is not { } target) return;
        // Regions are used as positions unchanged, so the camera stands over the middle of the
        // target: at (512, 256) for 1024 by 512.
        cam.Transform.Position = new(target.Width / 2, target.Height / 2, -10);
        cam.Size = target.Height / 2;
        cam.Target = target;
        // If a task throws halfway, the quads laid so far must still go back, or the next request
        // would draw them as well.
        try
        {
            for (int i = 0; i < request.tasks.Count; i++) Lay(request.tasks[i], i);
            // The camera stands at -10 and task i lies at depth i, so later tasks are farther away
            // and drawn first, and task 0 covers them where they overlap. The query runs only when
            // DrawNow enumerates it.
            var farthestFirst = used.OrderByDescending(static quad => quad.Transform.Position.Z);
            cam.DrawNow(farthestFirst.Select(static quad => quad.Get<SpriteRenderer>()!));
            target.EndDrawing();
        }
        finally { ClearTable(); }
    }

    void ClearTable()
    {
        cam.Target = null;
        foreach (var quad in used)
        {
            // A quad waiting in the pool would otherwise hold on to the material copy of its last
            // task.
            quad.Get<SpriteRenderer>()!.Material = null;
            quadPool!.Release(quad);
        }
        used.Clear();
    }

    void Lay(CompositorTask task, int i)
    {
        var material = Quad(task.Rect, i, task.TextureD, MaterialOf(task));
        switch (task)
        {
            case CompositorTaskSkin skin:
                material.Set("_AColor", skin.ColorA);
                material.Set("_BColor", skin.ColorB);
                break;
            case CompositorTaskColorMask mask:
                SetMask(material, mask.TextureCM, mask.ColorR, mask.ColorG, mask.ColorB);
                break;
            case CompositorTaskPartialColorMask mask:
                SetMask(material, mask.TextureCM, mask.ColorR, mask.ColorG, mask.ColorB);
                material.Set("_CTex", mask.TextureC);
                break;
            case CompositorTaskDiffuse diffuse:
                material.Set("_CMTex", diffuse.TextureCM);
                material.Set("_DTex", diffuse.TextureD);
                break;
            case CompositorTaskColorTint tint:
                material.Set("_Color", tint.Colors[0]);
                // Colour 0 went to the quad laid above, so the loop starts at 1. The negative
                // depth brings each further layer nearer than the one before: for task 2 the base
                // lies at 2, the next layers at -2.1 and -2.2.
                for (int k = 1; k < tint.Textures.Count; k++)
                    Quad(tint.Rectangles[k], -i - 0.1f * k, tint.Textures[k], rMatAlpha).Set("_Color", tint.Colors[k]);
                break;
            case CompositorTaskSprite:
                SetPlace(material, task.Rect);
                break;
            case CompositorTaskArmorColorMask armor:
                SetPlace(material, task.Rect);
                material.Set("_CMTex", armor.TextureCM);
                material.Set("_SkinColor", Color.White);
                material.Set("_HairColor", armor.ColorHair);
                material.Set("_EyeColor", armor.ColorEyes);
                material.Set("_BaseColor", armor.ColorBase);
                material.Set("_TrimColor", armor.ColorTrim);
                material.Set("_AccessoryColor", armor.ColorAccessory);
                // Without a SkinGradient on this object the material keeps whatever
                // "_SkinGradient" its template has.
                if (Object.Get<SkinGradient>() is not { } gradient) break;
                (gradient.skinColor, gradient.material) = (armor.ColorSkin, material);
                gradient.Refresh();
                // Refresh returns early when the skin colour has not changed, but this material is
                // a new copy and needs the texture in any case.
                material.Set("_SkinGradient", gradient.skinGradientTexture);
                break;
        }
    }

    /// <summary>
    /// Tasks without a case of their own, such as CompositorTaskColorTint, get rMatAlpha.
    /// </summary>
    Material MaterialOf(CompositorTask task) => task switch
    {
        CompositorTaskSkin => rMatSkin,
        CompositorTaskColorMask => rMatArmor,
        CompositorTaskPartialColorMask => rMatCMPartial,
        CompositorTaskDiffuse => rMatDiffuse,
        CompositorTaskSprite => rMatSprite,
        CompositorTaskArmorColorMask => rMatArmorColorMask,
        _ => rMatAlpha,
    };

    Material Quad(Rect at, float depth, Texture? picture, Material template)
    {
        var quad = quadPool!.Get();
        quad.Transform.SetParent(Transform, false);
        quad.Transform.Position = new(at.X, at.Y, depth);
        quad.Transform.Scale = new(at.Width, at.Height, 0);
        quad.Layer = Object.Layer;
        // Recorded before the material is set up, so that ClearTable returns the quad even if a
        // later step throws.
        used.Add(quad);
        var renderer = quad.Get<SpriteRenderer>()!;
        // Each quad has its own copy, so the values Lay sets neither reach other tasks nor stay in
        // the template.
        var material = renderer.Material = template.Copy();
        material.Set("_MainTex", picture);
        renderer.Override("_MainTex", picture);
        return material;
    }

    static void SetPlace(Material material, Rect at) => material.Set("_AtlasPosition", new Vector4(at.X, at.Y, at.Width, at.Height));

    static void SetMask(Material material, Texture? mask, Color r, Color g, Color b)
    {
        material.Set("_CMTex", mask);
        material.Set("_RColor", r);
        material.Set("_GColor", g);
        material.Set("_BColor", b);
    }
}
