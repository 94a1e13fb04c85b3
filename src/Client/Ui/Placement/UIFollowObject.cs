using System.Numerics;

namespace Everglow.Ui;

/// <summary>Keeps its object beside another one.</summary>
[LooksOnly, ForArchives]
public sealed class UIFollowObject : Component
{
    public Transform? followObject;
    public float xPos, yPos;
    /// <summary>Whether it copies the local position instead of the one in the world.</summary>
    public bool useLocal;

    protected override void OnLateUpdate()
    {
        if (!followObject.IsAlive()) return;
        var off = new Vector3(xPos, yPos, 0);
        if (useLocal) Transform.Position = followObject.Position + off;
        else Transform.WorldPosition = followObject.WorldPosition + off;
    }
}
