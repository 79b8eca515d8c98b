using Larkspur.Events;
using Larkspur.Utilities;
using Veyra.Events;
using CreationSource = Veyra.Match3.Match3Level.CreationSource;

namespace Veyra.Match3;

/// <summary>
/// A movable piece. It holds only its own state; its rules are in its archetype. Kinds that need more state derive from it.
/// </summary>
public class Tile
{
    public readonly ITileArchetype TileArchetype;

    /// <summary>Its square; for a larger tile, the one at the bottom left.</summary>
    public Int2 Position
    {
        get => position;
        set
        {
            position = value;
            Grid?.NoteMove(this);
        }
    }

    /// <summary>Squares covered: to the right, and upwards on the board.</summary>
    public Int2 Size;

    public TileState State
    {
        get => state;
        set
        {
            if (state == value) return;
            state = value;
            NoteChange();
        }
    }

    public int Health;

    /// <summary>Makes the view show a new tile in place, instead of letting it fall in.</summary>
    public bool PreventFallSpawn;

    public bool PreventSwap;

    /// <summary>Whether it counts for goals. Off while something traps the tile.</summary>
    public bool GoalCollectable = true;

    /// <summary>Permanently removed from the board.</summary>
    public bool Removed;

    /// <summary>The tick in which it was destroyed. It leaves the board in a later one.</summary>
    public uint DestroyedTick;

    /// <summary>The cell it has claimed as the end of its fall; that cell's <see cref="Cell.ExtendedFallTile"/> is this tile.</summary>
    public Cell? ExtendedFallCell;

    public uint TileId;
    public CreationSource CreationSource;

    /// <summary>One text for each parameter that its factory declares.</summary>
    public string[] TileParameters;

    /// <summary>Which of its archetype's hooks the board has to call.</summary>
    internal readonly PieceHooks Hooks;

    /// <summary>Its archetype, if authored. Cached because moves and gravity query it constantly.</summary>
    readonly BaseTileArchetype? kind;

    readonly bool isTappedOrChoosesColour;

    static uint tileIdCounter;

    public Tile(ITileArchetype archetype, Int2 position, int health, Int2 size, Match3Level.LevelTile levelTile)
    {
        TileArchetype = archetype;
        Hooks = ArchetypeHooks.Of(archetype);
        kind = archetype as BaseTileArchetype;
        isTappedOrChoosesColour = (Hooks & PieceHooks.Tap) != 0 || this is ITappableTile || archetype is IColourChooser;
        Position = position;
        Health = health;
        Size = size;
        TileId = GenerateTileId();
        CreationSource = levelTile.CreationSource;
        TileParameters = PlacementParameters.Read(levelTile.Tile, levelTile.Parameters);
    }

    internal TileSwapType SwapType => kind is null ? TileArchetype.SwapType : kind.swapType;

    internal bool FallsByKind => kind is null ? TileArchetype.CanFall : kind.canFall;

    /// <summary>The player can only use it by swapping it so that it, or the other tile, completes a line.</summary>
    internal bool MovesOnlyIntoLines => !isTappedOrChoosesColour && SwapType != TileSwapType.SwapAlways;

    /// <summary>Whether its kind can fall and nothing holds it.</summary>
    public virtual bool CanFall => FallsByKind && !Frozen;

    /// <summary>Whether nothing holds it. The archetype decides whether its kind can be swapped at all.</summary>
    public bool CanSwap => !Frozen && !PreventSwap;

    /// <summary>The next id of this run. Thread-safe, as boards on several threads create tiles.</summary>
    public static uint GenerateTileId() => Interlocked.Increment(ref tileIdCounter);

    [ProgramLoad]
    static void Init() => tileIdCounter = 0;

    /// <summary>Marks it as removed. The board calls this when it removes the tile.</summary>
    public void Remove()
    {
        Removed = true;
        if (State != TileState.Matched) State = TileState.Destroyed;
    }

    public void ResetHealth() => Health = 1;

    public void ResetState() => State = TileState.AtRest;

    public bool IsAdjacent(Tile other) => IsAdjacent(other.Position);

    public bool IsAdjacent(Int2 position) => Math.Abs(Position.X - position.X) + Math.Abs(Position.Y - position.Y) == 1;

    /// <summary>A placement parameter, converted by its archetype.</summary>
    public T GetParameter<T>(int index) => (uint)index < (uint)TileParameters.Length
        ? TileArchetype.GetParameter<T>(index, TileParameters[index])
        : throw new ArgumentOutOfRangeException(nameof(index), "Parameter index out of bounds!");

    public override string ToString() => $"{GetType().Name} ({Position.X}, {Position.Y})";

    /// <summary>The animation that its view is showing. Unless it is None, the board doesn't come to rest.</summary>
    /// <remarks>A single value, not a count: if two animations overlap, the first to end clears it.</remarks>
    public AnimationType AnimationType
    {
        get => animationType;
        set
        {
            if (animationType == value) return;
            animationType = value;
            NoteChange();
        }
    }

