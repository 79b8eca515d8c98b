using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Reads and writes a field that is made of numbers (float, vectors, colours, rectangles) without allocating.
/// </summary>
abstract class NumberField(int count)
{
    static readonly ConcurrentDictionary<MemberInfo, NumberField> known = new();

    /// <summary>How many numbers the field consists of.</summary>
    public int Count { get; } = count;

    public abstract void Read(object owner, Span<float> into);

    public abstract void Write(object owner, ReadOnlySpan<float> from);

    /// <summary>Splits a value of the field's type into its numbers.</summary>
    public abstract float[] Split(object value);

    /// <summary>Whether values of a type consist only of numbers.</summary>
    public static bool Fits(Type type) => type == typeof(float)
        || type is { IsValueType: true, IsPrimitive: false, IsEnum: false, IsGenericType: false }
        && PartsOf(type) is { Length: > 0 and <= 4 } parts && parts.All(p => p.FieldType == typeof(float));

    /// <summary>The index of a part such as y or a; -1 if there is none.</summary>
    public static int FindPart(Type type, string name) =>
        Array.FindIndex(PartsOf(type), p => string.Equals(p.Name, name, StringComparison.OrdinalIgnoreCase));

    public static IEnumerable<string> PartNames(Type type) => PartsOf(type).Select(p => p.Name.ToLowerInvariant());

    static FieldInfo[] PartsOf(Type type) => type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic);

    public static NumberField Of(MemberInfo member) => known.GetOrAdd(member, static m =>
    {
        var type = m is FieldInfo field ? field.FieldType : ((PropertyInfo)m).PropertyType;
        return (NumberField)Activator.CreateInstance(typeof(Typed<>).MakeGenericType(type), m)!;
    });

    sealed class Typed<T> : NumberField where T : unmanaged
    {
        readonly Func<object, T> get;
        readonly Action<object, T> set;

        public Typed(MemberInfo member) : base(Unsafe.SizeOf<T>() / sizeof(float))
        {
            var owner = Expression.Parameter(typeof(object));
            var value = Expression.Parameter(typeof(T));
            var access = Expression.MakeMemberAccess(Expression.Convert(owner, member.DeclaringType!), member);
            get = Expression.Lambda<Func<object, T>>(access, owner).Compile();
            set = Expression.Lambda<Action<object, T>>(Expression.Assign(access, value), owner, value).Compile();
        }

        public override void Read(object owner, Span<float> into)
        {
            var value = get(owner);
            Numbers(ref value).CopyTo(into);
        }

        public override void Write(object owner, ReadOnlySpan<float> from)
        {
            T value = default;
            from[..Count].CopyTo(Numbers(ref value));
            set(owner, value);
        }

        public override float[] Split(object value)
        {
            var typed = (T)value;
            return Numbers(ref typed).ToArray();
        }

        static Span<float> Numbers(ref T value) => MemoryMarshal.Cast<T, float>(MemoryMarshal.CreateSpan(ref value, 1));
    }
}
