using Everglow.Engine.Graphics;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>What is seen of an entity: its avatar, what that plays, and the shape that it may have borrowed.</summary>
public sealed class Figure
{
    readonly Entity it;
    readonly HiddenRenderers hidden = new();
    HumanoidAvatar? nextAvatar;

    public Avatar? avt;
    public EntityAnimationControl? animation;
    public BorrowedShape Shape { get; }

    public Figure(Entity it) => (this.it, Shape) = (it, new(it, this));

    /// <summary>Whether its looks are being built.</summary>
    public bool IsDressing => nextAvatar.IsAlive() || avt.IsAlive() && avt.isLoading;

    /// <summary>The one that is seen, and the one that is being dressed to follow it.</summary>
    IEnumerable<HumanoidAvatar> Avatars => new[] { avt.OrNull() as HumanoidAvatar, nextAvatar.OrNull() }.OfType<HumanoidAvatar>();

    /// <summary>Lets a monster or somebody who stands about appear where the map wants it.</summary>
    public void Appear(Monster monster)
    {
        if (it.avtGO.IsAlive()) return;
        it.startPosition = new(it.X, it.Y, 0);
        setupAvatar();
    }

    /// <summary>Builds the looks of a monster or of somebody who stands about.</summary>
    public void setupAvatar()
    {
        if (it.IsHumanoid())
        {
            if (it.eGO.IsAlive()) return;
            it.init();
            createAvatar();
            return;
        }
        if (it.Bundle == null)
        {
            Log.Error($"Bundle is null for {it.ID}:{it.Name}");
            return;
        }
        it.avtGO = new SceneObject("Avatar", Landmarks.Entities.Transform);
        var made = it.avtGO.Add<prefabAvatar>();
        // Only now: the avatar has just taken the place that suits it on a figure.
        it.avtGO.Transform.Position = new(it.X, it.Y, 0);
        (avt, made.character, made.hideFlame) = (made, it, it.hideFlame);
        made.OnSetupComplete += _ =>
        {
            made.spawnEntity();
            if (it.AuraAlpha < 1) AuraOpacityFader.Ensure(it);
        };
        made.Init();
    }

    /// <summary>Builds the looks of somebody who wears something, anew. What is seen now stays until then.</summary>
    public void createAvatar()
    {
        if (it.eGO == null) return;
        if (nextAvatar.IsAlive())
        {
            nextAvatar.ClearLoaders();
            nextAvatar.Object.DestroyNow();
        }
        bool isSeen = avt.IsAlive() && avt is HumanoidAvatar { IsShown: true };
        if (!isSeen && it.avtGO.IsAlive()) DestroyAsset();
        var place = new SceneObject("avatar", it.eGO.Transform);
        place.Transform.Position = new(0, 3.33f, 0);
        var made = place.Add<HumanoidAvatar>();
        if (isSeen) nextAvatar = made;
        else (it.avtGO, avt, nextAvatar) = (place, made, null);
        if (it.AuraAlpha < 1) AuraOpacityFader.Ensure(it);
        (made.character, made.hideFlame) = (it, it.hideFlame || isSeen);
        made.OnLoadError += _ =>
        {
            if (nextAvatar == made) place.Destroy();
        };
        made.OnSetupComplete += _ =>
        {
            it.Footprint.MakeTouchable();
            (it as Monster)?.SnapToJoinFootprint();
            it.AssetUpdated.Raise();
            if (Shape.isMonTransformed) hideAvtRenderers();
            AuraOpacityFader.MarkDirty(it);
        };
        made.Init();
        if (!it.isPlayer) it.eGO.Transform.Position = it.startPosition;
    }

    /// <summary>Lets an avatar that has just been dressed take the place of the one before.</summary>
    internal void Take(HumanoidAvatar next)
    {
        if (next != nextAvatar) return;
        var former = it.avtGO;
        DestroyAsset();
        // At once: nobody shall find its parts any more.
        former?.DestroyNow();
        (avt, it.avtGO, nextAvatar) = (next, next.Object, null);
        next.hideFlame = it.hideFlame;
    }

