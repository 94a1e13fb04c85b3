using System.Numerics;

namespace Everglow.Ui;

/// <summary>Stands beside another object in every frame.</summary>
[LooksOnly]
public sealed class UIFollowObject : Component
{
    public Transform? followObject;
    public float xPos, yPos;
    /// <summary>Counts places from the parents instead of in the world.</summary>
    public bool useLocal;

    protected override void OnLateUpdate()
    {
        if (!followObject.IsAlive()) return;
        var off = new Vector3(xPos, yPos, 0);
        if (useLocal) Transform.Position = followObject.Position + off;
        else Transform.WorldPosition = followObject.WorldPosition + off;
    }
}
