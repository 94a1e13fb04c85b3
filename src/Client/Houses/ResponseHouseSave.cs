using Everglow.World;

namespace Everglow.Houses;

/// <summary>Stores the furniture of one room, or "[]" for the room "*", which empties the whole house.</summary>
public sealed class RequestHouseSave(int houseID, string cell, string data) : Request<ResponseHouseSave>("housesave", houseID, cell, data);

public sealed class ResponseHouseSave : Response
{
    public bool success;
    public string? reason;
    /// <summary>The whole house as it is now, for guests.</summary>
    public mapHouseData? houseData;

    public ResponseHouseSave() => Cmd = "houseSave";

    /// <summary>Whoever has asked hears it.</summary>
    public override void Execute()
    {
        if (houseData != null) HouseItemManager.Refurnish(houseData);
    }
}
