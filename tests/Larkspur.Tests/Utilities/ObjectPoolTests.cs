using Engine;
using Larkspur.Utilities;

namespace Larkspur.Tests;

public sealed class ObjectPoolTests : LarkspurTest
{
    readonly List<string> told = [];
    char next = 'A';

    ObjectPool<string> Pool(int limit = -1) =>
        new(() => $"{next++}", item => told.Add("+" + item), item => told.Add("-" + item), item => told.Add("x" + item), limit);

    [Fact]
    public void An_object_pool_reuses_the_item_returned_last()
    {
        var pool = Pool();
        Assert.True(pool.BatchSetAlive(4));
        string second = pool[1];
        Assert.True(pool.ReturnItem(second));
        Assert.False(pool.ReturnItem(second));
        Assert.Equal(["A", "D", "C"], pool);
        Assert.True(pool.GetNextItem(out string? item));
        Assert.Same(second, item);
        pool.BatchSetAlive(2);
        Assert.Equal(["A", "D"], pool);
        Assert.True(pool.ReturnItems(_ => true));
        Assert.Empty(pool);
        pool.Dispose();
        Assert.Equal(["+A", "+B", "+C", "+D", "-B", "+B", "-B", "-C"], told[..8]);
        Assert.Equal(4, told.Count(line => line[0] == 'x'));
        Assert.Throws<ObjectDisposedException>(() => pool.GetNextItem(out _));
    }

    [Fact]
    public void A_full_object_pool_hands_out_nothing_and_logs_its_limit()
    {
        var pool = Pool(limit: 2);
        Assert.True(pool);
        Assert.True(pool.BatchSetAlive(2));
        Assert.False(pool);
        Assert.False(pool.GetNextItem(out _));
        Assert.False(pool.BatchSetAlive(3));
        Assert.Equal(["Unable to create a new pool entry for use. The pool has reached the maximum size of 2",
            "Unable to set the pool alive count to 3 as the maximum allowed size is 2"], Log.Select(line => line.Message));
    }

    [Fact]
    public void Destroyed_objects_make_room_in_a_full_pool()
    {
        var list = new SceneObject("List");
        var template = new SceneObject("Row");
        var footer = new SceneObject("Footer", list);
        var pool = new SceneObjectPoolConstructor { templateObject = template, parent = list.Transform, poolSizeLimit = 2,
            persistentLastSiblings = [footer.Transform] }.CreatePool();
        pool.BatchSetAlive(2);
        Assert.Equal(["Row(Clone)", "Row(Clone)", "Footer"], list.Transform.Children.Select(child => child.Object.Name));
        var destroyed = pool[0];
        EngineObject.Destroy(destroyed);
        Assert.False(pool.ReturnItem(destroyed));
        Assert.True(pool.GetNextItem(out var row));
        Assert.True(row!.ActiveInHierarchy);
        pool.ReturnItem(row);
        Assert.False(row.ActiveSelf);
    }
}
