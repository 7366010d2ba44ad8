using System.Reflection;

namespace Vexillora.Core.Tests;

public class JoiningTests
{
    static void First() { }
    static void Second() { }

    static MethodInfo Method(Action method) => method.Method;

    [Fact]
    public void A_name_has_one_owner_and_whoever_takes_it_again_is_told_so()
    {
        Assert.Equal(["clandata", "clanlist"], AttributeRegistry.ToUniqueDictionary([("clandata", Method(First), 1), ("clanlist", Method(Second), 2)]).Keys);
        var fault = Assert.Throws<InvalidOperationException>(() => AttributeRegistry.ToUniqueDictionary([("clandata", Method(First), 1), ("clandata", Method(Second), 2)]));
        Assert.Contains("\"clandata\"", fault.Message);
        Assert.Contains("JoiningTests.First", fault.Message);
        Assert.Contains("JoiningTests.Second", fault.Message);
    }
}
