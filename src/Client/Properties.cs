using System.Runtime.CompilerServices;

[assembly: InternalsVisibleTo("Client.Tests")]
[assembly: ClipMarks("HitEvent", "ShowSpellGraphic", "AnimationInterruptable", "deathFade")]
