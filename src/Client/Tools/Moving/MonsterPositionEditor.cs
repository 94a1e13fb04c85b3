using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Input;
using Everglow.Staff;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Tools;

/// <summary>Moves, turns and scales a copy of a monster. The monster itself follows when the server has taken the change.</summary>
public sealed class MonsterPositionEditor : Component, IDragBegin, IDrag
{
    const float CloneAlpha = 0.45f, ScaleStep = 0.1f, MinScale = 0.1f, MaxScale = 10, ToolsGap = 12;

    [Required] public SceneObject saveButton = null!;
    [Required] public SceneObject resetButton = null!;
    [Required] public UiRect tools = null!;

    Monster? monster;
    /// <summary>The map that it stands in; a new one when the map loads again.</summary>
    Area? area;
    SceneObject? clone;
    Vector3 startLocalPosition, startLocalScale, place;
    /// <summary>Where the server had its pad at first. A colleague may move it too.</summary>
    Vector3 from;
    float startScale, scale;
    bool moved, flipped;

    public static MonsterPositionEditor? instance { get => field.OrNull(); private set; }

    public bool HasChanges => moved || flipped || scale != startScale;

    /// <summary>Lets the player move a monster. First he decides about the one that he has moved before.</summary>
    public static void Begin(Monster monster)
    {
        if (instance is not { HasChanges: true, Object.IsActive: true } open)
        {
            Open(monster);
            return;
        }
        // A question that was only closed must not cost him the change.
        open.Ask("Do you want to save it first?", "Save", () =>
        {
            open.Save();
            Open(monster);
        }, "Cancel");
    }

    static void Open(Monster monster)
    {
        End();
        if (monster.eGO.OrNull() is not { } body || Landmarks.WindowList is not { } windows) return;
        instance = Templates.Make("UI/MonsterPositionMover", windows.Transform)?.Get<MonsterPositionEditor>();
        instance?.Transform.Index = 0;             // behind all windows, which may open and close meanwhile
        instance?.from = monster.returnPosition;
        instance?.SetUp(monster, body);
    }

    public static new void End()
    {
        instance?.Object.Destroy();
        instance = null;
    }

    /// <summary>Goes on with a monster that has a new body, because the map has loaded again: each saved monster makes it do so.</summary>
    internal static void Resume(Monster monster)
    {
        if (instance is not { Object.IsActive: false } waiting || waiting.monster?.monMapID != monster.monMapID) return;
        if (monster.eGO.OrNull() is not { } body) return;
        if (monster.ID != waiting.monster.ID)
        {
            Lose();                                // the pad has several monsters, and it is another one's turn
            return;
        }
        var (size, at) = (waiting.scale / waiting.startScale, waiting.place);
        waiting.Object.IsActive = true;
        waiting.SetUp(monster, body);
        waiting.scale *= size;
        if (waiting.moved) waiting.clone!.Transform.Position = waiting.place = at;
        waiting.ApplyScale();
    }

    /// <summary>Ends it because its monster is no longer there.</summary>
    internal static void Lose()
    {
        if (instance is { HasChanges: true, monster: var lost })
            Toaster.Toast($"{Util.PlainName(lost?.Name)} has gone before the change was saved.");
        End();
    }

    void SetUp(Monster monster, SceneObject body)
    {
        (this.monster, area) = (monster, Area.currentArea);
        clone = MakeGhost(body);
        (startLocalPosition, startLocalScale) = (clone.Transform.Position, clone.Transform.Scale);
        place = startLocalPosition;
        startScale = scale = MathF.Abs(startLocalScale.X);
        EditPositionButton.SetHiddenForPad(monster.monMapID, true);
        ShowChanges();
        Follow();
    }

    /// <summary>A copy of what is drawn, dimmed. Nothing of the game runs in it, and it takes no clicks.</summary>
    static SceneObject MakeGhost(SceneObject body)
    {
        var ghost = body.Clone(body.Transform.Parent, false);
        ghost.Name = body.Name + " (PositionEditClone)";
        ghost.Find("Apop")?.DestroyNow();
        ghost.GetBelow<EditPositionButton>(true)?.Transform.Parent?.Object.DestroyNow();
        var all = new List<Component>();
        ghost.GetAllBelow(all, true);
        foreach (var part in all)
            if (part is SpriteRenderer picture) picture.Color = picture.Color with { A = picture.Color.A * CloneAlpha };
            else if (part is Collider || !IsLook(part)) part.DestroyNow();
        ghost.IsActive = true;
        return ghost;
    }