    public void DestroyAsset()
    {
        if (avt is HumanoidAvatar humanoid) humanoid.ClearLoaders();
        else if (avt is prefabAvatar template) template.CancelLoad();
        if (animation.IsAlive() && animation.Object == it.avtGO) animation = null;
        it.avtGO?.Destroy();
        avt = null;
        hidden.Forget();
    }

    /// <summary>Everything that is seen goes.</summary>
    internal void Vanish()
    {
        // One that waits for the next figure is still wanted.
        if (Shape.isMonTransformed) Shape.RemoveMonTransform(false, false);
        (avt as prefabAvatar)?.CancelLoad();
        (avt, nextAvatar, animation) = (null, null, null);
        hidden.Forget();
    }

    public void hideAvtRenderers()
    {
        if (it.avtGO.IsAlive()) hidden.Hide(it.avtGO);
    }

    public void showAvtRenderers() => hidden.Show();

    /// <summary>Puts an item on. Under a borrowed shape the own clothes stay as they are.</summary>
    public void EquipItem(EquipItem item)
    {
        if (Shape.isMonTransformed) return;
        (it.equips ??= [])[item.EquipSpot] = item;
        if (item.EquipSpot == EquipSpots.Pet && avt is HumanoidAvatar { CC: not null } shown)
        {
            DropPet();
            // A figure that is only beginning loads it with everything else.
            if ((nextAvatar.OrNull() ?? shown) is { CC: not null } owner && item.Bundle != null && !string.IsNullOrEmpty(item.PrefabName))
                owner.LoadPet(item);
            return;
        }
        if (it.eGO.IsAlive()) createAvatar();
    }

    /// <summary>Takes an item off.</summary>
    public void unequipItem(EquipSpots spot)
    {
        if (Shape.isMonTransformed) return;
        it.equips?.Remove(spot);
        if (spot == EquipSpots.Pet) DropPet();
        else if (it.eGO.IsAlive()) createAvatar();
    }

    void DropPet()
    {
        foreach (var avatar in Avatars) avatar.DropPet();
        it.petGO?.Destroy();
        it.petGO = null;
    }

    public void ChangeGender(string? gender)
    {
        if (Shape.isMonTransformed) return;
        it.SetGender(gender);
        if (it.eGO.IsAlive()) createAvatar();
    }

    /// <summary>Colours the avatar that stands there.</summary>
    public void ChangeColors(EntityArmorColor colors)
    {
        foreach (var avatar in Avatars)
        {
            if (avatar.CC is not { } body) continue;
            body.ArmorColor = colors;
            avatar.RefreshArmorColors(body.RefreshColors);
        }
    }

    /// <summary>A monster stands in the scene: it can move.</summary>
    internal void Animate()
    {
        if (!it.IsHumanoid()) animation ??= it.eGO!.Add<MonsterAnimationControl>();
        animation?.SetEntity(it);
    }

    /// <summary>Shows an emote, unless the figure is at it already.</summary>
    public void doEmote(string em, bool restart)
    {
        if (!animation.IsAlive() || !restart && animation.IsAnimationPlaying(em)) return;
        if (em.Equals(EmoteManager.Jump, StringComparison.OrdinalIgnoreCase))
        {
            if (!it.isMainPlayer) it.moveUpdater?.playJumpAnimation();
            else if (it.moveUpdater is { } own && !own.TakeEcho()) animation.PlayEmote(em);
        }
        else animation.PlayEmote(em);
    }
}

public static class FigureOfEntity
{
    extension(Entity it)
    {
        public Figure Figure => it.Part(static it => new Figure(it));
        public Avatar? avt { get => it.Figure.avt; set => it.Figure.avt = value; }
        public EntityAnimationControl? animation => it.Figure.animation;
        public bool IsDressing => it.Figure.IsDressing;
        public bool isMonTransformed => it.Figure.Shape.isMonTransformed;
        public void EquipItem(EquipItem item) => it.Figure.EquipItem(item);
        public void unequipItem(EquipSpots spot) => it.Figure.unequipItem(spot);
        public void ChangeGender(string? gender) => it.Figure.ChangeGender(gender);
        public void ChangeColors(EntityArmorColor colors) => it.Figure.ChangeColors(colors);
        public void doEmote(string em, bool restart) => it.Figure.doEmote(em, restart);
        public void DestroyAsset() => it.Figure.DestroyAsset();
    }
}
