using System.Collections.Concurrent;
using System.Numerics;
using System.Runtime.InteropServices;
using System.Text.RegularExpressions;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Silk.NET.OpenGL;

namespace Everglow.Engine.Graphics;

/// <summary>
/// A fragment shader: a GLSL file with a function paint(), which may use uv, tint, place, time, picture(uv),
/// pictureSize() and texel(place). Its uniforms that begin with "_" are the parameters of a material. A second function
/// keep() returns the share of the colour below that stays.
/// </summary>
sealed partial class Shader
{
    public const string DefaultName = "Sprites/Default";
    const string DefaultSource =
        "uniform vec4 _Color = vec4(1.0);\nvec4 paint() { return picture(uv) * tint * vec4(_Color.rgb * _Color.a, _Color.a); }";

    static readonly ConcurrentDictionary<string, Shader> Known = new(StringComparer.OrdinalIgnoreCase);
    public static readonly Shader Default = new(DefaultName, DefaultSource);

    readonly string name, source;
    readonly MaterialValue[] firstValues;
    readonly Dictionary<int, ShaderProgram?> programs = [];

    /// <summary>Whether transparent pixels are discarded, so that a stencil shape has the outline of its texture.</summary>
    public static bool CutsAlpha { get; set; }

    public IReadOnlyList<ShaderValue> Values { get; }
    /// <summary>Whether it has a keep() function.</summary>
    public bool Keeps { get; }

    /// <summary>Whether it did not compile and the default shader is drawn instead.</summary>
    public bool IsBroken { get; private set; }

    public static bool KeepsShare(string source) => source.Contains("vec4 keep()");

    Shader(string name, string source)
    {
        (this.name, this.source) = (name, source);
        var values = new List<ShaderValue>();
        var first = new List<MaterialValue>();
        foreach (Match match in Uniform().Matches(source))
        {
            string valueName = match.Groups["name"].Value, type = match.Groups["type"].Value;
            var kind = type.StartsWith("sampler") ? ShaderValueKind.Texture : match.Groups["row"].Success ? ShaderValueKind.Row
                : !type.StartsWith("vec") ? ShaderValueKind.Number : valueName.EndsWith("Color") ? ShaderValueKind.Color
                : ShaderValueKind.Vector;
            values.Add(new(valueName, kind));
            first.Add(new(First(match.Groups["first"].Value),
                kind == ShaderValueKind.Row ? new Vector4[int.Parse(match.Groups["row"].Value)] : null));
        }
        (Values, firstValues, Keeps) = (values, [.. first], KeepsShare(source));
    }

    static Vector4 First(string text)
    {
        var numbers = Number().Matches(text.StartsWith("vec") ? text[4..] : text);
        float At(int i) => numbers.Count == 0 ? 0 : float.Parse(numbers[Math.Min(i, numbers.Count - 1)].Value);
        return new(At(0), At(1), At(2), At(3));
    }

    [GeneratedRegex(@"^\s*uniform\s+(?<type>\w+)\s+(?<name>_\w+)\s*(\[\s*(?<row>\d+)\s*\])?\s*(=\s*(?<first>[^;]+))?;",
        RegexOptions.Multiline)]
    private static partial Regex Uniform();

    [GeneratedRegex("^#include \"(.+)\"", RegexOptions.Multiline)]
    private static partial Regex Include();

    [GeneratedRegex(@"-?\d+(\.\d*)?|-?\.\d+")]
    private static partial Regex Number();

    /// <summary>The shader of that name; if there is none, the default one and one line in the log.</summary>
    public static Shader Find(string name)
    {
        if (Known.TryGetValue(name, out var shader)) return shader;
        if (name.Equals(DefaultName, StringComparison.OrdinalIgnoreCase)) return Default;
        if (Read(name) is { } source) return Known[name] = new(name, source);
        Log.Warning($"there is no shader '{name}'; pictures are drawn plainly");
        return Known[name] = Default;
    }

    /// <summary>Compiles a shader ahead of time; a large one would delay the frame that first uses it.</summary>
    public static void Prepare(string name)
    {
        var shader = Find(name);
        if (GlContext.Current is not { } context || shader.programs.ContainsKey(1)) return;
        using var use = context.Use();
        shader.programs[1] = shader.Build(context.Gl, 1, false);
    }

    static string? Read(string name)
    {
        using var file = Library.Open($"Shaders/{name}.glsl");
        if (file == null) return null;
        return Include().Replace(new StreamReader(file).ReadToEnd(), static match => Read(match.Groups[1].Value) ?? "");
    }

    public bool Has(string valueName)
    {
        for (int i = 0; i < Values.Count; i++)
            if (Values[i].Name == valueName) return true;
        return false;
    }

    public MaterialValue FirstValue(string valueName)
    {
        for (int i = 0; i < firstValues.Length; i++)
            if (Values[i].Name == valueName) return firstValues[i];
        return default;
    }

    /// <summary>Binds the cheapest variant that supports that many textures and clip areas.</summary>
    public void Use(GL gl, int pictures, ClipStack clips, in Matrix3x2 view, MaterialValues? material, MaterialValues? overrides)
    {
        int units = pictures <= 1 ? 1 : pictures <= 2 ? 2 : pictures <= 4 ? 4 : 8;
        int form = units | (clips.SoftCount > 0 ? 16 : 0) | (CutsAlpha ? 32 : 0);
        if (!programs.TryGetValue(form, out var program)) programs[form] = program = Build(gl, units, clips.SoftCount > 0);
        if (program == null)
        {
            IsBroken = true;
            Default.Use(gl, pictures, clips, view, null, null);
            return;
        }
        gl.UseProgram(program.Id);
        gl.Uniform4(program.ViewTurn, view.M11, view.M12, view.M21, view.M22);
        gl.Uniform2(program.ViewPlace, view.M31, view.M32);
        if (program.Time >= 0) gl.Uniform1(program.Time, Host.Current.Clock.Now);
        if (clips.SoftCount > 0)
        {
            gl.Uniform1(program.ClipCount, clips.SoftCount);
            gl.Uniform4(program.Clips, (uint)clips.Rows.Length, MemoryMarshal.Cast<Vector4, float>(clips.Rows));
        }
        int unit = Painter.TextureUnits;
        for (int i = 0; i < Values.Count; i++)
        {
            int at = program.Places[i];
            if (at < 0) continue;
            if (overrides == null || !overrides.TryGet(Values[i].Name, out var value))
                if (material == null || !material.TryGet(Values[i].Name, out value)) value = firstValues[i];
            program.Set(gl, i, at, value, firstValues[i], ref unit);
        }
    }

    ShaderProgram? Build(GL gl, int units, bool clips)
    {
        try { return new(gl, source, Values, units, clips, CutsAlpha); }
        catch (FormatException error) when (this != Default)
        {
            Log.Error($"shader '{name}' does not work here, pictures are drawn plainly: {error.Message}");
            return null;
        }
    }
}
