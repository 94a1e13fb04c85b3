using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;
using Silk.NET.OpenGL;

namespace Everglow.Engine.Graphics;

/// <summary>One compiled variant of a shader.</summary>
sealed class ShaderProgram
{
    const string VertexSource = """
        #version 330 core
        layout(location = 0) in vec2 inPlace;
        layout(location = 1) in vec2 inUv;
        layout(location = 2) in vec4 inTint;
        layout(location = 3) in uint inUnit;
        uniform vec4 viewTurn;
        uniform vec2 viewPlace;
        out vec2 uv;
        out vec4 tint;
        out vec2 place;
        flat out int unit;
        void main()
        {
            uv = inUv;
            tint = inTint;
            place = inPlace;
            unit = int(inUnit);
            gl_Position = vec4(inPlace.x * viewTurn.xy + inPlace.y * viewTurn.zw + viewPlace, 0.0, 1.0);
        }
        """;

    const string ClipSource = """
        uniform int clipCount;
        uniform vec4 clips[8];
        float inClips()
        {
            float share = 1.0;
            for (int i = 0; i < clipCount; i++)
            {
                vec4 a = clips[i * 2], b = clips[i * 2 + 1];
                vec2 at = abs(vec2(dot(a.xyz, vec3(place, 1.0)), dot(b.xyz, vec3(place, 1.0))));
                vec2 near = clamp((1.0 - at) / vec2(a.w, b.w), 0.0, 1.0);
                share *= near.x * near.y;
            }
            return share;
        }
        """;

    readonly IReadOnlyList<ShaderValue> values;

    public uint Id { get; }
    public int ViewTurn { get; }
    public int ViewPlace { get; }
    public int Time { get; }
    public int ClipCount { get; }
    public int Clips { get; }
    public int[] Places { get; }
    readonly UniformType[] types;

    public ShaderProgram(GL gl, string source, IReadOnlyList<ShaderValue> values, int units, bool clips, bool cutsAlpha)
    {
        this.values = values;
        uint vertex = Compile(gl, ShaderType.VertexShader, VertexSource);
        uint fragment = Compile(gl, ShaderType.FragmentShader, Fragment(source, units, clips, cutsAlpha));
        Id = gl.CreateProgram();
        gl.AttachShader(Id, vertex);
        gl.AttachShader(Id, fragment);
        gl.LinkProgram(Id);
        gl.DetachShader(Id, vertex);
        gl.DetachShader(Id, fragment);
        gl.DeleteShader(vertex);
        gl.DeleteShader(fragment);
        if (gl.GetProgram(Id, ProgramPropertyARB.LinkStatus) == 0)
        {
            string fault = gl.GetProgramInfoLog(Id);
            gl.DeleteProgram(Id);
            throw new FormatException(fault.Trim());
        }
        gl.UseProgram(Id);
        for (int i = 0; i < units; i++) gl.Uniform1(gl.GetUniformLocation(Id, $"picture{i}"), i);
        ViewTurn = gl.GetUniformLocation(Id, "viewTurn");
        ViewPlace = gl.GetUniformLocation(Id, "viewPlace");
        Time = gl.GetUniformLocation(Id, "time");
        ClipCount = gl.GetUniformLocation(Id, "clipCount");
        Clips = gl.GetUniformLocation(Id, "clips");
        Places = new int[values.Count];
        types = new UniformType[values.Count];
        for (int i = 0; i < values.Count; i++) Places[i] = gl.GetUniformLocation(Id, values[i].Name);
        int count = gl.GetProgram(Id, ProgramPropertyARB.ActiveUniforms);
        for (uint i = 0; i < count; i++)
        {
            string name = gl.GetActiveUniform(Id, i, out _, out var type);
            for (int v = 0; v < values.Count; v++)
                if (name == values[v].Name || name == values[v].Name + "[0]") types[v] = type;
        }
    }

    static string Fragment(string source, int units, bool clips, bool cutsAlpha)
    {
        bool keeps = Shader.KeepsShare(source);
        var text =
            new StringBuilder("#version 330 core\nin vec2 uv;\nin vec4 tint;\nin vec2 place;\nflat in int unit;\nuniform float time;\n");
        text.Append(keeps ? "layout(location = 0, index = 0) out vec4 outColor;\nlayout(location = 0, index = 1) out vec4 outKept;\n"
            : "out vec4 outColor;\n");
        for (int i = 0; i < units; i++) text.Append($"uniform sampler2D picture{i};\n");
        text.Append("vec4 picture(vec2 at)\n{\n");
        for (int i = 1; i < units; i++) text.Append($"if (unit == {i}) return texture(picture{i}, at);\n");
        text.Append("return texture(picture0, at);\n}\nvec2 pictureSize()\n{\n");
        for (int i = 1; i < units; i++) text.Append($"if (unit == {i}) return vec2(textureSize(picture{i}, 0));\n");
        text.Append("return vec2(textureSize(picture0, 0));\n}\nvec4 texel(ivec2 at)\n{\n");
        for (int i = 1; i < units; i++) text.Append($"if (unit == {i}) return texelFetch(picture{i}, at, 0);\n");
        text.Append("return texelFetch(picture0, at, 0);\n}\n");
        if (clips) text.Append(ClipSource);
        text.Append("\n#line 1\n").Append(source).Append("\nvoid main()\n{\noutColor = paint()").Append(clips ? " * inClips();\n" : ";\n");
        if (keeps) text.Append("outKept = keep();\n");
        if (cutsAlpha) text.Append("if (outColor.a < 0.5) discard;\n");
        return text.Append("}\n").ToString();
    }

    static uint Compile(GL gl, ShaderType type, string source)
    {
        uint id = gl.CreateShader(type);
        gl.ShaderSource(id, source);
        gl.CompileShader(id);
        if (gl.GetShader(id, ShaderParameterName.CompileStatus) != 0) return id;
        string fault = gl.GetShaderInfoLog(id);
        gl.DeleteShader(id);
        throw new FormatException(fault.Trim());
    }

    /// <summary>Sets a uniform; textures take the next free unit.</summary>
    public void Set(GL gl, int index, int at, in MaterialValue value, in MaterialValue first, ref int unit)
    {
        var v = value.Vector;
        switch (types[index])
        {
            case UniformType.Sampler2D:
                uint id = (value.Texture is { IsDead: false } texture ? texture : Texture.White).Id(gl);
                gl.ActiveTexture(TextureUnit.Texture0 + unit);
                gl.BindTexture(TextureTarget.Texture2D, id);
                gl.Uniform1(at, unit++);
                break;
            case UniformType.Float:
                gl.Uniform1(at, v.X);
                break;
            case UniformType.Int or UniformType.Bool:
                gl.Uniform1(at, (int)v.X);
                break;
            case UniformType.FloatVec2:
                gl.Uniform2(at, v.X, v.Y);
                break;
            case UniformType.FloatVec3:
                gl.Uniform3(at, v.X, v.Y, v.Z);
                break;
            case UniformType.FloatVec4 when values[index].Kind == ShaderValueKind.Row:
                var row = value.Row ?? first.Row!;
                gl.Uniform4(at, (uint)Math.Min(row.Length, first.Row!.Length), MemoryMarshal.Cast<Vector4, float>(row.AsSpan()));
                break;
            case UniformType.FloatVec4:
                gl.Uniform4(at, v.X, v.Y, v.Z, v.W);
                break;
        }
    }
}
