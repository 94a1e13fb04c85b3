using System.Reflection;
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
        protected override void RunTestCases(IEnumerable<IXunitTestCase> tests, IMessageSink sink, ITestFrameworkExecutionOptions options)
        {
            if (Environment.GetEnvironmentVariable("TEST_SLICE")?.Split('/') is [var slice, var slices])
                tests = tests.Where((_, at) => at % int.Parse(slices) == int.Parse(slice) - 1);
            base.RunTestCases(tests, sink, options);
        }
    }
}
