/*
 * Gives each pointer event an interface of its own, so that a component receives the kinds it
 * implements. UiEvents looks handlers up by these types and calls them through Handlers<T>, whose
 * Make needs a branch for every kind.
 */
namespace Everglow.Engine.Ui;

/// <summary>Base of all interfaces through which components receive pointer events.</summary>
public interface IPointerHandler;

public interface IPointerEnter : IPointerHandler { void OnPointerEnter(PointerEvent e); }
public interface IPointerExit : IPointerHandler { void OnPointerExit(PointerEvent e); }
public interface IPointerDown : IPointerHandler { void OnPointerDown(PointerEvent e); }
public interface IPointerUp : IPointerHandler { void OnPointerUp(PointerEvent e); }
public interface IPointerClick : IPointerHandler { void OnPointerClick(PointerEvent e); }
/// <summary>
/// Sent on the press, before any movement, to the nearest object that handles IDrag.
/// </summary>
public interface IDragPrepare : IPointerHandler { void OnDragPrepare(PointerEvent e); }
public interface IDragBegin : IPointerHandler { void OnDragBegin(PointerEvent e); }
public interface IDrag : IPointerHandler { void OnDrag(PointerEvent e); }
public interface IDragEnd : IPointerHandler { void OnDragEnd(PointerEvent e); }
/// <summary>
/// Goes to what lies under the pointer at release, before the dragged object gets IDragEnd.
/// </summary>
public interface IDrop : IPointerHandler { void OnDrop(PointerEvent e); }
public interface IScroll : IPointerHandler { void OnScroll(PointerEvent e); }
public interface ISelect : IPointerHandler { void OnSelect(PointerEvent e); }
public interface IDeselect : IPointerHandler { void OnDeselect(PointerEvent e); }
public interface ISubmit : IPointerHandler { void OnSubmit(PointerEvent e); }
