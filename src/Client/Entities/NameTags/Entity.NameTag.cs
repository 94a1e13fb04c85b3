using System.Numerics;
using Everglow.Ui;

namespace Everglow.Entities;

// The name over its head.
public abstract partial class Entity
{
    const float HeadHeight = 8.25f;

    public SceneObject? nameTag { get; private set; }

    /// <summary>Makes the name tag, which follows the object's own place for it.</summary>
    public virtual void createNameTag() { }

    /// <summary>Colours the name by what the entity is now.</summary>
    internal virtual void updateNameColor() { }

    public void setNameTagActive(bool visible) => NameTagVisibility.Set(nameTag, visible);

    /// <returns>The new tag; null when it has one already, or has no place for one.</returns>
    protected SceneObject? HangNameTag(string template, string anchor, string name)
    {
        if (nameTag.IsAlive() || !inGame || ID < 1 || !eGO.IsAlive() || NameLabelManager.Instance is not { } names) return null;
        var place = eGO.Find(anchor)?.Transform;
        if (place == null) (place = new SceneObject(anchor, eGO.Transform).Transform).Position = new(0, HeadHeight, 0);
        if (Templates.Make(template, names.Transform) is not { } tag) return null;
        (nameTag, tag.Name) = (tag, name);
        tag.Add<UIFollowObject>().followObject = place;
        NameTagVisibility.GetOrAdd(tag);
        return tag;
    }

    Vector3? fittedNameAnchorOriginal;

    Transform? NameAnchor => nameTag.OrNull()?.Get<UIFollowObject>()?.followObject.OrNull();

    /// <summary>Moves the name to the head of a monster shape.</summary>
    internal void FitNameToMonTransform(SceneObject shape)
    {
        if (NameAnchor is not { } place || (shape.Find("NameAttach") ?? shape.Find("Apop")) is not { } head) return;
        fittedNameAnchorOriginal ??= place.Position;
        place.Position = place.Position with { Y = eGO!.Transform.ToLocal(head.Transform.WorldPosition.AsVector2()).Y };
    }

    /// <summary>Moves the name back to the entity's own head.</summary>
    internal void RestoreNameAnchor() => ShiftNameTag(default);

    /// <summary>Moves the name away from where it hangs over a standing figure.</summary>
    protected void ShiftNameTag(Vector2 by)
    {
        if (NameAnchor is not { } place) return;
        fittedNameAnchorOriginal ??= place.Position;
        place.Position = fittedNameAnchorOriginal.Value + new Vector3(by, 0);
    }

    protected virtual void DropNameTag()
    {
        nameTag?.Destroy();
        (nameTag, fittedNameAnchorOriginal) = (null, null);
    }
}
