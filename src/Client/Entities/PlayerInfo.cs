using Newtonsoft.Json;

namespace Everglow.Entities;

/// <summary>What the account stores about the signed-in character.</summary>
public sealed class PlayerInfo
{
    /// <summary>Raised when gold, another balance or the experience has changed.</summary>
    public static Signal MoneyUpdated { get; } = new();

    public int CharID;
    public int ClassID;
    public int ClassPoints;
    public int iUpg;
    public string? Email;
    public bool IsGuest;
    public int intHits;
    public DateTime dateCreated;
    public bool PermaMute;
    public int ActivationFlag;
    public int ExpToLevel;
    public int Age;
    public bool Buyer;
    [JsonProperty] public int Gold { get; private set; }
    [JsonProperty] public int Coins { get; private set; }
    [JsonProperty] public int Dust { get; private set; }
    public int Exp;
    public int PL;
    public int OH;
    public int Vyn;
    public string? HouseInfo;
    public int BankSlots;
    public int BagSlots;
    public int HouseSlots;
    public int EquippedHouseItemID = -1;
    public Dictionary<string, int>? achievements;
    public List<int>? ownedPortraitFrames;
    public Guild? guild;
    public string? Title;

    public void SetGold(int amount)
    {
        Gold = amount;
        MoneyUpdated.Raise();
    }

    public void SetCoins(int amount)
    {
        Coins = amount;
        MoneyUpdated.Raise();
    }

    public void SetDust(int amount)
    {
        Dust = amount;
        MoneyUpdated.Raise();
    }

    /// <summary>Takes a price; a negative one is money that the player gets.</summary>
    /// <param name="inCoins">In the premium currency instead of gold.</param>
    public void Pay(int cost, bool inCoins)
    {
        if (inCoins) SetCoins(Coins - cost);
        else SetGold(Gold - cost);
    }

    public bool hasMoney(Item item) => item.Coins ? Coins >= item.Cost : Gold >= item.Cost;

    /// <summary>Whether one of the 32 steps of an achievement is done.</summary>
    public bool hasAchievement(string name, int index) =>
        index is >= 0 and < 32 && (achievements?.GetValueOrDefault(name) >> index & 1) == 1;

    public static void RaiseMoneyUpdated() => MoneyUpdated.Raise();
}
