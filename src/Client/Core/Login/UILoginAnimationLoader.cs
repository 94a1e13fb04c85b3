namespace Everglow.Core;

/// <summary>Puts the moving picture behind the login.</summary>
public sealed class UILoginAnimationLoader : Component
{
    public string loadAnim = "Login_Animation_00";
    public Transform? parent;

    protected override void OnStart() => LoadAnimation(loadAnim);

    public void LoadAnimation(string name) => Templates.Make("UI/Login Animations/" + name, parent);
}
