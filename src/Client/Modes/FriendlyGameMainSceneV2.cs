using Vexillora.Client.Places;

namespace Vexillora.Client.Modes;

/// <summary>Start page for playing with friends. It leads to new rooms, tournaments and mass duels (two large teams), and lists the public rooms.</summary>
public sealed class FriendlyGameMainSceneV2 : PublicRooms
{
    Element friendlyBtn = null!, championshipBtn = null!, massgameBtn = null!, publicRoomsBtn = null!;
    TextField code = null!;
    PlaceView place = null!;

    protected override void Created()
    {
        publicRoomsBtn.Show("Num", false);
        publicRoomsBtn.Show("Alert", false);
        code.Filter = CleanCode;
        base.Created();
    }

    protected override void Draw()
    {
        foreach (var (button, word) in new[] { (friendlyBtn, "friendly"), (championshipBtn, "championship"), (massgameBtn, "massgame") })
        {
            button.SetText("Text1", Lang.Get($"friendly_main_{word}_t1"));
            button.SetText("Text2", Lang.Get($"friendly_main_{word}_t2"));
        }
        publicRoomsBtn.SetText("Text1", Lang.Get("friendly_main_public_rooms"));
        base.Draw();
    }

    public override void OnPublicRoomsLoaded(JsonValue data)
    {
        base.OnPublicRoomsLoaded(data);
        UseNewestList();
        ShowRoomCount(act_data_list.Count);
        if (!firstLoad || !publicRoomsPanel.ActiveSelf) return;
        firstLoad = false;
        SetScrollView();
    }

    /// <summary>Shows the number of public rooms on their button, with a small jump when it changes.</summary>
    void ShowRoomCount(int rooms)
    {
        var number = publicRoomsBtn.Need<Text>("Num");
        if (rooms > 0 && number.Value != rooms.ToString())
        {
            World.Tweens.Start(number, new Sequence()
                .Add(number.MoveTo(0, -9, .12))
                .Add(number.MoveTo(0, 0, .3).With(Ease.OutBack)));
        }
        number.Value = rooms.ToString();
        number.SetActive(rooms > 0);
        publicRoomsBtn.Show("Alert", rooms > 0);
    }

    void OnClick(string id)
    {
        switch (id)
        {
            case "friendly" when OwnTournament.CheckBlocksMatches(): break;
            case "friendly": Main.ChangeScene("FriendlyGameCreateScene"); break;
            case "championship":
                ChampionshipScene.jumpToCreateTournament = true;
                Main.ChangeScene("ChampionshipScene");
                break;
            case "massgame" when Main.streamer: Main.ChangeScene("MassGameCreateScene"); break;
            case "massgame": MassGameCreateBtn.ShowRequirements(); break;
            case "public_rooms": OpenPublicRoomsPanel(); break;
        }
    }

    public void OpenPublicRoomsPanel()
    {
        var opens = !publicRoomsPanel.ActiveSelf;
        place.View = opens ? "board" : "hub";
        if (!opens)
        {
            publicRoomsPanel.Close();
            return;
        }
        publicRoomsPanel.Open();
        if (publicRoomsData.Exists) SetScrollView();
    }

    void OnCodeButton() => OnFriendlyCodeClick(code);
    void OnFriendlyCodeClick(TextField field) => EnterCode(field.Value);
}
