using System.Reflection;

namespace Vexillora.Core.Tests;

public class JoiningTests
{
    static void First() { }
    static void Second() { }

    static MethodInfo Method(Action method) => method.Method;

    [Fact]
    public void A_name_that_two_methods_register_is_an_error_that_names_both()
    {
        Assert.Equal(["clandata", "clanlist"], AttributeRegistry.ToUniqueDictionary([("clandata", Method(First), 1), ("clanlist", Method(Second), 2)]).Keys);
        var fault = Assert.Throws<InvalidOperationException>(() => AttributeRegistry.ToUniqueDictionary([("clandata", Method(First), 1), ("clandata", Method(Second), 2)]));
        Assert.Contains("\"clandata\"", fault.Message);
        Assert.Contains("JoiningTests.First", fault.Message);
        Assert.Contains("JoiningTests.Second", fault.Message);
    }
}
