// Hosts the server for many players. HostOptions.Help lists the options.
using Backend.Server;
using Hosting;

try
{
    if (args is [] or ["--help" or "-h"])
    {
        Console.WriteLine(HostOptions.Help);
        return 0;
    }
    var options = HostOptions.Read(args);
    var content = ServerContent.Load(options.Content);
    if (content.FindFaults() is { Count: > 0 } faults)
    {
        foreach (var fault in faults) Console.Error.WriteLine(fault.Message);
        return 1;
    }

    using var server = new GameServer(options.OpenDatabase(), content, options.Server);
    await using var host = await WebHost.StartAsync(server, options.Listen, options.Certificate, options.Key);
    Console.WriteLine($"Listening at {host.Address}");
    await host.WaitForShutdownAsync();
    return 0;
}
catch (OptionException mistake)
{
    Console.Error.WriteLine(mistake.Message);
    return 2;
}
catch (Exception obstacle) when (obstacle is ServerContentException or DatabaseException)
{
    Console.Error.WriteLine(obstacle.Message);
    return 1;
}
