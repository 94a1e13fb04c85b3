using Everglow.Engine.Animation;

namespace Everglow.SignIn;

/// <summary>Plays the animation behind the login.</summary>
public sealed class UILoginAnimationLoader : Component
{
    public string loadAnim = "Login_Animation_00";
    public Transform? parent;

    protected override void OnStart() => LoadAnimation(loadAnim);

    /// <summary>Starts it at the same time as on the previous screen, so that it does not jump.</summary>
    public void LoadAnimation(string name)
    {
        var moving = new List<Animator>();
        Templates.Make("UI/Login Animations/" + name, parent)?.GetAllBelow(moving);
        foreach (var it in moving)
            if (it.Set?.States.FirstOrDefault() is { Clip: { } clip } state) it.Play(state.Name, Clock.Now / clip.Length % 1);
    }
}
