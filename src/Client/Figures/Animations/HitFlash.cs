using Everglow.Engine.Graphics;

namespace Everglow.Figures;

/// <summary>Lets an entity that is hit flash white, twice.</summary>
sealed class HitFlash(EntityAnimationControl control)
{
    const float FlashTime = 0.05f, LinesLeft = 0.25f;

    static readonly Lazy<Material> strobe = new(static () =>
    {
        var white = Library.Load<Material>("White") ?? new();
        // In a long fight a plain white shape tires the eyes.
        white.Set("_Lines", LinesLeft);
        return white;
    });
    static Material StrobeMat => strobe.Value;

    readonly List<(SpriteRenderer Part, Material? Own)> lit = [];
    List<SpriteRenderer>? flashParts;
    Routine? flash;

    public void Begin()
    {
        End();
        if (control.Object.IsActiveInScene) flash = control.Run(Flash());
    }

    public void End()
    {
        flash?.Stop();
        flash = null;
        RestoreMaterials();
    }

    /// <summary>The avatar has changed.</summary>
    public void ForgetParts() => flashParts = null;

    IEnumerator<Wait> Flash()
    {
        for (int blink = 0; blink < 2; blink++)
        {
            foreach (var part in getFlashParts())
            {
                if (!part.IsAlive()) continue;
                lit.Add((part, part.Material));
                part.Material = StrobeMat;
            }
            yield return Wait.Seconds(FlashTime);
            RestoreMaterials();
            yield return Wait.Seconds(FlashTime);
        }
        flash = null;
    }

    void RestoreMaterials()
    {
        foreach (var (part, own) in lit)
            if (part.IsAlive() && part.Material == StrobeMat) part.Material = own;
        lit.Clear();
    }

    /// <summary>The sprites of the entity, but not its shadow.</summary>
    List<SpriteRenderer> getFlashParts()
    {
        if (flashParts != null || control.character?.eGO is not { } own) return flashParts ?? [];
        var all = new List<SpriteRenderer>();
        own.GetAllBelow(all);
        all.RemoveAll(static part => !part.Enabled || part.Object.Name is "FootprintRing" or "Shadow" or "shadow"
            || part.Object.Get<NoFlashWhenHit>() != null);
        return flashParts = all;
    }
}

/// <summary>Marks a sprite that does not flash when its entity is hit.</summary>
[ForArchives]
public sealed class NoFlashWhenHit : Component;
