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

    float? ownNameHeight;

    /// <summary>Moves the name to the head of a monster shape, or back to the entity's own.</summary>
    internal void FitNameTag(SceneObject? shape)
    {
        if (nameTag.OrNull()?.Get<UIFollowObject>()?.followObject is not { } place || !place.IsAlive()) return;
        ownNameHeight ??= place.Position.Y;
        float height = (shape?.Find("NameAttach") ?? shape?.Find("Apop")) is { } head
            ? eGO!.Transform.ToLocal(new(head.Transform.WorldPosition.X, head.Transform.WorldPosition.Y)).Y : ownNameHeight.Value;
        place.Position = place.Position with { Y = height };
    }

    /// <summary>Moves the name away from where it hangs over a standing figure.</summary>
    protected void ShiftNameTag(Vector2 by)
    {
        if (nameTag.OrNull()?.Get<UIFollowObject>()?.followObject is not { } place || !place.IsAlive()) return;
        ownNameHeight ??= place.Position.Y;
        place.Position = new(by.X, ownNameHeight.Value + by.Y, place.Position.Z);
    }

    protected virtual void DropNameTag()
    {
        nameTag?.Destroy();
        (nameTag, ownNameHeight) = (null, null);
    }
}
