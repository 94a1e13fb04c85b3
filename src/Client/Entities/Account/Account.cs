/*
 * Holds the account part of a LoginData as plain fields, which Json.NET fills by name, so renaming
 * one leaves it unfilled; numbers missing from the answer stay 0.
 */
namespace Everglow.Entities;

/// <summary>The account as the sign-in describes it.</summary>
public sealed class Account
{
    public int userid;
    public int iAccess;
    public int iUpg;
    public int iAge;
    public int iLevel;
    public int mobileLevel;
    public int mobileGold;
    public int mobileExp;
    public int iUpgDays;
    public int bCCOnly;
    public int intHours;
    public int iEmailStatus;
    public int iGold;
    public int iCoins;
    public string? sToken;
    public string? strEmail;
    public string? strCountryCode;
    public string? unm;
    public string? dUpgExp;
    public string? dCreated;
    /// <summary>
    /// Stays null, not empty, when the answer has no such list, so check before looping.
    /// </summary>
    public List<ComUserData>? chars;
}
