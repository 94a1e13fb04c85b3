using System.Numerics;

namespace Everglow.Entities;

// The name over its head.
public abstract partial class Entity
{
    const float NameHeight = 8.25f;

    public SceneObject? nameTag { get; private set; }

    public void setNameTagActive(bool visible) => NameTagVisibility.Set(nameTag, visible);

    /// <summary>Makes a tag that follows a place over the head, in place of the one before.</summary>
    protected SceneObject? MakeNameTag(string template, string anchor, string name)
    {
        DestroyNameTag();
        if (ID < 1 || !inGame || !eGO.IsAlive() || Game.Instance?.getNamesArea() is not { } area) return null;
        var place = eGO.Find(anchor)?.Transform;
        if (place == null) (place = new SceneObject(anchor, eGO.Transform).Transform).Position = new(0, NameHeight, 0);
        if (Templates.Make(template, area) is not { } tag) return null;
        (tag.Name, tag.Transform.Scale) = (name, Vector3.One);
        tag.Add<UIFollowObject>().followObject = place;
        NameTagVisibility.GetOrAdd(tag);
        return nameTag = tag;
    }

    protected void DestroyNameTag()
    {
        nameTag?.Destroy();
        nameTag = null;
    }
}
