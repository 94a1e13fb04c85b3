using System.Numerics;
using Everglow.Engine.Graphics;

namespace Everglow.World;

/// <summary>Draws the lights of the present room over the picture of the world, wherever screen effects are drawn.</summary>
[LooksOnly]
public sealed class FakeLightProbesManager : Component
{
    public const int MaxProbes = 16;

    static FakeLightProbesManager? current;

    readonly List<FakeLightProbe> probes = [];
    readonly Material material = new() { Shader = "Screen/FakeLights" };
    readonly Vector4[] positionRadius = new Vector4[MaxProbes], colorIntensity = new Vector4[MaxProbes];
    readonly Vector4[] rotationFalloff = new Vector4[MaxProbes], center = new Vector4[MaxProbes];
    int probeCount;
    bool isStale, isSuppressed;

    /// <summary>Cameras that see one of these layers show the lights.</summary>
    /// <remarks>Others dye clothes or show films, at the same coordinates as the world.</remarks>
    public uint affectedLayers = ~Layers.Mask("Compositor", "RenderTextures", "Cutscene");

    public static FakeLightProbesManager? Instance => current.OrNull();

    protected override void OnEnabled()
    {
        current = this;
        probes.Clear();
        Scenes.All(probes);
        probes.RemoveAll(static probe => !probe.Enabled);
        isStale = true;
        Hear(Camera.AfterDraw, Light);
    }

    protected override void OnDisabled()
    {
        if (current == this) current = null;
    }

    internal void Add(FakeLightProbe probe)
    {
        probes.Add(probe);
        isStale = true;
    }

    internal void Remove(FakeLightProbe probe)
    {
        probes.Remove(probe);
        isStale = true;
    }

    /// <summary>Puts all lights out, or back on, without touching them.</summary>
    [Bindable] public void SetSuppressed(bool suppressed) => isSuppressed = suppressed;

    void Light(Camera camera)
    {
        if (isSuppressed || !camera.PostEffects || camera.IsCovered || camera.IsStacked || (camera.Mask & affectedLayers) == 0) return;
        // A room switches all its lights on in one frame.
        if (isStale) Refresh();
        if (probeCount > 0) camera.Cover(material);
    }

    void Refresh()
    {
        isStale = false;
        probeCount = Math.Min(probes.Count, MaxProbes);
        if (probes.Count > MaxProbes)
            Log.Warning($"FakeLightProbesManager: more than {MaxProbes} active probes found — the rest are being ignored.");
        for (int i = 0; i < probeCount; i++)
        {
            var probe = probes[i];
            var at = probe.Transform.WorldPosition;
            positionRadius[i] = new(at.X, at.Y, probe.radius.X, probe.radius.Y);
            colorIntensity[i] = new(probe.color.R, probe.color.G, probe.color.B, probe.intensity);
            float multiplies = probe.blendMode == FakeLightProbe.BlendMode.Multiply ? 1 : 0;
            rotationFalloff[i] = new((probe.Transform.WorldTurn + probe.rotation) * Num.Radians, probe.falloff, multiplies, 0);
            center[i] = new(FakeFalloff.ToOrigin(probe.falloffOrigin), 0, 0);
        }
        material.Set("_FakeLightProbePositionRadius", positionRadius);
        material.Set("_FakeLightProbeColorIntensity", colorIntensity);
        material.Set("_FakeLightProbeRotationFalloff", rotationFalloff);
        material.Set("_FakeLightProbeCenter", center);
        material.Set("_FakeLightProbeCount", probeCount);
    }
}
