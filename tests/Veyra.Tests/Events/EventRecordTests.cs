using System.Reflection;
using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Tests;

public sealed class EventRecordTests : GameTest
{
    static int heard;

    static void Exchange<T>() where T : struct
    {
        EventManager.Listen<T>((_, _) => heard++);
        EventManager.Fire(new object(), default(T));
    }

    [Fact]
    public void Every_event_type_can_be_fired_and_received()
    {
        var records = typeof(StartNextLevel).Assembly.GetTypes()
            .Where(type => type is { IsValueType: true, IsEnum: false } && type.Namespace == typeof(StartNextLevel).Namespace
                && !type.Name.Contains('<')).ToArray();
        var exchange = typeof(EventRecordTests).GetMethod(nameof(Exchange), BindingFlags.Static | BindingFlags.NonPublic)!;
        heard = 0;
        foreach (var record in records) exchange.MakeGenericMethod(record).Invoke(null, null);
        Assert.Equal(records.Length, heard);
        Assert.True(records.Length >= 160, $"Only {records.Length} records were found.");
    }
}
