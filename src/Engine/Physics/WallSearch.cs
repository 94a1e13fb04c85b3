using nkast.Aether.Physics2D.Collision;
using nkast.Aether.Physics2D.Dynamics;
using Point = nkast.Aether.Physics2D.Common.Vector2;

namespace Everglow.Engine.Physics;

/// <summary>Finds the bodies that may touch a wall.</summary>
/// <remarks>
/// The library's own search also pairs bodies with each other, which never touch: in a crowd that takes longer than all else.
/// </remarks>
sealed class WallSearch : IBroadPhase
{
    /// <summary>Far more than any map has. One with thousands of bodies in thousands of walls would fill the memory.</summary>
    const int MostContacts = 20_000;

    readonly DynamicTree<FixtureProxy> areas = new();
    readonly List<int> bodies = [], walls = [], moved = [];

    public World? World { get; set; }
    public int ProxyCount => bodies.Count + walls.Count;

    public void UpdatePairs(BroadphaseDelegate callback)
    {
        // The wall comes first: the library looks through all contacts of the second, and a wall may have hundreds.
        foreach (int id in moved)
            if (IsWall(id))
                foreach (int body in bodies) Tell(id, body);
            else
                foreach (int wall in walls) Tell(wall, id);
        moved.Clear();

        void Tell(int wall, int body)
        {
            if (areas.TestFatAABBOverlap(wall, body) && World!.ContactCount < MostContacts) callback(wall, body);
        }
    }

    bool IsWall(int id) => areas.GetUserData(id).Fixture.Body.BodyType == BodyType.Static;

    public int AddProxy(ref AABB area) => areas.AddProxy(ref area);

    public void SetProxy(int id, ref FixtureProxy proxy)
    {
        areas.SetUserData(id, proxy);
        (IsWall(id) ? walls : bodies).Add(id);
        moved.Add(id);
    }

    public void RemoveProxy(int id)
    {
        if (!bodies.Remove(id)) walls.Remove(id);
        moved.RemoveAll(it => it == id);
        areas.RemoveProxy(id);
    }

    public void MoveProxy(int id, ref AABB area, Point way)
    {
        if (areas.MoveProxy(id, ref area, way)) moved.Add(id);
    }

    public FixtureProxy GetProxy(int id) => areas.GetUserData(id);
    public void TouchProxy(int id) => moved.Add(id);
    public void GetFatAABB(int id, out AABB area) => areas.GetFatAABB(id, out area);
    public bool TestOverlap(int a, int b) => areas.TestFatAABBOverlap(a, b);
    public void Query(BroadPhaseQueryCallback callback, ref AABB area) => areas.Query(callback, ref area);
    public void RayCast(BroadPhaseRayCastCallback callback, ref RayCastInput ray) => areas.RayCast(callback, ref ray);
    public void ShiftOrigin(Point origin) => areas.ShiftOrigin(origin);
}
