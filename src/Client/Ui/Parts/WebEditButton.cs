using Everglow.Engine.Platform;

namespace Everglow.Ui;

/// <summary>Opens the page of the staff's website about what it belongs to.</summary>
public sealed class WebEditButton : Component
{
    /// <summary>The address of the website; each sign-in brings it.</summary>
    public static string BaseURL { get; set; } = "";

    public string AddURL = "Everglow/ApopEdit", AddParam = "?ID=1";

    [Bindable] public void Clicked() => Desktop.Open(BaseURL + AddURL + AddParam);
}
