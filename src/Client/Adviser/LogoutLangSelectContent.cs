namespace Vexillora.Client.Adviser;

/// <summary>Page of the advisor pop-up on which a new player chooses his language. The language of his system is at the top.</summary>
[AdvisorPage("logout_lang_select")]
public sealed class LogoutLangSelectContent : Component
{
    VirtualList Scroll = null!;
    Button OkButton = null!;

    /// <summary>Ids of all languages, in the order of the list.</summary>
    List<string> act_data_list = [];
    public string selectedLang = "";

    protected override void Created() => Draw();

    void Draw()
    {
        act_data_list = [.. Lang.langIds.Where(id => id != "")];
        var own = Lang.langIds[Lang.GetSystemLanguageIndex()];
        act_data_list.Remove(own);
        act_data_list.Insert(0, own);
        Fill();
    }

    void Fill()
    {
        OkButton.Enabled = selectedLang != "";
        Scroll.Fill("language", act_data_list, (row, id) =>
        {
            row.Argument = id;
            row.SetText("Label", $"{Lang.Get("game_name_client", id)} : {Lang.Get("intermatching_opt_2_lang", id)}");
            row.Need<Flags>("Lang").Draw(id);
            row.Show("BG_HI", id == selectedLang);
            row.Get<Button>()!.Selected = id == selectedLang;
        });
    }

    /// <summary>Selects the language with this id.</summary>
    void OnListItemClick(string id)
    {
        selectedLang = id;
        Fill();
        SoundManager.Play(SoundManager.instance.clickListSound);
    }

    void OnCloseClick()
    {
        Lang.langId = selectedLang;
        Storage.Settings.Set("langId", selectedLang);
        Main.BroadcastToAll("LangSelectContentClosed");
        TutorialV2.Hide(false);
    }
}
