using System.Reflection;
using Microsoft.Extensions.DependencyInjection;

namespace Vexillora.Server;

/// <summary>
/// Everything that this server can do. A class joins by itself through a method with a <see cref="JoinAttribute"/>
/// or one of the interfaces in Moments.cs; it gets what its constructor names, each thing once.
/// </summary>
sealed class Modules : IDisposable
{
    const BindingFlags Any = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static | BindingFlags.DeclaredOnly;

    // In the order of their names, so that players are told things in the same order on every machine.
    static readonly Type[] Types = [.. typeof(Modules).Assembly.GetTypes()
        .Where(type => type.IsClass && !type.IsDefined(typeof(System.Runtime.CompilerServices.CompilerGeneratedAttribute)))
        .OrderBy(type => type.FullName, StringComparer.Ordinal)];

    static readonly (MethodInfo Method, JoinAttribute Join)[] Joined =
        [.. Types.SelectMany(type => type.GetMethods(Any)).SelectMany(method => method.GetCustomAttributes<JoinAttribute>().Select(way => (method, way)))];

    readonly Realm realm;
    readonly ServiceProvider house;
    readonly object[] all;

    public Modules(Realm realm)
    {
        this.realm = realm;
        var services = new ServiceCollection();
        services.AddSingleton(realm);
        var modules = Types.Where(type => typeof(IMoment).IsAssignableFrom(type))
            .Union(Joined.Where(one => !one.Method.IsStatic).Select(one => one.Method.DeclaringType!)).ToArray();
        foreach (var type in modules.Append(typeof(Commands))) Add(services, type);
        house = services.BuildServiceProvider();
        all = [.. modules.Select(house.GetRequiredService)];
    }

    /// <summary>A module and whatever it is made of.</summary>
    static void Add(ServiceCollection services, Type type)
    {
        if (type.Assembly != typeof(Modules).Assembly || services.Any(service => service.ServiceType == type)) return;
        services.AddSingleton(type);
        foreach (var part in type.GetConstructors()[0].GetParameters()) Add(services, part.ParameterType);
    }

    public T Get<T>() where T : notnull => (T)Get(typeof(T));

    public object Get(Type type) => house.GetRequiredService(type);

    /// <summary>Lets all modules that care for a moment take part in it. One that fails keeps it from nobody else.</summary>
    public void At<T>(Action<T> part) where T : IMoment
    {
        foreach (var module in all.OfType<T>()) realm.Try("A module's part in a moment", () => part(module));
    }

    /// <summary>All methods that have joined in one way, each ready to be called.</summary>
    public IEnumerable<(T Join, MethodInfo Method, object? Module)> With<T>() where T : JoinAttribute =>
        Joined.Where(one => one.Join is T)
            .Select(one => ((T)one.Join, one.Method, one.Method.IsStatic ? null : house.GetRequiredService(one.Method.DeclaringType!)));

    public void Dispose() => house.Dispose();
}
