using Engine;

namespace Larkspur.NodeGraphs;

/// <summary>Nodes in a fixed order, whose ports are connected.</summary>
public abstract class NodeGraph : SettingsAsset
{
    readonly List<Node> nodes = [];

    public IReadOnlyList<Node> Nodes => nodes;

    public int NodesCount => nodes.Count;

    public T AddNode<T>(T node) where T : Node
    {
        node.Graph = this;
        nodes.Add(node);
        return node;
    }

    /// <summary>The first node of a kind, or null.</summary>
    public T? FindNode<T>() where T : Node => (T?)nodes.Find(static node => node is T);
}

/// <summary>A node of a graph. Its ports have names, and are created when something is first connected to them.</summary>
public abstract class Node
{
    readonly List<NodePort> ports = [];

    public NodeGraph? Graph { get; internal set; }

    public IReadOnlyList<NodePort> Ports => ports;

    /// <summary>Adds a connection after the existing ones of both ports.</summary>
    public void Connect(string output, Node target, string input)
    {
        GetOrAddPort(output, isOutput: true).Add(target);
        target.GetOrAddPort(input, isOutput: false).Add(this);
    }

    public NodePort? GetPort(string name)
    {
        foreach (var port in ports)
            if (port.Name == name) return port;
        return null;
    }

    public bool IsConnected(string port) => GetPort(port) != null;

    /// <summary>The nodes of a kind on a port, in the order in which they were connected.</summary>
    public List<T> GetConnectedNodes<T>(string port) where T : Node => [.. GetPort(port)?.Connections.OfType<T>() ?? []];

    /// <summary>The first node of a kind on a port, or null.</summary>
    public T? GetConnectedNode<T>(string port) where T : Node
    {
        var connections = GetPort(port)?.Connections;
        for (int i = 0; i < connections?.Count; i++)
            if (connections[i] is T found) return found;
        return null;
    }

    /// <summary>The current result of the condition on a port; null if there is none.</summary>
    public bool? GetCondition(string port) => GetConnectedNode<ConditionalNode>(port)?.GetResult();

    /// <summary>The name of a numbered port: "chapters 0", "chapters 1" …</summary>
    public static string NumberedPort(string name, int number) => $"{name} {number}";

    /// <summary>The nodes of a kind on numbered ports, in ascending order. Skips empty ports.</summary>
    public IEnumerable<(int Number, T Node)> GetNumberedNodes<T>(string name) where T : Node =>
        from port in ports
        where port.Name.StartsWith(name + " ", StringComparison.Ordinal) && port.Connections[0] is T
        let number = int.Parse(port.Name.AsSpan(name.Length + 1))
        orderby number
        select (number, (T)port.Connections[0]);

    NodePort GetOrAddPort(string name, bool isOutput)
    {
        var port = GetPort(name);
        if (port is null) ports.Add(port = new(name, isOutput));
        return port;
    }
}

public sealed class NodePort(string name, bool isOutput)
{
    readonly List<Node> connections = [];

    public string Name { get; } = name;

    public bool IsOutput { get; } = isOutput;

    public IReadOnlyList<Node> Connections => connections;

    internal void Add(Node node) => connections.Add(node);
}
