namespace Everglow.SignIn;

/// <summary>The screen state "CharCreate". It keeps all input until a hero has been created.</summary>
public sealed class CharacterCreateStateLoaderState : Component
{
    SceneObject? screen;

    protected override void OnEnabled() =>
        screen ??= Engine.Resources.Library.Load<Engine.Resources.Template>("UI/CharacterCreate")?.Instantiate(Transform);

    protected override void OnDisabled()
    {
        if (!UILogin.AutoLogin) return;
        screen?.Destroy();
        screen = null;
    }
}
