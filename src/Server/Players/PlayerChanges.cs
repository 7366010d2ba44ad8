namespace Vexillora.Server.Players;

/// <summary>Commands with which players change their name, sex and settings.</summary>
sealed class PlayerChanges(Realm realm)
{
    /// <summary>Settings that players can switch on and off, by the names that clients send.</summary>
    static readonly Dictionary<string, PlayerFlags> Switches = new()
    {
        ["intermatching_disabled"] = PlayerFlags.OwnLanguageOnly,
        ["parchment_map"] = PlayerFlags.ParchmentMap,
        ["friend_invite_disabled"] = PlayerFlags.NoFriendInvitations,
        ["clan_invite_disabled"] = PlayerFlags.NoClanInvitations,
        ["qtest_disabled"] = PlayerFlags.NoMiniQuiz,
        ["qtran_enabled"] = PlayerFlags.Translator,
    };

    /// <summary>Switches one of the player's settings on or off, such as "parchment_map" for maps that look like parchment.</summary>
    /// <returns>An error code, or "" on success.</returns>
    [Command("setflag")]
    public string SetFlag(Call call)
    {
        if (!Switches.TryGetValue(call.Request.Text("flag"), out var flag)) return "invalid_flag";
        call.Player.Set(flag, call.Request.Flag("state"));
        // Until the player has chosen which opponents he wants, clients ask him.
        if (flag == PlayerFlags.OwnLanguageOnly) call.Player.Set(PlayerFlags.MatchingChosen, true);
        if (flag == PlayerFlags.ParchmentMap) call.Player.Set(PlayerFlags.MapStyleChosen, true);
        call.SaveAndSend(call.Player);
        return "";
    }

    /// <summary>Changes the player's name, which must be unique. After the first choice, he can change it once.</summary>
    /// <returns>An error code, or "" on success.</returns>
    [Command("setname")]
    public string SetName(Call call)
    {
        var (player, name) = (call.Player, call.Request.Text("name"));
        if (call.Account.IsGuest) return "not_email_auth";
        if (player.Has(PlayerFlags.NameChanged)) return "already_set";
        if (PlayerNames.Check(name) is not "" and var error) return error;
        const string Taken = "(Name = $name COLLATE NOCASE OR Look = $look) AND Account != $account";
        if (realm.Players.First(Taken, ("$name", name), ("$look", PlayerNames.LookOf(name)), ("$account", player.Account)) is not null) return "already_taken";
        if (player.HasChosenName) player.Set(PlayerFlags.NameChanged, true);
        player.Name = name;
        call.SaveAndSend(player);
        return "";
    }

    /// <summary>Changes the player's sex. After the first choice, he can change it once.</summary>
    /// <returns>An error code, or "" on success.</returns>
    [Command("setsex")]
    public string SetSex(Call call)
    {
        var (player, sex) = (call.Player, call.Request.Number("sex"));
        if (sex is not (1 or 2)) return "invalid_sex";
        if (player.Has(PlayerFlags.SexChanged)) return "already_set";
        if (player.Sex != 0) player.Set(PlayerFlags.SexChanged, true);
        player.Sex = sex;
        call.SaveAndSend(player);
        return "";
    }
}
