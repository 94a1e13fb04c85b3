using System.Reflection;
using Everglow.Core;
using Everglow.Engine.Scene;
using Everglow.Input;
using Everglow.Settings;
using Xunit.Abstractions;
using Xunit.Sdk;

[assembly: TestFramework("Everglow.Client.Tests.Slices", "Client.Tests")]

namespace Everglow.Client.Tests;

/// <summary>
/// The game keeps its state in static members, so tests run in parallel only in processes of their own.
/// TEST_SLICE=2/8 runs the second of every eight tests.
/// </summary>
sealed class Slices(IMessageSink sink) : XunitTestFramework(sink)
{
    protected override ITestFrameworkExecutor CreateExecutor(AssemblyName assembly) =>
        new Slice(assembly, SourceInformationProvider, DiagnosticMessageSink);

    sealed class Slice(AssemblyName assembly, ISourceInformationProvider source, IMessageSink sink)
        : XunitTestFrameworkExecutor(assembly, source, sink)
    {
        protected override async void RunTestCases(IEnumerable<IXunitTestCase> tests, IMessageSink sink,
            ITestFrameworkExecutionOptions options)
        {
            if (Environment.GetEnvironmentVariable("TEST_SLICE")?.Split('/') is [var slice, var slices])
                tests = tests.Where((_, at) => at % int.Parse(slices) == int.Parse(slice) - 1);
            using var run = new Run(TestAssembly, tests, DiagnosticMessageSink, sink, options);
            await run.RunAsync();
        }
    }

    sealed class Run(ITestAssembly assembly, IEnumerable<IXunitTestCase> tests, IMessageSink diagnostics, IMessageSink sink,
        ITestFrameworkExecutionOptions options) : XunitTestAssemblyRunner(assembly, tests, diagnostics, sink, options)
    {
        protected override IMessageBus CreateMessageBus() => new Results(base.CreateMessageBus());
    }

    /// <summary>Hears of each test as soon as it is over, and takes away what it leaves: its visit, its scene and its settings.</summary>
    sealed class Results(IMessageBus inner) : IMessageBus
    {
        public bool QueueMessage(IMessageSinkMessage message)
        {
            if (message is ITestResultMessage)
            {
                if (GameRun.Running is { } left)
                {
                    if (message is ITestPassed it)
                        message = new TestFailed(it.Test, it.ExecutionTime, it.Output, new XunitException("The test has not ended its game."));
                    _ = Record.Exception(left.Dispose);
                }
                foreach (var root in Host.Current.Roots.ToArray()) root.Object.DestroyNow();
                Visit.End();
                _ = new Host(HostOptions.Headless);
                SettingsManager.Restart();
                KeyBindings.ApplyAll();
            }
            return inner.QueueMessage(message);
        }

        public void Dispose() => inner.Dispose();
    }
}
