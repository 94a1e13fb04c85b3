/*
 * Takes one component through its life by calling RunFrame by hand, and compares the callbacks it
 * noted, joined into one string, with the whole expected order.
 */
using Everglow.Engine.Scene;

namespace Everglow.Engine.Tests;

public sealed class SceneSmokeTests
{
    sealed class Counter : Component
    {
        /// <summary>
        /// Each component has its own list, which stays readable after destruction because the test
        /// still holds the reference. IsAlive tells the engine's view of the component, not whether
        /// the C# object exists.
        /// </summary>
        public readonly List<string> Calls = [];
        protected override void OnCreated() => Calls.Add("created");
        protected override void OnEnabled() => Calls.Add("enabled");
        protected override void OnStart() => Calls.Add("start");
        protected override void OnUpdate() => Calls.Add("update");
        protected override void OnLateUpdate() => Calls.Add("late");
        protected override void OnDisabled() => Calls.Add("disabled");
        protected override void OnDestroyed() => Calls.Add("destroyed");
    }

    [Fact]
    public void A_component_lives_from_created_to_destroyed()
    {
        var host = new Host(HostOptions.Headless);
        var counter = new SceneObject("it").Add<Counter>();
        host.RunFrame(0.02f);
        host.RunFrame(0.02f);
        counter.Object.Destroy();
        host.RunFrame(0.02f);
        Assert.Equal("created enabled start update late update late disabled destroyed", string.Join(" ", counter.Calls));
        Assert.False(counter.IsAlive());
    }
}
