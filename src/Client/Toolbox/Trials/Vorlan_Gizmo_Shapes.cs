namespace Everglow.Toolbox;

/// <summary>How an editor of scenes marks the place of its object. The game draws nothing.</summary>
[ForArchives]
public sealed class Vorlan_Gizmo_Shapes : Component
{
    public enum shapeType { Circle, Square, Shadow, Ray }

    public shapeType gizmoShape;
    public Color gizmoColor = new(1, 0, 0), outlineColor = Color.White;
    public float gizmoSize = 1, outlineSize = 0.25f;
    public bool useOutline;
}
