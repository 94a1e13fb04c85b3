/*
 * Colours the body and label of a tab by two flags, one from the pointer and one from its owner
 * through SetSelected. Either is enough to light it, and each change goes through Apply.
 */
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>Lights a tab that is open or under the pointer.</summary>
public sealed class IAPTabTint : Component, IPointerEnter, IPointerExit
{
    public Graphic? body, label;
    public Color bodyNormal = new(0.1887f, 0.1824f, 0.1824f), bodyLit = new(0.2922f, 0.3046f, 0.3113f);
    public Color labelNormal = Color.White, labelLit = new(0.7871f, 0.8033f, 0.8302f);

    bool hovered, selected;

    protected override void OnEnabled() => Apply();
    /// <summary>
    /// This forgets the pointer but not the selection, so a tab hidden while hovered does not come
    /// back lit.
    /// </summary>
    protected override void OnDisabled() => Hover(false);
    public void OnPointerEnter(PointerEvent e) => Hover(true);
    public void OnPointerExit(PointerEvent e) => Hover(false);

    void Hover(bool on)
    {
        hovered = on;
        Apply();
    }

    public void SetSelected(bool on)
    {
        selected = on;
        Apply();
    }

    void Apply()
    {
        bool isLit = hovered || selected;
        if (body != null) body.Color = isLit ? bodyLit : bodyNormal;
        if (label != null) label.Color = isLit ? labelLit : labelNormal;
    }
}
