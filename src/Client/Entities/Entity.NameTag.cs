using System.Numerics;
using Everglow.Engine.Graphics;

namespace Everglow.Entities;

// The name over its head.
public abstract partial class Entity
{
    const float NameHeight = 8.25f, AboveHead = 0.6f;

    public SceneObject? nameTag { get; private set; }

    public void setNameTagActive(bool visible) => NameTagVisibility.Set(nameTag, visible);

    /// <summary>Makes a tag that follows a place over the head, in place of the one before.</summary>
    protected SceneObject? MakeNameTag(string template, string anchor, string name)
    {
        DestroyNameTag();
        if (ID < 1 || !inGame || !eGO.IsAlive() || Game.Instance?.getNamesArea() is not { } area) return null;
        var place = eGO.Find(anchor)?.Transform;
        if (place == null) (place = new SceneObject(anchor, eGO.Transform).Transform).Position = new(0, HeadHeight(), 0);
        if (Templates.Make(template, area) is not { } tag) return null;
        (tag.Name, tag.Transform.Scale) = (name, Vector3.One);
        tag.Add<UIFollowObject>().followObject = place;
        NameTagVisibility.GetOrAdd(tag);
        return nameTag = tag;
    }

    /// <summary>People are all of one height; what has another figure is measured.</summary>
    float HeadHeight()
    {
        if (IsHumanoid() || eGO!.Find("Bones") is not { } bones) return NameHeight;
        var parts = new List<SpriteRenderer>();
        bones.GetAllBelow(parts);
        float top = parts.Count == 0 ? 0 : parts.Max(static part => part.Bounds.Max.Y);
        float height = (top - eGO.Transform.WorldPosition.Y) / MathF.Max(MathF.Abs(eGO.Transform.WorldScale.Y), 0.01f);
        return height > 0 ? height + AboveHead : NameHeight;
    }

    protected void DestroyNameTag()
    {
        nameTag?.Destroy();
        nameTag = null;
    }
}
