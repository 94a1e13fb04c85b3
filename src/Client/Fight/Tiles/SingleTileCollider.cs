using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Entities;

namespace Everglow.Fight;

/// <summary>How a tile on the ground fills.</summary>
public enum TileFillType { Circle, Rectangle, VerticalRectangle, InvertSquare }

/// <summary>A tile on the ground that fills, and knows whether this client's player stands on it.</summary>
[ForArchives]
public sealed class SingleTileCollider : Component, ITrigger
{
    const float HalfAt = 0.32f;

    public SceneObject? OuterGO, InnerGO, MaskGO, Mask2GO, FillGO;

    /// <summary>Raised when the player steps on it and off it; also after it is full.</summary>
    public Signal OnEnter { get; } = new();
    public Signal OnExit { get; } = new();
    /// <summary>Raised when it is half full.</summary>
    public Signal OnHalfCompleted { get; } = new();
    public Signal OnCompleted { get; } = new();

    float fillDuration, time;
    TileFillType fillType;
    bool started;

    public bool Touching { get; private set; }
    public bool HalfFinished { get; private set; }
    public bool Finished { get; private set; }

    public void StartFill(float seconds, TileFillType type)
    {
        fillDuration = seconds;
        fillType = type;
        time = Clock.Now;
        started = true;
        Fill(0.1f);
    }

    public void SetColor(Color color)
    {
        foreach (var part in new[] { OuterGO, InnerGO })
            if (part?.Get<SpriteRenderer>() is { } sprite) sprite.Color = color;
    }

    public void Hide()
    {
        foreach (var part in new[] { OuterGO, InnerGO, FillGO })
            if (part?.Get<SpriteRenderer>() is { } sprite) sprite.Enabled = false;
    }

    /// <summary>Leaves out the area that a smaller tile in its middle covers.</summary>
    public void CreateCutout(float scale)
    {
        if (Mask2GO == null) return;
        Mask2GO.Transform.Scale = new(scale, scale, 1);
        Mask2GO.IsActive = true;
    }

    void Fill(float share)
    {
        if (FillGO?.Transform is not { } fill) return;
        fill.Scale = fillType switch
        {
            TileFillType.Circle => new(share, share, 1),
            TileFillType.InvertSquare => fill.Scale with { Y = share },
            _ => fill.Scale with { Y = 1 - share },
        };
    }

    protected override void OnUpdate()
    {
        if (!started || Finished) return;
        float age = fillDuration <= 0 ? 1 : Math.Clamp((Clock.Now - time) / fillDuration, 0, 1);
        float progress = age * age * (3 - 2 * age);
        Fill(age < 1 ? 0.1f + 0.9f * progress : 1);
        if (!HalfFinished && progress >= HalfAt)
        {
            HalfFinished = true;
            OnHalfCompleted.Raise();
        }
        if (progress < 1) return;
        Finished = true;
        if (MaskGO != null) MaskGO.IsActive = true;
        OnCompleted.Raise();
    }

    static bool otherIsMainPlayer(Collider other) =>
        other.Object.Name == "FootprintRing" && Entity.mainPlayer is { } player && Entity.BodyOf(other.Transform) == player.eGO;

    void ITrigger.Enter(Collider other)
    {
        if (Touching || !otherIsMainPlayer(other)) return;
        Touching = true;
        OnEnter.Raise();
    }

    void ITrigger.Stay(Collider other) { }

    void ITrigger.Exit(Collider other)
    {
        if (!Touching || !otherIsMainPlayer(other)) return;
        Touching = false;
        OnExit.Raise();
    }
}
