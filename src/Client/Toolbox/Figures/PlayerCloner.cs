/*
 * Copies the look of the player's avatar onto this object's "CustomizableCharacter" figure.
 * ActivateClone, run on creation and open to later calls, clones the avatar's CC, and Move hangs
 * the contents of its slots on the figure's matching bones. What remains of the clone is then
 * destroyed. Nothing happens while there is no humanoid main player.
 */
using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;
using Everglow.Entities;
using Everglow.Figures;
using Slot = Everglow.Figures.Slot;

namespace Everglow.Toolbox;

/// <summary>Dresses the figure of a portrait or an actor like this client's player.</summary>
[ForArchives]
public sealed class PlayerCloner : Component
{
    public Animator? animator;

    protected override void OnCreated() => ActivateClone();

    public void ActivateClone()
    {
        if ((Entity.mainPlayer?.avt as HumanoidAvatar)?.CC is not { } look) return;
        var copy = look.Clone();
        var figure = Object.Find("CustomizableCharacter");
        if (figure?.Find("Bones") is not { } bones || copy.Find("Bones") is not { } from)
        {
            copy.Destroy();
            return;
        }
        // Must come before the copy is destroyed, since whatever still hangs below it goes with
        // it.
        Move(from, bones);
        look.KeepPicturesFor(figure);
        copy.Destroy();
        // Done after the move, so the new parts get the layer too.
        Util.SetLayerRecursively(figure, Layers.Find("Cutscene"));
        if (Object.Get<SortingLayerSetter>() is { } layer) layer.ChangeSortingLayer(layer.Layer);
    }

    static void Move(SceneObject from, SceneObject to)
    {
        var own = new Dictionary<Slot, Transform>();
        var slots = new List<CustomizableSlot>();
        to.GetAllBelow(slots, true);
        foreach (var slot in slots)
        {
            own[slot.slot] = slot.Transform;
            // The figure's own slot picture would otherwise show along with the moved one.
            if (slot.spriteRenderer is { } renderer) renderer.Enabled = false;
        }
        slots.Clear();
        from.GetAllBelow(slots, true);
        foreach (var slot in slots)
        {
            // Equipment has slots too; it moves together with its bone.
            if (slot.Transform.Parent?.Object.Get<CustomizableSlot>()?.slot == slot.slot || !own.TryGetValue(slot.slot, out var bone))
                continue;
            MoveChildren(slot.Transform, bone);
            // Only the two weapon slots carry their group's order over, adding a group to the bone
            // if it has none.
            if (slot.slot is Slot.weapon or Slot.backweapon && slot.Object.Get<SortingGroup>() is { } group)
                (bone.Object.Get<SortingGroup>() ?? bone.Object.Add<SortingGroup>()).Order = group.Order;
        }
        if (from.Find("CapeBone") is { } cape && to.Find("CapeBone") is { } place) MoveChildren(cape.Transform, place.Transform);
    }

    static void MoveChildren(Transform from, Transform to)
    {
        // Runs backwards, so a child that leaves the list does not shift those still to come.
        for (int i = from.Children.Count - 1; i >= 0; i--) from.Children[i].SetParent(to, false);
    }
}
