namespace Everglow.Core.States;

/// <summary>The state "CharCreate". Its screen is made when it is first wanted, and keeps what was chosen and typed.</summary>
public sealed class CharacterCreateStateLoaderState : Component
{
    SceneObject? screen;

    protected override void OnEnabled() => screen ??= Engine.Resources.Library.Load<Engine.Resources.Template>("UI/CharacterCreate")?.Instantiate(Transform);
}
