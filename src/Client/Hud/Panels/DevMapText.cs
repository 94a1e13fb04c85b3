using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Hud;

/// <summary>Tells staff how many players are in the map; in developer mode also the ids of the place.</summary>
public sealed class DevMapText : Component
{
    [Required] public TextLabel textBox = null!;

    /// <summary>A map brings hundreds of players in one frame, who are counted once.</summary>
    bool isStale;

    protected override void OnEnabled()
    {
        Hear(DevMode.Changed, Renew);
        Hear(Area.OnChangeAreaEnd, Renew);
        Hear(MapCell.OnChangeCellEnd, Renew);
        Hear(Area.OnEntityAdded, _ => Renew());
        Hear(Area.OnEntityRemoved, _ => Renew());
        UpdateText();
    }

    void Renew() => isStale = true;

    protected override void OnLateUpdate()
    {
        if (isStale) UpdateText();
    }

    void UpdateText()
    {
        isStale = false;
        if (Area.currentArea is not { } area) return;
        int count = area.allEntities.Count(static it => it is Player);
        string name = Area.isHouse ? $"{PlayerNames.Plain(Area.HouseOwnerName)}'s House" : area.DisplayName + CopyOf(area);
        if (DevMode.IsOn && Entity.mainPlayer is { } player) name += $" ({player.Frame})";
        string bundle = Area.areaData?.Bundle?.ID.ToString() ?? "N/A";
        string ids = DevMode.IsOn ? $" <color=#FFBE00>Map ID {area.ID}</color> <color=#FF9400>BID {bundle}</color>" : "";
        textBox.Text = $"{count} {(count == 1 ? "player" : "players")} in <color=#FFE200>{name}</color>{ids}";
        if (Object.GetBelow<WebEditButton>(true) is { } page) page.AddParam = $"?ID={area.ID}";
    }

    /// <summary>Which copy of its map it is, such as "-2": colleagues may be in another one.</summary>
    static string CopyOf(Area area)
    {
        string map = area.mapName ?? "", copy = area.Name ?? "";
        return copy.StartsWith(map + "-", StringComparison.OrdinalIgnoreCase) ? copy[map.Length..] : "";
    }
}
