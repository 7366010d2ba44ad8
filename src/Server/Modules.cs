using System.Reflection;
using Microsoft.Extensions.DependencyInjection;

namespace Vexillora.Server;

/// <summary>
/// Creates the server's modules, one instance of each, with everything that their constructors need. A module is any class that has a
/// method with a <see cref="RegisteredMethodAttribute"/> or implements an interface of ModuleEvents.cs.
/// </summary>
sealed class Modules : IDisposable
{
    const BindingFlags Any = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static | BindingFlags.DeclaredOnly;

    // Sorted by name, because modules handle an event in this order. So the messages that they send always have the same order, too.
    static readonly Type[] Types = [.. typeof(Modules).Assembly.GetTypes()
        .Where(type => type.IsClass && !type.IsDefined(typeof(System.Runtime.CompilerServices.CompilerGeneratedAttribute)))
        .OrderBy(type => type.FullName, StringComparer.Ordinal)];

    static readonly (MethodInfo Method, RegisteredMethodAttribute Attribute)[] RegisteredMethods =
    [
        .. from type in Types
           from method in type.GetMethods(Any)
           from attribute in method.GetCustomAttributes<RegisteredMethodAttribute>()
           select (method, attribute),
    ];

    readonly Realm realm;
    readonly ServiceProvider provider;
    readonly object[] all;

    public Modules(Realm realm)
    {
        this.realm = realm;
        var services = new ServiceCollection();
        services.AddSingleton(realm);
        var modules = Types.Where(type => typeof(IModuleEvent).IsAssignableFrom(type))
            .Union(RegisteredMethods.Where(method => !method.Method.IsStatic).Select(method => method.Method.DeclaringType!)).ToArray();
        foreach (var type in modules.Append(typeof(Commands))) Add(services, type);
        provider = services.BuildServiceProvider();
        all = [.. modules.Select(provider.GetRequiredService)];
    }

    /// <summary>Registers a module and the classes that its constructor needs.</summary>
    static void Add(ServiceCollection services, Type type)
    {
        if (type.Assembly != typeof(Modules).Assembly || services.Any(service => service.ServiceType == type)) return;
        services.AddSingleton(type);
        foreach (var part in type.GetConstructors()[0].GetParameters()) Add(services, part.ParameterType);
    }

    public T Get<T>() where T : notnull => (T)Get(typeof(T));

    public object Get(Type type) => provider.GetRequiredService(type);

    /// <summary>Calls all modules that implement an interface of ModuleEvents.cs. If one fails, the others are still called.</summary>
    public void Notify<T>(Action<T> call) where T : IModuleEvent
    {
        var name = "A handler of " + typeof(T).Name;
        foreach (var module in all.OfType<T>()) realm.Try(name, () => call(module));
    }

    /// <summary>Finds all methods that have an attribute, each with the module on which it must be called (null if it is static).</summary>
    public IEnumerable<(T Attribute, MethodInfo Method, object? Module)> FindMethods<T>() where T : RegisteredMethodAttribute =>
        RegisteredMethods.Where(method => method.Attribute is T)
            .Select(method => ((T)method.Attribute, method.Method, method.Method.IsStatic ? null : provider.GetRequiredService(method.Method.DeclaringType!)));

    public void Dispose() => provider.Dispose();
}
