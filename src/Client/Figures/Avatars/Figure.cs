using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>What is drawn of an entity: its avatar, its animations, and a monster shape that it may have taken.</summary>
public sealed class Figure : IFigure
{
    readonly Entity it;
    readonly HiddenRenderers hidden = new();
    HumanoidAvatar? nextAvatar;
    string? firstEmote;

    public Avatar? avt;
    public EntityAnimationControl? animation;
    public BorrowedShape Shape { get; }

    public Figure(Entity it) => (this.it, Shape) = (it, new(it, this));

    /// <summary>Whether its avatar is being built.</summary>
    public bool IsDressing => nextAvatar.IsAlive() || avt.IsAlive() && avt.isLoading;

    /// <summary>The present avatar, and the one that is being built to replace it.</summary>
    IEnumerable<HumanoidAvatar> Avatars => new[] { avt.OrNull() as HumanoidAvatar, nextAvatar.OrNull() }.OfType<HumanoidAvatar>();

    public void Appear()
    {
        if (it.avtGO.IsAlive()) return;
        it.startPosition = new(it.X, it.Y, 0);
        setupAvatar();
    }

    /// <summary>Builds the avatar of a monster or NPC.</summary>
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
        // Only now: the avatar has just set a position that suits players.
        it.avtGO.Transform.Position = new(it.X, it.Y, 0);
        (avt, made.character, made.hideFlame) = (made, it, it.hideFlame);
        made.OnSetupComplete += _ =>
        {
            made.spawnEntity();
            if (it.AuraAlpha < 1) AuraOpacityFader.Ensure(it);
        };
        made.Init();
    }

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

    /// <summary>Replaces the present avatar by one that has just been built.</summary>
    internal void Take(HumanoidAvatar next)
    {
        if (next != nextAvatar) return;
        var former = it.avtGO;
        DestroyAsset();
        // At once, so that no search finds its parts any more.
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

    public void TakeShape(MonsterShape? shape, float size) => Shape.ApplyReplicatedMonTransform(shape, size);
    public void Fade() => AuraOpacityFader.Ensure(it);
    public void ShowCape() => (avt as HumanoidAvatar)?.ShowCape();

    public void EndEmote()
    {
        firstEmote = null;
        animation.OrNull()?.CancelEmote();
    }

    public void Revive()
    {
        animation.OrNull()?.Respawn();
        HoldVfxUntilSettled();
    }

    /// <summary>The effects of a monster that has just been put somewhere begin there, and draw no line to that place.</summary>
    void HoldVfxUntilSettled()
    {
        if (it is Monster) it.eGO.OrNull()?.Get<ParticleDisablerOnMapSwitch>()?.HoldUntilSettled();
    }

    public void Vanish()
    {
        // A shape that is still waiting for the next figure is kept.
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

    /// <summary>Puts an item on. A monster shape does not change.</summary>
    public void EquipItem(EquipItem item)
    {
        if (Shape.isMonTransformed) return;
        (it.equips ??= [])[item.EquipSpot] = item;
        if (item.EquipSpot == EquipSpots.Pet && avt is HumanoidAvatar { CC: not null } shown)
        {
            DropPet();
            // A figure that is still being built loads the pet with everything else.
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

    /// <summary>Changes the colours of the present avatar.</summary>
    public void ChangeColors(EntityArmorColor colors)
    {
        foreach (var avatar in Avatars)
        {
            if (avatar.CC is not { } body) continue;
            body.ArmorColor = colors;
            avatar.RefreshArmorColors(body.RefreshColors);
        }
    }

    public void Animate()
    {
        if (!it.IsHumanoid()) animation ??= it.eGO!.Add<MonsterAnimationControl>();
        animation?.SetEntity(it);
        HoldVfxUntilSettled();
    }

    /// <summary>Takes the animations of a figure that has just been built.</summary>
    internal void Animate(EntityAnimationControl control)
    {
        animation = control;
        control.SetEntity(it);
        if (firstEmote is not { } em) return;
        firstEmote = null;
        doEmote(em, false);
    }

    /// <summary>Plays an emote, unless it is playing already. A figure that is still being built begins with it.</summary>
    public void doEmote(string em, bool restart)
    {
        if (!animation.IsAlive() && it.inSameFrame()) firstEmote = em;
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
