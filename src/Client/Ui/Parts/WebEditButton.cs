using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>Opens the page of the staff's website about what it belongs to.</summary>
public sealed class WebEditButton : Component, IWorldPress
{
    static readonly Color PointedAt = new(1, 0.984f, 0.533f), Held = new(0.561f, 0.671f, 0.737f);

    /// <summary>The address of the website; each sign-in brings it.</summary>
    public static string BaseURL { get; set; } = "";

    public string AddURL = "Everglow/ApopEdit", AddParam = "?ID=1";

    /// <summary>What is drawn of it in the world; in a window it is a button of the kit.</summary>
    SpriteRenderer? sp;
    Collider? form;

    protected override void OnEnabled() => (sp, form) = (Object.Get<SpriteRenderer>(), Object.Get<Collider>());

    protected override void OnUpdate()
    {
        if (sp != null) sp.Color = !IsPointedAt() ? Color.White : InputManager.MouseLeftHeld ? Held : PointedAt;
    }

    bool IsPointedAt() => form != null && Camera.Main is { } camera
        && form.Bounds.Contains(camera.ScreenToWorld(new(InputManager.MousePosition, 0)).AsVector2());

    void IWorldPress.OnWorldPress(Vector2 world) => Clicked();

    [Bindable] public void Clicked() => WebPages.Visit(BaseURL + AddURL + AddParam);
}
