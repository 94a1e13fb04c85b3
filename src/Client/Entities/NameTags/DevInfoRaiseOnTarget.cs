namespace Everglow.Entities;

/// <summary>Brings a name tag, with the details for developers below it, to the front while its owner is the player's target.</summary>
public sealed class DevInfoRaiseOnTarget : Component
{
    [CodeOnly] public Entity? owner;

    bool raised;
    int originalIndex;

    bool IsWanted => owner != null && Entity.mainPlayer?.target == owner;

    // The former target goes back before the next one takes the last place.
    protected override void OnUpdate()
    {
        if (!raised || IsWanted) return;
        raised = false;
        Transform.Parent?.Index = originalIndex;
    }

    protected override void OnLateUpdate()
    {
        if (raised || !IsWanted || Transform.Parent is not { } tag) return;
        raised = true;
        (originalIndex, tag.Index) = (tag.Index, int.MaxValue);
    }

    protected override void OnDisabled() => raised = false;
}
