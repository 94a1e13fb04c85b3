using System.ComponentModel;
using System.Text.Json;

namespace Everglow.Entities;

public sealed class ResponseMovement : Response
{
    public int PlayerID;
    public ComVector2? position;
    public ComVector2? direction;
    [DefaultValue(1f)] public float speed = 1f;

    public ResponseMovement() => Cmd = "movement";

    public override void Execute() => Entity.getPlayer(PlayerID)?.WalkVector(this);

    /// <summary>
    /// Reads the usual form straight from its bytes, because these messages come by the thousand; null for any other form.
    /// </summary>
    internal static ResponseMovement? Read(ReadOnlySpan<byte> message)
    {
        var reader = new Utf8JsonReader(message);
        var movement = new ResponseMovement();
        reader.Read();
        while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
        {
            bool isUsual = reader.ValueTextEquals("PlayerID"u8)
                ? reader.Read() && reader.TokenType == JsonTokenType.Number && reader.TryGetInt32(out movement.PlayerID)
                : reader.ValueTextEquals("position"u8) ? ReadPoint(ref reader, ref movement.position)
                : reader.ValueTextEquals("direction"u8) ? ReadPoint(ref reader, ref movement.direction)
                : reader.ValueTextEquals("speed"u8) ? ReadNumber(ref reader, ref movement.speed)
                : reader.ValueTextEquals("Cmd"u8) && reader.Read();
            if (!isUsual) return null;
        }
        return movement;
    }

    static bool ReadPoint(ref Utf8JsonReader reader, ref ComVector2? point)
    {
        if (!reader.Read() || reader.TokenType != JsonTokenType.StartObject) return false;
        point = new();
        while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
            if (!(reader.ValueTextEquals("x"u8) ? ReadNumber(ref reader, ref point.x)
                : reader.ValueTextEquals("y"u8) && ReadNumber(ref reader, ref point.y)))
                return false;
        return true;
    }

    static bool ReadNumber(ref Utf8JsonReader reader, ref float number) =>
        reader.Read() && reader.TokenType == JsonTokenType.Number && reader.TryGetSingle(out number);
}