    Action<Tile, BoardState>? animationOnComplete;

    public bool Animating => AnimationType != AnimationType.None;

    /// <summary>Requests an animation from the view. Completes when it has ended and the callback has run.</summary>
    /// <remarks>Off the main thread there is nothing to show, so it completes synchronously.</remarks>
    public Task RunAnimationAsync(in TileAnimationEvent e, Action<Tile, BoardState>? onComplete, BoardState boardState)
    {
        animationOnComplete = onComplete;
        if (ThreadUtilities.IsEngineMainThread)
        {
            AnimationType = e.Type;
            var shown = boardState.Animation.BoardView.RunAnimation(e);
            if (!shown.IsCompletedSuccessfully) return EndAfter(shown, onComplete, boardState);
        }
        EndAnimation(onComplete, boardState);
        return Task.CompletedTask;
    }

    /// <inheritdoc cref="RunAnimationAsync"/>
    public void RunAnimation(in TileAnimationEvent e, Action<Tile, BoardState>? onComplete, BoardState boardState) =>
        RunAnimationAsync(e, onComplete, boardState).Forget();

    /// <summary>Lets the board come to rest although the tile's view is still moving.</summary>
    public void StopTrackingAnimation() => AnimationType = AnimationType.None;

    async Task EndAfter(Task shown, Action<Tile, BoardState>? onComplete, BoardState boardState)
    {
        await shown;
        EndAnimation(onComplete, boardState);
    }

    void EndAnimation(Action<Tile, BoardState>? onComplete, BoardState boardState)
    {
        AnimationType = AnimationType.None;
        onComplete?.Invoke(this, boardState);
    }

    /// <summary>The tile's current or last grid, and the index of its square there.</summary>
    internal TileGrid? Grid;

    /// <inheritdoc cref="Grid"/>
    internal int Square;

    Int2 position;
    TileState state;
    AnimationType animationType;

    /// <summary>
    /// Tells the grid that the tile may now match, fall or rest differently. Kinds that change colour must call it after each
    /// change.
    /// </summary>
    protected void NoteChange() => Grid?.Refresh(this);

    /// <summary>What the rules look for on its square.</summary>
    internal SquareMarks Marks
    {
        get
        {
            var marks = (Hooks & PieceHooks.Tick) != 0 ? SquareMarks.Ticks : 0;
            if (state == TileState.AtRest) return marks | SquareMarks.Resting | (Animating ? SquareMarks.Busy : 0);
            marks |= SquareMarks.Busy;
            if (state == TileState.Falling) return marks | SquareMarks.Falling;
            return state == TileState.Exploding ? marks : marks | SquareMarks.Leaving;
        }
    }

    /// <summary>The colour in which it can match at the moment, counted from 1; 0 if it can't.</summary>
    internal byte ColourToMatch => state != TileState.AtRest || !CanMatch || Animating ? (byte)0 : this switch
    {
        StandardColour_Tile gem => (byte)(gem.Colour + 1),
        IMatchableTile matchable => (byte)(matchable.Colour + 1),
        _ => (byte)0,
    };

    /// <summary>A copy for another board. Any running animation has already ended there.</summary>
    public Tile Clone(BoardState boardState)
    {
        var copy = Copy();
        copy.EndCopiedAnimation(boardState);
        return copy;
    }

    /// <summary>The plain copy. Its animation still counts as running until <see cref="EndCopiedAnimation"/>.</summary>
    internal Tile Copy()
    {
        var copy = (Tile)MemberwiseClone();
        copy.Grid = null;
        if (TileParameters.Length > 0) copy.TileParameters = [.. TileParameters];
        return copy;
    }

    internal void EndCopiedAnimation(BoardState boardState)
    {
        if (AnimationType != AnimationType.None) EndAnimation(animationOnComplete, boardState);
    }

    /// <summary>
    /// Called on each copy once the copied board is complete. Kinds that refer to other pieces must replace them here with those
    /// of the copied board.
    /// </summary>
    protected internal virtual void OnBoardCopied(BoardCopy copy) => ExtendedFallCell = copy.Of(ExtendedFallCell);

    /// <summary>Damages the tile. Kinds that survive restore their health in OnDamaged, before it is checked.</summary>
    /// <param name="damageSource">The square that the hit came from.</param>
    public void Damage(int amount, BoardState? boardState, Int2? damageSource = null)
    {
        if (boardState is null || !TileArchetype.TakesDamage || Removed || Invincible || State is TileState.Matched or TileState.Destroyed)
            return;
        Health -= amount;
        TileArchetype.OnDamaged(this, amount, boardState);
        boardState.OnTileDamaged(this);
        // Rainbow bombs stay while a rainbow bomb's effect is running.
        if (boardState.RainbowBombActive && this is Bomb_Tile { BombType: BombType.Rainbow }) return;
        if (Health < 1)
        {
            Announce(boardState, TileArchetype.OnDestroyedEvent, TileArchetype.CollectGoalWhenRemoved);
            DestroyTile(boardState, damageSource);
        }
        else Announce(boardState, TileArchetype.OnDamagedEvent, TileArchetype.CollectGoalWhenDamaged);
    }

