using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Entities;

namespace Everglow.Tools;

/// <summary>The sign over a monster with which staff move it.</summary>
public sealed class EditPositionButton : Component, IWorldPress
{
    static readonly Color Chosen = new(0.45f, 0.65f, 1);

    /// <summary>The signs by the numbers of their pads.</summary>
    [PerVisit] public static readonly Dictionary<int, SceneObject> padButtons = [];

    /// <summary>The pad that is chosen in the editor for pads; 0 for none.</summary>
    [PerVisit] static int chosen;

    Monster? monster;

    /// <param name="anchorY">The height of the buttons over its head.</param>
    public static void CreateForPad(Monster monster, float anchorY)
    {
        if (monster.monMapID < 1 || Entity.mainPlayer?.hasAccess(Access.Staff) != true) return;
        if (padButtons.GetValueOrDefault(monster.monMapID).IsAlive()) return;
        if (monster.eGO.OrNull() is not { } body || Templates.Make("Prefab/NPCEditPosition", body.Transform) is not { } sign) return;
        sign.Transform.Position = new(0, anchorY / 2, 0);
        if (sign.GetBelow<EditPositionButton>(true) is { } button)
        {
            button.monster = monster;
            monster.OnGameObjectLoaded.Add(button.Resume);
        }
        padButtons[monster.monMapID] = sign;
        if (chosen > 0) Mark(chosen);
    }

    void Resume(SceneObject? body) => MonsterPositionEditor.Resume(monster!);

    public static void SetHiddenForPad(int padID, bool hidden)
    {
        if (padButtons.GetValueOrDefault(padID).OrNull() is { } sign) sign.IsActive = !hidden;
    }

    /// <summary>Shows which pad is chosen in the editor for pads; 0 for none.</summary>
    internal static void Mark(int padID)
    {
        chosen = padID;
        foreach (var (pad, sign) in padButtons)
            if (sign.OrNull()?.GetBelow<SpriteRenderer>(true) is { } picture) picture.Color = pad == padID ? Chosen : Color.White;
    }

    void IWorldPress.OnWorldPress(Vector2 world) => Clicked();

    [Bindable]
    public void Clicked()
    {
        if (DevMode.IsOn && monster != null) MonsterPositionEditor.Begin(monster);
    }
}
