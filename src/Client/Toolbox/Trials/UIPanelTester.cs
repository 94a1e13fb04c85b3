namespace Everglow.Toolbox;

/// <summary>Shows templates one by one, so that their author can look at them.</summary>
[ForArchives]
public sealed class UIPanelTester : Component
{
    /// <summary>Shows the template in the next frame.</summary>
    public bool runElement;
    public Transform? WindowList;
    public string element = "Cutscene_Test1Fall_Wrapped";

    static UIPanelTester? current;

    protected override void OnStart() => current = this;

    protected override void OnUpdate()
    {
        if (!runElement) return;
        runElement = false;
        if (Library.Load<Template>(element)?.ForArchives is { } kind) Show(kind);
    }

    public static void SpawnCinematic(Template csGO) => current.OrNull()?.Show(csGO);

    void Show(Template kind)
    {
        var it = kind.Instantiate(WindowList).Transform;
        (it.Scale, it.Position) = (System.Numerics.Vector3.One, default);
    }
}
