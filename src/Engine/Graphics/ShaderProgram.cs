using System.Numerics;
using System.Runtime.InteropServices;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Silk.NET.OpenGL;

namespace Everglow.Engine.Graphics;

/// <summary>A shader ready to draw. Files give the fragment part; the rest is the same for all.</summary>
sealed class ShaderProgram
{
    const string VertexPart = """
        #version 330 core
        layout(location=0) in vec2 aPos; layout(location=1) in vec2 aUv; layout(location=2) in vec4 aColor; layout(location=3) in uint aSlot;
        uniform vec4 uView; uniform vec2 uViewTurn;
        out vec2 vUv; out vec4 vColor; out vec2 vPos; flat out uint vSlot;
        void main() {
            vUv = aUv; vColor = aColor; vPos = aPos; vSlot = aSlot;
            vec2 p = aPos - uView.xy;
            gl_Position = vec4(vec2(p.x * uViewTurn.x + p.y * uViewTurn.y, p.y * uViewTurn.x - p.x * uViewTurn.y) * uView.zw, 0, 1);
        }
        """;

    /// <summary>What every shader file may use: the picture, the colour, the clip and the time.</summary>
    const string Prelude = """
        #version 330 core
        in vec2 vUv; in vec4 vColor; in vec2 vPos; flat in uint vSlot; out vec4 oColor;
        uniform sampler2D uTex0, uTex1, uTex2, uTex3;
        uniform vec4 uClip; uniform vec2 uSoft; uniform float uTime; uniform vec2 uPoint;
        float clip() {
            vec2 near = vPos - uClip.xy, far = uClip.zw - vPos;
            vec2 edge = clamp(min(near, far) / max(uSoft, vec2(1e-6)), 0.0, 1.0);
            return edge.x * edge.y;
        }
        #if SLOTS == 1
        vec4 picture(vec2 uv) { return texture(uTex0, uv); }
        #elif SLOTS == 2
        vec4 picture(vec2 uv) { return vSlot == 0u ? texture(uTex0, uv) : texture(uTex1, uv); }
        #else
        vec4 picture(vec2 uv) {
            if (vSlot == 0u) return texture(uTex0, uv);
            if (vSlot == 1u) return texture(uTex1, uv);
            return vSlot == 2u ? texture(uTex2, uv) : texture(uTex3, uv);
        }
        #endif

        """;

    const string Plain = "void main() { oColor = picture(vUv) * vColor * clip(); }";

    static readonly Dictionary<string, ShaderProgram?> Known = new(StringComparer.OrdinalIgnoreCase);
    static readonly ShaderProgram?[] Defaults = new ShaderProgram?[5];
    static readonly string[] Samplers = ["uTex0", "uTex1", "uTex2", "uTex3", "uExtra0", "uExtra1", "uExtra2", "uExtra3"];

    readonly GL gl;
    readonly Dictionary<string, int> places = [];
    public readonly int View, ViewTurn, Clip, Soft, Time, Point;

    ShaderProgram(GL gl, string fragment, int slots)
    {
        this.gl = gl;
        uint vertexPart = Compile(ShaderType.VertexShader, VertexPart);
        uint fragmentPart = Compile(ShaderType.FragmentShader, Prelude.Replace("#version 330 core", $"#version 330 core\n#define SLOTS {slots}") + "#line 1\n" + fragment);
        Id = gl.CreateProgram();
        gl.AttachShader(Id, vertexPart);
        gl.AttachShader(Id, fragmentPart);
        gl.LinkProgram(Id);
        gl.DeleteShader(vertexPart);
        gl.DeleteShader(fragmentPart);
        if (gl.GetProgram(Id, ProgramPropertyARB.LinkStatus) == 0) throw new FormatException(gl.GetProgramInfoLog(Id));
        gl.UseProgram(Id);
        for (int i = 0; i < Samplers.Length; i++) gl.Uniform1(Place(Samplers[i]), i);
        (View, ViewTurn, Clip, Soft, Time, Point) = (Place("uView"), Place("uViewTurn"), Place("uClip"), Place("uSoft"), Place("uTime"), Place("uPoint"));
    }

    public uint Id { get; }

    uint Compile(ShaderType type, string source)
    {
        uint id = gl.CreateShader(type);
        gl.ShaderSource(id, source);
        gl.CompileShader(id);
        return gl.GetShader(id, ShaderParameterName.CompileStatus) != 0 ? id : throw new FormatException(gl.GetShaderInfoLog(id).Trim());
    }

    public int Place(string name)
    {
        if (!places.TryGetValue(name, out int place)) places[name] = place = gl.GetUniformLocation(Id, name);
        return place;
    }

    /// <summary>The plain shader for that many pictures in one batch.</summary>
    public static ShaderProgram Default(GL gl, int slots)
    {
        slots = slots > 2 ? 4 : slots;
        return Defaults[slots] ??= new(gl, Plain, slots);
    }

    /// <summary>The shader of a name; a missing or broken one is logged once and the plain one drawn.</summary>
    public static ShaderProgram Find(GL gl, string name)
    {
        if (Known.TryGetValue(name, out var program)) return program ?? Default(gl, 1);
        try
        {
            using var file = Library.Open($"Shaders/{name}.glsl") ?? throw new FormatException("there is no such file in Shaders");
            using var reader = new StreamReader(file);
            program = new(gl, reader.ReadToEnd(), 1);
        }
        catch (FormatException error) when (name != "Default") { Log.Error($"shader '{name}' is left out: {error.Message}"); }
        catch (FormatException) { }
        Known[name] = program;
        return program ?? Default(gl, 1);
    }

    /// <summary>Hands over a material's value; extra pictures take the units after the first four.</summary>
    public void Set(string name, in MaterialValue value, ref int unit)
    {
        int place = Place(name);
        if (place < 0) return;
        if (value.Texture != null)
        {
            int at = unit++;
            gl.ActiveTexture(TextureUnit.Texture0 + at);
            gl.BindTexture(TextureTarget.Texture2D, value.Texture.Id);
            gl.Uniform1(place, at);
        }
        else if (value.Many != null) gl.Uniform4(place, (uint)value.Many.Length, MemoryMarshal.Cast<Vector4, float>(value.Many));
        else if (value.Size == 1) gl.Uniform1(place, value.Number.X);
        else gl.Uniform4(place, value.Number.X, value.Number.Y, value.Number.Z, value.Number.W);
    }
}
