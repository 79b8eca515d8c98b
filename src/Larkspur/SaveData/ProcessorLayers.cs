namespace Larkspur.SaveData;

/// <summary>Streams wrapped around each other, closed from the innermost outwards, whatever happens in between.</summary>
sealed class ProcessorLayers(Stream outermost) : IDisposable
{
    readonly Stack<(DataProcessorBase Processor, Stream Stream)> layers = new();

    public Stream Innermost { get; private set; } = outermost;

    public void Add(DataProcessingBlock? block, Func<DataProcessorBase, Stream, Stream> wrap)
    {
        if (block == null) return;
        foreach (var processor in block.Processors)
        {
            Innermost = wrap(processor, Innermost);
            layers.Push((processor, Innermost));
        }
    }

    public void Dispose()
    {
        Exception? failure = null;
        while (layers.TryPop(out var layer))
        {
            try { layer.Processor.CloseStream(layer.Stream); }
            catch (Exception raised) { failure ??= raised; }
        }
        if (failure != null) System.Runtime.ExceptionServices.ExceptionDispatchInfo.Throw(failure);
    }
}
