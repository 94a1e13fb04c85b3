using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Silk.NET.OpenGL;

namespace Everglow.Engine.Graphics;

/// <summary>Collects everything that is drawn, in order, and sends it to the GPU in as few batches as possible.</summary>
public sealed unsafe class Painter
{
    internal const int TextureUnits = 8;
    const int MostQuads = 4096, HalfQuads = MostQuads * 4;

    /// <summary>A vertex as the GPU reads it.</summary>
    [StructLayout(LayoutKind.Sequential)]
    struct Corner
    {
        public float X, Y, U, V;
        public uint Color, Unit;
    }

    static Painter? current;
    static readonly Painter Idle = new(null);

    readonly GL? gl;
    readonly Texture?[] textures = new Texture?[TextureUnits];
    readonly ClipStack clips = new();
    readonly uint vertexArray, buffer, indices;
    float pixelsPerUnit;
    Corner* room;
    Texture? lastTexture;
    uint lastUnit;
    readonly nint[] lastUse = new nint[2];
    int quads, ring, half, textureCount, maskDepth;
    Material? material;
    MaterialValues? overrides;
    Matrix3x2 view = Matrix3x2.Identity;
    uint framebuffer;
    Blend blend = (Blend)(-1);

    /// <summary>The painter of the current context; without one it accepts everything and draws nothing.</summary>
    internal static Painter Current => GlContext.Current == null ? Idle : current ??= new(GlContext.Current.Gl);

    /// <summary>The painter, if it may have quads that are not sent yet.</summary>
    internal static Painter? Pending => current is { quads: > 0 } ? current : null;

    /// <summary>Sends the collected quads if they show a texture that is about to change.</summary>
    internal static void BeforeChange(Texture texture)
    {
        if (Pending is { } painter && Array.IndexOf(painter.textures, texture, 0, painter.textureCount) >= 0) painter.Flush();
    }

    /// <summary>How many textures a batch can have.</summary>
    /// <remarks>
    /// Where the processor draws, its driver reads all of them for every pixel, and compiles a shader, for 50 ms or more, for each new
    /// combination of their sizes and filters. A fight makes new ones all the time. So there it is one.
    /// </remarks>
    internal int MostTextures { get; set; } = TextureUnits;
    /// <summary>Batches sent since the last reset.</summary>
    internal int BatchCount { get; set; }
    /// <summary>Quads since the last reset; three vertices of a mesh count as one.</summary>
    internal int QuadCount { get; set; }

    /// <summary>The pixels that can be drawn to; null while nothing clips.</summary>
    internal Rect? Reach => clips.Pixels;
    /// <summary>The layers that the current camera draws.</summary>
    internal uint Layers { get; set; } = uint.MaxValue;
    /// <summary>Number of the current outermost stencil shape, so that it can be reused while it is still in the stencil buffer.</summary>
    internal int ShapeNumber { get; private set; }
    /// <summary>Gets a copy of each quad that is drawn; set to null by what cannot be copied.</summary>
    internal Drawing? Recorder { get; set; }

    /// <summary>Transforms the current drawing space to pixels of the image.</summary>
    public Matrix3x2 View { get; private set; } = Matrix3x2.Identity;

