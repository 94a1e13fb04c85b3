using System.Numerics;
using Everglow.Engine.Physics;
using Everglow.Engine.Platform;

namespace Everglow.Ui;

/// <summary>Opens the page of the staff's website about what it belongs to.</summary>
public sealed class WebEditButton : Component, IWorldPress
{
    /// <summary>The address of the website; each sign-in brings it.</summary>
    public static string BaseURL { get; set; } = "";

    public string AddURL = "Everglow/ApopEdit", AddParam = "?ID=1";

    void IWorldPress.OnWorldPress(Vector2 world) => Clicked();

    [Bindable] public void Clicked() => Desktop.Open(BaseURL + AddURL + AddParam);
}
