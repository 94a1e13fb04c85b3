namespace Everglow.Start;

// Signing in, the player's own values and looks.

public sealed class RequestLogin(string unm, string sToken) : Request("Login", SKEY, unm, sToken);
public sealed class RequestFirstJoin() : Request("firstJoin", new List<string>());
public sealed class RequestLoadUser() : Request("LoadUser", new List<string>());

public sealed class RequestChangeColor(int skin, int eye, int hair, int armorBase, int trim, int accessory, int hairId)
    : Request("changeColor", skin, eye, hair, armorBase, trim, accessory, hairId);

public sealed class RequestGenderSwap() : Request("genderSwap");
public sealed class RequestGetClassSkills(int ID) : Request("getClassSkills", ID);
public sealed class RequestGetPlayerTitles() : Request("getPlayerTitles");
public sealed class RequestSavePlayerTitle(string title) : Request("savePlayerTitle", title);
public sealed class RequestSavePortrait(int frameId) : Request("savePortrait", frameId);
public sealed class RequestSavePrefs(string name, bool value) : Request("savePrefs", name, value ? "True" : "False");
public sealed class RequestSaveCustomization(List<string> p) : Request("SaveCustom", p);
public sealed class RequestGetDailyRewards() : Request("getDailyRewards", new List<string>());
public sealed class RequestClaimDailyReward() : Request("claimDailyReward", new List<string>());
