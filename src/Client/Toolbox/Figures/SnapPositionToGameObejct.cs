namespace Everglow.Toolbox;

/// <summary>Stays where another object is.</summary>
public sealed class SnapPositionToGameObejct : Component
{
    public SceneObject? target;

    protected override void OnUpdate()
    {
        if (target.IsAlive()) Transform.WorldPosition = target.Transform.WorldPosition;
    }
}
