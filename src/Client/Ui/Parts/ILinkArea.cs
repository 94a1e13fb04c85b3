using System.Numerics;

namespace Everglow.Ui;

/// <summary>A text in which only some words can be clicked.</summary>
public interface ILinkArea
{
    bool HasLinkAt(Vector2 screen);
}