    static bool IsLook(Component part) => part is ZOffset or Skirt || part.GetType().Assembly == typeof(Component).Assembly;

    protected override void OnEnabled()
    {
        Hear(DevMode.Changed, OnDevModeChanged);
        this.OnCancel(Close);
    }

    void OnDevModeChanged()
    {
        if (!DevMode.IsOn) End();
    }

    protected override void OnLateUpdate() => Follow();

    /// <summary>Covers the feet of the copy, but never leaves the screen. The tools are where there is space for them.</summary>
    void Follow()
    {
        if (!clone.IsAlive() || monster?.eGO.IsAlive() != true)
        {
            if (area == Area.currentArea) Lose();
            else Object.IsActive = false;          // until the monster is there again
            return;
        }
        if (Camera.Main is not { } camera || Transform is not UiRect { Parent: UiRect screen } rect) return;
        var at = camera.WorldToScreen(clone.Transform.WorldPosition);
        if (!screen.ScreenToLocal(new(at.X, at.Y), out var place)) return;
        var (room, size) = (screen.Area, tools.Size * tools.Scale.Y / 2);
        place = Vector2.Clamp(place, room.Min, room.Max);
        rect.Position = new(place, 0);
        float away = rect.Size.Y / 2 + ToolsGap + size.Y, left = room.Min.X + size.X;
        float side = Math.Clamp(place.X, left, Math.Max(left, room.Max.X - size.X));
        tools.Position = new(side - place.X, place.Y - away - size.Y < room.Min.Y ? away : -away, 0);
    }

    public void OnDragBegin(PointerEvent e) { }

    public void OnDrag(PointerEvent e)
    {
        if (!clone.IsAlive() || Camera.Main is not { } camera) return;
        var way = camera.ScreenToWorld(new(e.Position, 0)) - camera.ScreenToWorld(new(e.Position - e.Delta, 0));
        if (way.LengthSquared() < 1e-10f) return;
        clone.Transform.WorldPosition += way with { Z = 0 };
        place = clone.Transform.Position;
        moved = true;
        ShowChanges();
    }

    [Bindable]
    public void Flip()
    {
        flipped = !flipped;
        ApplyScale();
    }

    [Bindable] public void Grow() => Nudge(ScaleStep);
    [Bindable] public void Shrink() => Nudge(-ScaleStep);

    void Nudge(float by)
    {
        scale = Math.Clamp(MathF.Round((scale + by) * 1000) / 1000, MinScale, MaxScale);
        ApplyScale();
    }

    void ApplyScale()
    {
        var turn = new Vector3(flipped ? -1 : 1, 1, 1);
        if (clone.IsAlive() && startScale > 0) clone.Transform.Scale = startLocalScale * (scale / startScale) * turn;
        ShowChanges();
    }

    [Bindable]
    public void ResetChanges()
    {
        if (clone.IsAlive()) clone.Transform.Position = startLocalPosition;
        (moved, flipped, scale) = (false, false, startScale);
        ApplyScale();
    }

    void ShowChanges() => saveButton.IsActive = resetButton.IsActive = HasChanges;

    [Bindable]
    public void Save()
    {
        if (clone.IsAlive() && monster is { monMapID: > 0 and var pad })
        {
            if (scale != startScale && monster.ID > 0) SaveMonsterScale(monster.ID, pad, scale);
            var to = clone.Transform.Position;
            if (moved || flipped) PadMoves.SavePadPosition(pad, new(from.X, from.Y), moved ? new(to.X, to.Y) : null, flipped);
        }
        End();
    }

    static void SaveMonsterScale(int monsterID, int pad, float size)
    {
        Tellum.Instance?.sendRequest(new RequestMonsterEdit("dbsize", monsterID, pad, Entity.mainPlayer?.direction ?? 0, $"{size}"));
        Toaster.Toast($"Monster {monsterID} on pad {pad} resized to {size:0.##}.");
    }

    /// <summary>Ends it, and asks first if a change would get lost.</summary>
    [Bindable]
    public void Close()
    {
        if (HasChanges) Ask("Do you want to discard it?", "Discard", End, "Keep it");
        else End();
    }

    void Ask(string question, string yes, Action onYes, string no) =>
        UIConfirmation.Ask("Moved Monster", $"The change of {Util.PlainName(monster?.Name)} is not saved. {question}", yes, () =>
        {
            if (instance == this) onYes();
        }, no);

    protected override void OnDestroyed()
    {
        if (monster != null) EditPositionButton.SetHiddenForPad(monster.monMapID, false);
        clone?.Destroy();
    }
}
