namespace Everglow.Toolbox;

/// <summary>Keeps its object at the position of another one.</summary>
[ForArchives]
public sealed class SnapPositionToGameObejct : Component
{
    public SceneObject? target;

    protected override void OnUpdate()
    {
        if (target.IsAlive()) Transform.WorldPosition = target.Transform.WorldPosition;
    }
}
