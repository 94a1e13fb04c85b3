using Everglow.Engine.Ui;

namespace Everglow.SignIn;

/// <summary>The fields that make an account.</summary>
public sealed class WindowAccountCreation : Component
{
    public TextInput? inputUserName;
    [Required] public TextInput inputEmail = null!;
    [Required] public TextInput inputPassword = null!;
    [Required] public TextInput inputPasswordRetype = null!;
    [Required] public DateOfBirth DOB = null!;

    public string GetUsername() => inputUserName?.Text.Trim() ?? "";
    public string GetEmail() => inputEmail.Text;
    /// <summary>The password, or nothing where it was not the same twice.</summary>
    public string GetPassword() => inputPassword.Text == inputPasswordRetype.Text ? inputPassword.Text : "";
}
