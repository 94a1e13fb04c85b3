using Everglow.Engine.Ui;

namespace Everglow.SignIn;

/// <summary>The fields of the account form.</summary>
public sealed class WindowAccountCreation : Component
{
    public TextInput? inputUserName;
    [Required] public TextInput inputEmail = null!;
    [Required] public TextInput inputPassword = null!;
    [Required] public TextInput inputPasswordRetype = null!;
    [Required] public DateOfBirth DOB = null!;

    public string GetUsername() => inputUserName?.Text.Trim() ?? "";
    public string GetEmail() => inputEmail.Text;
    /// <summary>The password, or an empty text if the two fields differ.</summary>
    public string GetPassword() => inputPassword.Text == inputPasswordRetype.Text ? inputPassword.Text : "";
}
