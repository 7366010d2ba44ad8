namespace Vexillora.Server.Matches;

/// <summary>
/// Combinations of areas on which the players' castles can stand at the start of a match, for three and for two players. They were chosen by
/// thousands of simulated matches, so that nobody has an advantage; if a map changes, this must be repeated.
/// </summary>
public sealed record CastlePlaces(int[][] ForThree, int[][] ForTwo)
{
    /// <summary>Returns the possible combinations of areas for this number of players, with one area for each player's castle.</summary>
    public int[][] For(int seats) => seats == 2 ? ForTwo : ForThree;

    /// <summary>By map id, such as "hu" (Hungary): areas on which the players' castles can stand.</summary>
    public static readonly IReadOnlyDictionary<string, CastlePlaces> All = new Dictionary<string, CastlePlaces>
    {
        ["ar"] = new([[5, 7, 11], [3, 7, 9], [3, 9, 10]], [[2, 13], [2, 12], [1, 13]]),
        ["bg"] = new([[5, 9, 15], [2, 12, 14], [1, 6, 15]], [[5, 9], [5, 14], [1, 6]]),
        ["br"] = new([[1, 10, 15], [2, 7, 13], [4, 10, 15]], [[1, 15], [4, 10], [1, 10]]),
        ["cz"] = new([[2, 12, 15], [2, 8, 14], [2, 8, 15]], [[8, 9], [3, 9], [8, 15]]),
        ["de"] = new([[2, 10, 13], [3, 9, 14], [5, 7, 12]], [[3, 15], [2, 10], [1, 9]]),
        ["es"] = new([[2, 10, 18], [3, 5, 17], [2, 9, 17]], [[9, 17], [5, 15], [5, 16]]),
        ["fantasy"] = new([[6, 9, 12], [1, 10, 14], [3, 6, 12]], [[7, 13], [9, 12], [2, 12]]),
        ["fr"] = new([[3, 8, 17], [3, 5, 18], [1, 6, 18]], [[3, 5], [10, 11], [1, 6]]),
        ["hu"] = new([[3, 5, 15], [3, 9, 17], [2, 15, 19]], [[2, 9], [5, 15], [10, 18]]),
        ["pl"] = new([[1, 4, 18], [2, 7, 15], [4, 9, 16]], [[1, 16], [7, 17], [11, 15]]),
        ["ro"] = new([[5, 10, 15], [3, 9, 16], [1, 10, 14]], [[9, 18], [9, 10], [4, 14]]),
        ["rs"] = new([[1, 4, 14], [2, 4, 13]], [[4, 13], [3, 15], [2, 14]]),
        ["ru"] = new([[5, 6, 19], [4, 6, 18], [1, 6, 19]], [[2, 13], [1, 7], [5, 16]]),
        ["si"] = new([[1, 3, 15], [6, 7, 15], [2, 8, 14]], [[7, 8], [8, 12], [1, 6]]),
        ["tr"] = new([[4, 15, 19], [2, 14, 15], [2, 4, 11]], [[5, 12], [10, 19], [10, 17]]),
        ["us"] = new([[4, 8, 13], [2, 13, 14], [4, 12, 18]], [[8, 10], [9, 16], [1, 19]]),
        ["wd"] = new([[2, 9, 14], [2, 13, 15], [2, 6, 10]], [[6, 14], [4, 8], [4, 15]]),
    };

    /// <summary>By map id: pairs of areas that count as neighbours, so that players can attack across the sea between them.</summary>
    public static readonly IReadOnlyDictionary<string, (int, int)[]> SeaLanes = new Dictionary<string, (int, int)[]>
    {
        ["wd"] = [(2, 3), (2, 5), (9, 15), (10, 13), (12, 15)],
    };
}
