namespace Vexillora.Account.Tests;

public class RankTests
{
    [Theory]
    [InlineData("Rowena", 53_999, 0, "wolf")]
    [InlineData("Rowena", 54_000, 0, "bear")]
    [InlineData("Rowena", 131_999, 0, "bear")]
    [InlineData("Rowena", 132_000, 0, "lion")]
    [InlineData("Rowena", 0, 100, "dragon")]
    [InlineData("Fox#12345", 132_000, 100, "fox")]
    public void The_rank_depends_on_account_season_points_and_Dragon_Order(string name, int best, int vipSeconds, string rank) =>
        Assert.Equal(rank, AccountManagement_helper.GetOtherPlayerAccounRank((int)CoopUtil.GetEpochTimeNow() + vipSeconds, name, best));
}
