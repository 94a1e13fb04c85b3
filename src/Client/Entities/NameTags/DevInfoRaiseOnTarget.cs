namespace Everglow.Entities;

/// <summary>Brings a name tag, with the details for developers below it, to the front while its owner is the player's target.</summary>
public sealed class DevInfoRaiseOnTarget : Component
{
    [CodeOnly] public Entity? owner;

    bool raised;
    int originalIndex;

    protected override void OnUpdate()
    {
        bool wanted = owner != null && Entity.mainPlayer?.target == owner;
        if (wanted == raised || Transform.Parent is not { Parent: { } all } tag) return;
        raised = wanted;
        if (raised) (originalIndex, tag.Index) = (tag.Index, all.Children.Count - 1);
        else tag.Index = Math.Min(originalIndex, all.Children.Count - 1);
    }

    protected override void OnDisabled() => raised = false;
}
