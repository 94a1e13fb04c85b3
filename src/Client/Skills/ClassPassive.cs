namespace Everglow.Skills;

/// <summary>A passive skill of a class.</summary>
public sealed class ClassPassive
{
    public int id;
    public string? nam;
    public string? desc;
    public string? icon;
    public int rank;
}
