using System.Reflection;
using System.Reflection.Emit;

namespace Vexillora.Core.Tests;

/// <summary>Records which broadcasts the client sends. A broadcast calls the method with its name in all components.</summary>
public static class BroadcastRecorder
{
    public static readonly List<string> Heard = [];

    public static void Hear(object? argument, string name) => Heard.Add(argument switch
    {
        string text => $"{name}={text}",
        string?[] texts => $"{name}={string.Join(',', texts)}",
        _ => name,
    });

    /// <summary>Creates a component with a method for each of these broadcasts.</summary>
    public static Component Create(IEnumerable<string> names)
    {
        Heard.Clear();
        var type = AssemblyBuilder.DefineDynamicAssembly(new("Witnesses"), AssemblyBuilderAccess.Run).DefineDynamicModule("All")
            .DefineType("Listener", TypeAttributes.Public, typeof(Component));
        foreach (var name in names.Distinct())
        {
            var code = type.DefineMethod(name, MethodAttributes.Public, typeof(void), [typeof(object)]).GetILGenerator();
            code.Emit(OpCodes.Ldarg_1);
            code.Emit(OpCodes.Ldstr, name);
            code.Emit(OpCodes.Call, typeof(BroadcastRecorder).GetMethod(nameof(Hear))!);
            code.Emit(OpCodes.Ret);
        }
        return (Component)Activator.CreateInstance(type.CreateType())!;
    }
}