    /// <summary>Destroys the tile, once. It stays on the board until a later tick in which it no longer animates.</summary>
    public void DestroyTile(BoardState boardState, Int2? damageSource = null)
    {
        if (State == TileState.Destroyed) return;
        State = TileState.Destroyed;
        DestroyedTick = boardState.TickCount;
        TileArchetype.OnDestroyed(this, boardState);
        RunAnimation(new(AnimationType.TileDestroyed, this, null, damageSource ?? Int2.Zero, 0), null, boardState);
    }

    /// <summary>Starts a fall of one square. The board moves the tile itself, before or after this call.</summary>
    /// <param name="start">The square that it leaves.</param>
    public void Fall(Int2 start, BoardState boardState)
    {
        if (!CanFall || State == TileState.Destroyed) return;
        if ((Hooks & PieceHooks.Fall) != 0) TileArchetype.OnFall(this, start, boardState);
        State = TileState.Falling;
        RunAnimation(new(AnimationType.TileFall, this, null, Int2.Zero, 0), null, boardState);
    }

    /// <summary>
    /// Reports that an item of its kind was cleared, which daily goals count. Kinds collected without a hit must call it
    /// themselves.
    /// </summary>
    internal void AnnounceCleared(BoardState boardState)
    {
        if (boardState.FiresEvents) EventManager.Fire(this, new Match3ItemClearedEvent { ItemId = TileArchetype.Name });
    }

    void Announce(BoardState boardState, string eventId, bool countsAsCleared)
    {
        if (boardState.FiresEvents && !string.IsNullOrEmpty(eventId)) EventManager.Fire(eventId, this);
        if (countsAsCleared) AnnounceCleared(boardState);
    }

    /// <summary>The last pass of falling in which it moved.</summary>
    internal uint MovedInPass;

    /// <summary>The last fall step in which its way was blocked.</summary>
    internal uint WaitedInPass;

    bool frozen, invincible, canMatch = true;
    int freezes, protections, matchBans;

    /// <summary>Can neither fall nor be swapped.</summary>
    public bool Frozen { get => frozen || freezes > 0; set => frozen = value; }

    /// <summary>Takes no damage.</summary>
    public bool Invincible { get => invincible || protections > 0; set => invincible = value; }

    public bool CanMatch
    {
        get => canMatch && matchBans == 0;
        set
        {
            canMatch = value;
            NoteChange();
        }
    }

    /// <summary>Holds the tile until the matching <see cref="Release"/>.</summary>
    /// <remarks>
    /// Holds are counted apart from the tile's own flags, as two flights may aim at one tile, and a lock may open meanwhile.
    /// </remarks>
    public void Hold(TileHold hold) => CountHold(hold, 1);

    public void Release(TileHold hold) => CountHold(hold, -1);

    void CountHold(TileHold hold, int change)
    {
        if ((hold & TileHold.Frozen) != 0) freezes += change;
        if ((hold & TileHold.Invincible) != 0) protections += change;
        if ((hold & TileHold.Unmatchable) != 0) matchBans += change;
        NoteChange();
    }

    /// <summary>A hash of its state, the same in every run. Subclasses add their own state.</summary>
    public virtual int LayoutHash
    {
        get
        {
            int hash = 17;
            hash = hash * 31 + Position.GetHashCode();
            hash = hash * 31 + (int)State;
            hash = hash * 31 + Health;
            hash = hash * 31 + (Removed ? 1 : 0);
            hash = hash * 31 + (Invincible ? 1 : 0);
            hash = hash * 31 + (Frozen ? 1 : 0);
            return PlacementParameters.FoldInto(hash, TileParameters);
        }
    }
}

/// <summary>What a tile is doing. The board rests only while all of its tiles do.</summary>
public enum TileState
{
    AtRest = 0,
    Falling = 1,
    /// <summary>Leaves the board once its animation has ended.</summary>
    Matched = 2,
    /// <summary>The same, but not before the next tick.</summary>
    Destroyed = 3,
    /// <summary>An exploding bomb, or a rainbow bomb's target. Nothing else touches it until that has ended.</summary>
    Exploding = 4,
}

/// <summary>Restrictions on a tile while something is on its way to it.</summary>
[Flags]
public enum TileHold
{
    /// <summary>Neither falls nor is swapped.</summary>
    Frozen = 1,

    /// <summary>Takes no damage.</summary>
    Invincible = 2,

    /// <summary>Can't match.</summary>
    Unmatchable = 4,
}
