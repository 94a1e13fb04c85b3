using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>Builds the figure of an entity.</summary>
public abstract class Avatar : Component
{
    SceneObject? flameGO;

    /// <summary>Raised when there is a place for the buttons over an entity's head.</summary>
    public static Signal<(Entity It, ButtonAttach Place)> OffersButtons { get; } = new();

    /// <summary>Raised when the avatar is built: with the object made from a template, or with null for humanoids.</summary>
    [CodeOnly] public Action<SceneObject?>? OnSetupComplete;
    [CodeOnly] public Action<string>? OnLoadError;
    [CodeOnly] public Entity? character;
    /// <summary>Its position relative to the entity.</summary>
    public Vector3 pos = new(0, 3.33f, 0);
    public bool hideFlame;

    public bool isLoading { get; private set; }

    public virtual void Dispose() => character?.Dispose();
    public virtual void Init() { }
    public virtual void LoadBundle(EquipSpots eqp) { }
    public virtual AnimationEvents? getAnimationEvents() => null;
    public virtual Animator? getAnimator() => null;

    /// <summary>Shows a flame until the avatar is ready.</summary>
    public virtual void activateFlame()
    {
        isLoading = true;
        if (flameGO.IsAlive() || hideFlame || Library.Load<Template>("LoadingFlame/LoadingFlame") is not { } template) return;
        flameGO = template.Instantiate(Transform);
        if (flameGO.GetBelow<Omni_MetaData>() is not { } label) return;
        label.MetaData = character is Monster monster ? $"{monster.Name} (ID {monster.ID}) (PAD {monster.monMapID})"
            : $"{character?.Name} (ID {character?.ID})";
    }

    public virtual void destroyFlame()
    {
        isLoading = false;
        flameGO?.Destroy();
        flameGO = null;
    }

    /// <summary>Turns the buttons of a mirrored entity back, once.</summary>
    protected void ButtonFlip(SceneObject? it)
    {
        if (character == null) return;
        character.OnGameObjectLoaded.Remove(ButtonFlip);
        if (character.eGO.OrNull() is not { } own || own.Transform.Scale.X >= 0 || own.Get<ButtonAttach>()?.ButtonParent is not { } parent)
            return;
        parent.Transform.Scale = parent.Transform.Scale with { X = -parent.Transform.Scale.X };
    }
}

/// <summary>A text about an object, for developers.</summary>
[ForArchives]
public sealed class Omni_MetaData : Component
{
    public string MetaData = "";
}
