using System.Numerics;
using Everglow.Audio;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.Items;
using Everglow.Ui;

namespace Everglow.Fight;

public enum LootRarities { Junk, Common, Superior, Rare, Epic, Legendary, Unique }

/// <summary>
/// Something that a monster dropped: an item in its bag, which flies to the inventory's button, or coins, which fly to the player.
/// </summary>
public sealed class CombatLootDrop : Component, IWorldPress
{
    const float SlideTime = 0.35f, ItemRest = 3, CoinRest = 2, FlightTime = 0.5f, ItemPull = 5, CoinPull = 10, Bounce = 0.3f;
    const int MostPiles = 200, GoldInPile = 12;

    [Required] public SceneObject bagObject = null!, orbGlow = null!, Coins = null!;
    [Required] public ParticleSystem coinParticle = null!;
    [Required] public CombatLootGraphic clg = null!;

    InventoryItem? ip;
    bool floatToHud;
    float speed, age, flight;

    public static LootRarities RarityOf(InventoryItem item)
    {
        if (item.ItemPattern is { } gem) return QualityToLootRarity(gem.Quality);
        return Enum.TryParse<LootRarities>(item.RarityText(), out var rarity) ? rarity : LootRarities.Common;
    }

    public static LootRarities QualityToLootRarity(byte quality) =>
        quality is >= 6 and <= 10 ? (LootRarities)(quality - 4) : LootRarities.Common;

    /// <summary>Plays the sound of the rarest item.</summary>
    public static void PlayDropSound(IEnumerable<InventoryItem> items) =>
        AudioManager.PlayFirst($"SFX_Loot_Drop_{items.Select(RarityOf).DefaultIfEmpty().Max()}", "SFX_Loot_Drop");

    /// <summary>Drops an item where a monster died.</summary>
    public static void SpawnLootDrop(InventoryItem item, Vector3 place) => Spawn(place)?.SetItem(item);

    /// <summary>Drops gold in piles.</summary>
    public static void SpawnGoldDrop(int gold, Vector3 place)
    {
        AudioManager.Play("SFX_Loot_Gold");
        for (int piles = Math.Clamp(gold / GoldInPile, 1, MostPiles); piles > 0; piles--) Spawn(place)?.SetCoin();
    }

    static CombatLootDrop? Spawn(Vector3 place)
    {
        if (Library.Load<Template>("CombatLootDrop")?.Instantiate(Landmarks.Entities.Transform) is not { } made) return null;
        made.Transform.WorldPosition = place with { Z = Entity.mainPlayer?.eGO.OrNull()?.Transform.WorldPosition.Z ?? place.Z };
        return made.Get<CombatLootDrop>();
    }

    protected override void OnCreated() => RandomizeMovement();

    public void RandomizeMovement() => speed = (Random.Shared.Next(2) == 0 ? -1 : 1) * (2 + Random.Shared.NextSingle() * 8);

    public void SetItem(InventoryItem ir)
    {
        ip = ir;
        bagObject.IsActive = true;
        clg.Show(RarityOf(ir));
        Object.Get<CombatLootHoverInfo>()?.Show(ir);
    }

    public void SetCoin() => Coins.IsActive = true;

    protected override void OnUpdate()
    {
        age += Clock.Delta;
        if (ip == null) MoveCoins();
        else MoveBag();
    }

    void MoveBag()
    {
        if (age < SlideTime) Transform.Position += new Vector3(speed * Clock.Delta, 0, 0);
        if (age >= ItemRest) giveThing();
        if (!floatToHud) return;
        if (Landmarks.InventoryButton is { } target) Pull(target.Transform.WorldPosition, ItemPull);
        if ((flight += Clock.Delta) >= FlightTime) Object.Destroy();
    }

    void Pull(Vector3 to, float pull)
    {
        var from = Transform.WorldPosition;
        Transform.WorldPosition = Vector3.Lerp(from, to with { Z = from.Z }, MathF.Min(1, Clock.Delta * pull));
    }

    /// <summary>They jump out, come to rest on the ground and then fly to the player.</summary>
    void MoveCoins()
    {
        bool flies = age >= CoinRest;
        var player = flies ? Entity.mainPlayer?.eGO.OrNull()?.Transform : null;
        var to = player == null ? default : coinParticle.Transform.ToLocal(player.WorldPosition.AsVector2());
        foreach (ref var coin in coinParticle.Particles)
        {
            if (flies) coin.Position = Vector2.Lerp(coin.Position, to, MathF.Min(1, Clock.Delta * CoinPull));
            else if (coin.Position.Y <= 0 && coin.Velocity.Y < 0)
            {
                coin.Position.Y = 0;
                coin.Velocity *= new Vector2(Bounce, -Bounce);
            }
        }
        if (flies && (flight += Clock.Delta * 2) >= FlightTime) Object.Destroy();
    }

    /// <summary>The item lies in the loot bag already; this shows it going there.</summary>
    public void giveThing()
    {
        if (floatToHud || ip == null) return;
        floatToHud = true;
        bagObject.IsActive = false;
        Object.Get<CombatLootHoverInfo>()?.Leave();
        Object.Get<Collider>()!.Enabled = false;       // the pointer no longer finds it
        orbGlow.IsActive = true;
    }

    /// <summary>Shows the loot bag. What a quest wants may have gone to the player's own things at once.</summary>
    public void ClickedLoot()
    {
        giveThing();
        if (ip != null && Loot.Bag.Find(ip.ID, ip.LootID) == null) UINotify.Show($"{ip.Name} is among your things already.", 3);
        else Loot.Opened.Raise();
    }

    void IWorldPress.OnWorldPress(Vector2 world)
    {
        if (ip != null) ClickedLoot();
    }
}
