namespace Larkspur.NodeGraphs;

/// <summary>A condition that other nodes check. It is evaluated anew each time.</summary>
public abstract class ConditionalNode : Node
{
    public const string ResultPort = "result";

    public abstract bool GetResult();

    /// <summary>Makes this the condition on a port of another node.</summary>
    public void Feed(Node target, string input) => Connect(ResultPort, target, input);
}

/// <summary>A condition that combines those on its input.</summary>
public abstract class LogicalNode : ConditionalNode
{
    public const string InputPort = "input";

    protected IEnumerable<bool> Inputs => GetConnectedNodes<ConditionalNode>(InputPort).Select(input => input.GetResult());
}

public sealed class AndNode : LogicalNode
{
    public override bool GetResult() => Inputs.All(result => result);
}

public sealed class OrNode : LogicalNode
{
    public override bool GetResult() => Inputs.Any(result => result);
}

public sealed class EqualNode : LogicalNode
{
    public override bool GetResult() => Inputs.Distinct().Count() <= 1;
}

public sealed class NotEqualNode : LogicalNode
{
    public override bool GetResult() => Inputs.Distinct().Count() > 1;
}

public sealed class TrueNode : ConditionalNode
{
    public override bool GetResult() => true;
}

public sealed class FalseNode : ConditionalNode
{
    public override bool GetResult() => false;
}

/// <summary>Combines the conditions of a graph.</summary>
public static class Logic
{
    public static ConditionalNode AllOf(this NodeGraph graph, params IEnumerable<ConditionalNode> conditions) =>
        graph.Join(new AndNode(), [.. conditions]);

    public static ConditionalNode AnyOf(this NodeGraph graph, params IEnumerable<ConditionalNode> conditions) =>
        graph.Join(new OrNode(), [.. conditions]);

    public static ConditionalNode Not(this NodeGraph graph, ConditionalNode condition) =>
        graph.Join(new NotEqualNode(), [condition, graph.AddNode(new TrueNode())]);

    static ConditionalNode Join(this NodeGraph graph, LogicalNode joint, ConditionalNode[] conditions)
    {
        if (conditions is [var only]) return only;
        foreach (var condition in conditions) condition.Feed(joint, LogicalNode.InputPort);
        return graph.AddNode(joint);
    }
}