    Painter(GL? gl)
    {
        this.gl = gl;
        if (gl == null) return;
        if (GlContext.Current is { IsSoftware: true }) MostTextures = 1;
        (vertexArray, buffer, indices) = (gl.GenVertexArray(), gl.GenBuffer(), gl.GenBuffer());
        gl.BindVertexArray(vertexArray);
        ushort[] corners = new ushort[MostQuads * 6];
        for (int i = 0, v = 0; i < corners.Length; i += 6, v += 4)
        {
            (corners[i], corners[i + 1], corners[i + 2]) = ((ushort)v, (ushort)(v + 1), (ushort)(v + 2));
            (corners[i + 3], corners[i + 4], corners[i + 5]) = ((ushort)v, (ushort)(v + 2), (ushort)(v + 3));
        }
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, indices);
        gl.BufferData<ushort>(BufferTargetARB.ElementArrayBuffer, corners, BufferUsageARB.StaticDraw);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
        uint stride = (uint)sizeof(Corner);
        for (uint i = 0; i < 4; i++) gl.EnableVertexAttribArray(i);
        gl.VertexAttribPointer(0, 2, VertexAttribPointerType.Float, false, stride, (void*)0);
        gl.VertexAttribPointer(1, 2, VertexAttribPointerType.Float, false, stride, (void*)8);
        gl.VertexAttribPointer(2, 4, VertexAttribPointerType.UnsignedByte, true, stride, (void*)16);
        gl.VertexAttribIPointer(3, 1, VertexAttribIType.UnsignedInt, stride, (void*)20);
        gl.BufferData(BufferTargetARB.ArrayBuffer, (nuint)(HalfQuads * 2 * 4 * sizeof(Corner)), null, BufferUsageARB.StreamDraw);
        gl.Enable(EnableCap.Blend);
    }

    /// <summary>Draws a rectangle with a part of a texture (0 to 1, y up).</summary>
    public void Quad(in Matrix3x2 place, Rect at, Texture texture, Rect uv, Color color) =>
        Quad(place, at, texture, uv, color.Packed);

    /// <summary>The same with a packed colour.</summary>
    public void Quad(in Matrix3x2 place, Rect at, Texture texture, Rect uv, uint color)
    {
        float area = MathF.Abs((place.M11 * place.M22 - place.M12 * place.M21) * at.Width * at.Height);
        if (ShowsWhole(texture, area, MathF.Abs(uv.Width * uv.Height))) texture.NeedsWhole();
        if (Recorder != null) Record(place, at, texture, uv, color);
        if (!Make(texture, out var to, out uint unit)) return;
        float left = at.X * place.M11 + place.M31, low = at.X * place.M12 + place.M32;
        float wideX = at.Width * place.M11, wideY = at.Width * place.M12;
        float x = left + at.Y * place.M21, y = low + at.Y * place.M22;
        float tallX = at.Height * place.M21, tallY = at.Height * place.M22;
        float right = uv.X + uv.Width, top = uv.Y + uv.Height;
        Put(to, x, y, uv.X, uv.Y, color, unit);
        Put(to + 1, x + wideX, y + wideY, right, uv.Y, color, unit);
        Put(to + 2, x + wideX + tallX, y + wideY + tallY, right, top, color, unit);
        Put(to + 3, x + tallX, y + tallY, uv.X, top, color, unit);
    }

    void Record(in Matrix3x2 place, Rect at, Texture texture, Rect uv, uint color)
    {
        float right = at.X + at.Width, top = at.Y + at.Height, uvRight = uv.X + uv.Width, uvTop = uv.Y + uv.Height;
        Recorder!.Add(material, overrides, texture, place,
        [
            new(at.X, at.Y, uv.X, uv.Y, color), new(right, at.Y, uvRight, uv.Y, color),
            new(right, top, uvRight, uvTop, color), new(at.X, top, uv.X, uvTop, color),
        ]);
    }

    /// <summary>Draws quads of four vertices each, in order around them.</summary>
    public void Quads(in Matrix3x2 place, ReadOnlySpan<Vertex> corners, Texture texture)
    {
        Recorder?.Add(material, overrides, texture, place, corners);
        bool isWhole = false;
        var (across, up, move) = (Vector128.Create(place.M11, place.M12, 0, 0), Vector128.Create(place.M21, place.M22, 0, 0),
            Vector128.Create(place.M31, place.M32, 0, 0));
        var isPlace = Vector128.Create(-1, -1, 0, 0).AsSingle();
        fixed (Vertex* all = corners)
            for (var from = all; from + 3 < all + corners.Length;)
            {
                if (!isWhole) isWhole = ShowsWhole(texture, AreaOf(place, from), PartOf(from));
                if (!Make(texture, out var to, out uint unit)) break;
                for (var end = from + 4; from < end; from++, to++)
                {
                    var corner = Vector128.Load((float*)from);          // x, y, u, v
                    var at = Vector128.Shuffle(corner, Vector128.Create(0, 0, 0, 0)) * across
                        + Vector128.Shuffle(corner, Vector128.Create(1, 1, 1, 1)) * up + move;
                    Vector128.ConditionalSelect(isPlace, at, corner).Store(&to->X);
                    (to->Color, to->Unit) = (from->Color, unit);
                }
            }
        if (isWhole) texture.NeedsWhole();
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static float AreaOf(in Matrix3x2 place, Vertex* it) => MathF.Abs((place.M11 * place.M22 - place.M12 * place.M21)
        * ((it[2].X - it[0].X) * (it[3].Y - it[1].Y) - (it[2].Y - it[0].Y) * (it[3].X - it[1].X))) / 2;

    /// <summary>The part of the texture that a quad shows.</summary>
    static float PartOf(Vertex* it) => MathF.Abs((it[2].U - it[0].U) * (it[3].V - it[1].V) - (it[2].V - it[0].V) * (it[3].U - it[1].U)) / 2;

    /// <summary>
    /// Whether half the texture's size would be too small for that area. With some reserve, so that it does not change back and forth.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    bool ShowsWhole(Texture texture, float area, float part) => area * pixelsPerUnit * 2 > part * texture.Area;

    /// <summary>Draws triangles; three vertex indices for each.</summary>
    public void Mesh(in Matrix3x2 place, ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> triangles, Texture texture)
    {
        Recorder = null;
        texture.NeedsWhole();
        for (int i = 0; i + 2 < triangles.Length; i += 3)
        {
            var (a, b, c) = (triangles[i], triangles[i + 1], triangles[i + 2]);
            int d = c;
            // Two triangles that share a side are one quad, and most meshes consist of such pairs.
            if (i + 5 < triangles.Length && triangles[i + 3] == a && triangles[i + 4] == c)
            {
                d = triangles[i + 5];
                i += 3;
            }
            if (!Make(texture, out var to, out uint unit)) return;
            Put(to, place, vertices[a], unit);
            Put(to + 1, place, vertices[b], unit);
            Put(to + 2, place, vertices[c], unit);
            Put(to + 3, place, vertices[d], unit);
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static void Put(Corner* to, in Matrix3x2 place, in Vertex from, uint unit) =>
        Put(to, from.X * place.M11 + from.Y * place.M21 + place.M31, from.X * place.M12 + from.Y * place.M22 + place.M32,
            from.U, from.V, from.Color, unit);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static void Put(Corner* to, float x, float y, float u, float v, uint color, uint unit)
    {
        (to->X, to->Y, to->U, to->V) = (x, y, u, v);
        (to->Color, to->Unit) = (color, unit);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    bool Make(Texture texture, out Corner* to, out uint unit)
    {
        if (texture != lastTexture || quads == MostQuads || room == null)
            if (!Prepare(texture))
            {
                to = null;
                unit = 0;
                return false;
            }
        to = room + quads++ * 4;
        unit = lastUnit;
        return true;
    }

    bool Prepare(Texture texture)
    {
        if (gl == null)
        {
            QuadCount++;
            return false;
        }
        if (clips.IsEmpty || texture.IsDead) return false;
        if (quads == MostQuads) Flush();
        if (texture != lastTexture)
        {
            int unit = Array.IndexOf(textures, texture, 0, textureCount);
            if (unit < 0)
            {
                if (textureCount == MostTextures) Flush();
                unit = textureCount++;
                textures[unit] = texture;
            }
            (lastTexture, lastUnit) = (texture, (uint)unit);
        }
        if (room == null) Map();
        return true;
    }

    // One buffer in two halves: one is filled while the GPU may still read the other, so the driver neither waits nor allocates.
    void Map()
    {
        gl!.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
        if (ring + MostQuads > (half + 1) * HalfQuads) ChangeHalf();
        const MapBufferAccessMask Access = MapBufferAccessMask.WriteBit | MapBufferAccessMask.UnsynchronizedBit
            | MapBufferAccessMask.InvalidateRangeBit | MapBufferAccessMask.FlushExplicitBit;
        int size = 4 * sizeof(Corner);
        room = (Corner*)gl.MapBufferRange(BufferTargetARB.ArrayBuffer, ring * size, (nuint)(MostQuads * size), Access);
        if (room == null) throw new InvalidOperationException("The graphics driver has no room for vertices.");
    }

    void ChangeHalf()
    {
        lastUse[half] = gl!.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None);
        half = 1 - half;
        ring = half * HalfQuads;
        if (lastUse[half] == 0) return;
        gl.ClientWaitSync(lastUse[half], SyncObjectMask.Bit, 1_000_000_000);
        gl.DeleteSync(lastUse[half]);
        lastUse[half] = 0;
    }

    /// <summary>Draws what follows with this material; null for plain textures.</summary>
    public void Use(Material? material) => Use(material, null);

    internal void Use(Material? material, MaterialValues? overrides)
    {
        if (material == this.material && overrides == this.overrides) return;
        Flush();
        (this.material, this.overrides) = (material, overrides);
    }

    /// <summary>Sends the collected quads if they use these parameters, which are about to change.</summary>
    internal static void BeforeChange(MaterialValues values)
    {
        if (Pending is { } painter && (painter.material?.Values == values || painter.overrides == values)) painter.Flush();
    }

    /// <summary>Clips what follows to an area, with edges that fade over some units; nested areas intersect.</summary>
    public void PushClip(in Matrix3x2 place, Rect area, Vector2 softness)
    {
        Recorder = null;
        Flush();
        clips.Push(place, area, softness, View);
        lastTexture = null;
    }

    public void PopClip()
    {
        Flush();
        clips.Pop();
        lastTexture = null;
    }

    /// <summary>
    /// Draws a stencil shape: everything until <see cref="UseShape"/> is invisible and only defines where later drawing appears.
    /// </summary>
    public void BeginShape()
    {
        Recorder = null;
        Flush();
        if (gl == null) return;
        if (maskDepth++ == 0)
        {
            ShapeNumber++;
            gl.Enable(EnableCap.StencilTest);
            gl.Disable(EnableCap.ScissorTest);
            gl.StencilMask(0xff);
            gl.ClearStencil(0);
            gl.Clear(ClearBufferMask.StencilBufferBit);
        }
        gl.ColorMask(false, false, false, false);
        gl.StencilFunc(StencilFunction.Equal, maskDepth - 1, 0xff);
        gl.StencilOp(StencilOp.Keep, StencilOp.Keep, StencilOp.Incr);
        Shader.CutsAlpha = true;
    }

    /// <summary>Uses an outermost shape again that has ended, if the stencil buffer still holds it.</summary>
    internal bool ResumeShape(int number)
    {
        if (gl == null || maskDepth > 0 || number != ShapeNumber) return false;
        Flush();
        maskDepth = 1;
        gl.Enable(EnableCap.StencilTest);
        return true;
    }

    /// <summary>Draws what follows only inside the stencil shape, or only outside.</summary>
    public void UseShape(bool inside = true)
    {
        Flush();
        if (gl == null) return;
        gl.ColorMask(true, true, true, true);
        gl.StencilFunc(inside ? StencilFunction.Equal : StencilFunction.Notequal, maskDepth, 0xff);
        gl.StencilOp(StencilOp.Keep, StencilOp.Keep, StencilOp.Keep);
        Shader.CutsAlpha = false;
    }

    /// <summary>Removes the last shape; the one around it applies again.</summary>
    public void EndShape()
    {
        Flush();
        if (gl == null || maskDepth == 0) return;
        Shader.CutsAlpha = false;
        gl.ColorMask(true, true, true, true);
        if (--maskDepth == 0)
        {
            gl.Disable(EnableCap.StencilTest);
            return;
        }
        // Clears the inner shape from the stencil buffer, so that the next one beside it starts clean.
        gl.ColorMask(false, false, false, false);
        gl.StencilFunc(StencilFunction.Less, maskDepth, 0xff);
        gl.StencilOp(StencilOp.Keep, StencilOp.Keep, StencilOp.Replace);
        var (oldMaterial, oldOverrides) = (material, overrides);
        Use(null);
        if (Matrix3x2.Invert(view, out var back)) Quad(back, new(-1, -1, 2, 2), Texture.White, new(0, 0, 1, 1), uint.MaxValue);
        Flush();                                   // or it is seen
        Use(oldMaterial, oldOverrides);
        gl.ColorMask(true, true, true, true);
        gl.StencilFunc(StencilFunction.Equal, maskDepth, 0xff);
        gl.StencilOp(StencilOp.Keep, StencilOp.Keep, StencilOp.Keep);
    }

    /// <summary>Starts drawing into a framebuffer, with a matrix from the world to -1..1.</summary>
    internal void Begin(uint framebuffer, int width, int height, in Matrix3x2 view)
    {
        Flush();
        clips.Clear();
        (this.framebuffer, this.view, maskDepth) = (framebuffer, view, 0);
        pixelsPerUnit = MathF.Abs(view.M11 * view.M22 - view.M12 * view.M21) * width * height / 4;
        View = view * new Matrix3x2(width / 2f, 0, 0, height / 2f, width / 2f, height / 2f);
        ShapeNumber++;
        if (gl == null) return;
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, framebuffer);
        gl.Viewport(0, 0, (uint)width, (uint)height);
        gl.Disable(EnableCap.ScissorTest);
        gl.Disable(EnableCap.StencilTest);
    }

    internal void Clear(Color color)
    {
        Flush();
        if (gl == null) return;
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, framebuffer);
        gl.Disable(EnableCap.ScissorTest);
        gl.ClearColor(color.R * color.A, color.G * color.A, color.B * color.A, color.A);
        gl.Clear(ClearBufferMask.ColorBufferBit);
    }

    /// <summary>Sends everything and unbinds the textures.</summary>
    internal void End()
    {
        Flush();
        (material, overrides) = (null, null);
        clips.Clear();
    }

    internal void Flush()
    {
        if (quads > 0) Send();
        if (textureCount == 0) return;
        Array.Clear(textures, 0, textureCount);
        (textureCount, lastTexture) = (0, null);
    }

    void Send()
    {
        int count = quads;
        quads = 0;
        gl!.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
        gl.FlushMappedBufferRange(BufferTargetARB.ArrayBuffer, 0, (nuint)(count * 4 * sizeof(Corner)));
        gl.UnmapBuffer(BufferTargetARB.ArrayBuffer);
        room = null;
        var shader = material == null ? Shader.Default : Shader.Find(material.Shader);
        shader.Use(gl, textureCount, clips, view, material?.Values, overrides);
        for (int i = 0; i < textureCount; i++)
        {
            uint id = material == null ? textures[i]!.IdAsSeen(gl) : textures[i]!.Id(gl);
            gl.ActiveTexture(TextureUnit.Texture0 + i);
            gl.BindTexture(TextureTarget.Texture2D, id);
        }
        clips.Apply(gl);
        SetBlend(shader is { Keeps: true, IsBroken: false } ? Blend.Keep : material?.Blend ?? Blend.Normal);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, framebuffer);
        gl.BindVertexArray(vertexArray);
        gl.DrawElementsBaseVertex(PrimitiveType.Triangles, (uint)count * 6, DrawElementsType.UnsignedShort, (void*)0, ring * 4);
        ring += count;
        QuadCount += count;
        BatchCount++;
    }

    void SetBlend(Blend mode)
    {
        if (blend == mode) return;
        blend = mode;
        var (from, to) = mode switch
        {
            Blend.Add => (BlendingFactor.One, BlendingFactor.One),
            Blend.Multiply => (BlendingFactor.DstColor, BlendingFactor.OneMinusSrcAlpha),
            Blend.Screen => (BlendingFactor.One, BlendingFactor.OneMinusSrcColor),
            Blend.Keep => (BlendingFactor.One, BlendingFactor.Src1Color),
            Blend.Replace => (BlendingFactor.One, BlendingFactor.Zero),
            _ => (BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha),
        };
        gl!.BlendFunc(from, to);
    }
}
