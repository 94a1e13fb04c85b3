namespace Everglow.SignIn;

/// <summary>The state "CharCreate". Its screen keeps what was chosen and typed until a hero has come of it.</summary>
public sealed class CharacterCreateStateLoaderState : Component
{
    SceneObject? screen;

    protected override void OnEnabled() => screen ??= Engine.Resources.Library.Load<Engine.Resources.Template>("UI/CharacterCreate")?.Instantiate(Transform);

    protected override void OnDisabled()
    {
        if (!UILogin.AutoLogin) return;
        screen?.Destroy();
        screen = null;
    }
}
