using Everglow.Engine.Graphics;

namespace Everglow.Figures;

/// <summary>Whoever is hit blinks white, twice.</summary>
sealed class HitFlash(EntityAnimationControl control)
{
    const float FlashTime = 0.05f, LinesLeft = 0.25f;

    static readonly Lazy<Material> strobe = new(static () =>
    {
        var white = Library.Load<Material>("White") ?? new();
        // In a long fight a bare white shape tires the eyes.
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

    /// <summary>Ends it at once.</summary>
    public void End()
    {
        flash?.Stop();
        flash = null;
        RestoreMaterials();
    }

    /// <summary>The entity looks different now.</summary>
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

    /// <summary>The pictures that the entity is made of, but not its shadow.</summary>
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

/// <summary>Marks a picture that stays as it is when its owner is hit.</summary>
public sealed class NoFlashWhenHit : Component;
