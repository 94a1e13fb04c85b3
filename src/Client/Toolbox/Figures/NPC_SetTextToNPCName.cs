using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Story;

namespace Everglow.Toolbox;

/// <summary>Writes an NPC's name on an object that it carries.</summary>
[ForArchives]
public sealed class NPC_SetTextToNPCName : Component
{
    public SceneObject? myGameObject;
    public TextLabel? text;
    public bool DoNotLetTextReverse = true;

    protected override void OnEnabled()
    {
        text ??= Object.Get<TextLabel>();
        if (text == null) Log.Error($"{Object.Path}: there is no text for the name");
        else Run(WaitForEntity());
    }

    protected override void OnDisabled() => StopRoutines();

    IEnumerator<Wait> WaitForEntity()
    {
        Entity? it;
        do yield return Wait.EndOfFrame;
        // In a dialog the NPC is a figure of its own, which the map does not know.
        while ((it = Entity.Nearby(myGameObject?.Name) ?? myGameObject?.GetAbove<Apop>(true)?.CurrentNPC) == null);
        text!.Text = it.Name;
        if (DoNotLetTextReverse && myGameObject is { Transform.Scale.X: < 0 })
            Transform.Scale = Transform.Scale with { X = -Transform.Scale.X };
    }
}
