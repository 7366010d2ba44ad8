namespace Vexillora.Client.Champ;

/// <summary>Lets streamers choose the questions for their own tournament: by topic, by difficulty, or questions that they have written themselves.</summary>
public sealed class ChampionshipStreamerSettings : Component
{
    /// <summary>Number of question topics.</summary>
    const int Topics = 10;

    /// <summary>Number of difficulty levels for questions.</summary>
    const int Difficulties = 5;

    /// <summary>Topic number that stands for questions that the player has written himself.</summary>
    const int OwnQuestions = 21;

    /// <summary>Whether each topic is selected, by the topic's number from 0. Number 21 stands for questions that the player has written himself.</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static Dictionary<int, bool> topicsSelected = DefaultTopics();

    /// <summary>Selected difficulty of the questions, from 1 (easy) to 4 (very hard); 0 mixes them.</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static int difficulty;
    [ResetOn(ResetEvent.ClientEnd)] public static ChampionshipStreamerSettings? instance;

    /// <summary>Name of the part that is shown: "choose" (topics or difficulty), "themes" (the topics) or "difficulty".</summary>
    public string state = "choose";

    Text titleText = null!, chooseSelectThemesText = null!, chooseSelectDifficultyText = null!, chooseSelectText = null!, difficulty_titleText = null!;
    Element BtnCreate = null!, BtnCreate_difficulty = null!, pageChoose = null!, pageThemes = null!, pageDifficulty = null!;
    Element[] themeBtns = [];

    static Dictionary<int, bool> DefaultTopics() => Enumerable.Range(0, Topics).Append(OwnQuestions).ToDictionary(key => key, key => key != OwnQuestions);

    public static void InitTopics() => topicsSelected = DefaultTopics();

    /// <summary>Whether a topic is selected. By default all are, except the questions that the player has written himself.</summary>
    static bool IsChosen(int key) => topicsSelected.GetValueOrDefault(key, key != OwnQuestions);

    /// <summary>Whether questions that the player has written himself are selected.</summary>
    public static bool HasOwnQuestions => IsChosen(OwnQuestions);

    /// <summary>The selected topics as a bit set: bit 0 for the first topic.</summary>
    public static int Themes => Enumerable.Range(0, Topics).Where(IsChosen).Sum(topic => 1 << topic);

    protected override void Created()
    {
        instance = this;
        themeBtns = [.. Node.GetAll<TopicButtons>().First().All, Node.Need<Element>("OWN")];
        InitTopics();
    }

    protected override void Shown()
    {
        topicsSelected[OwnQuestions] = false;
        Draw("choose");
    }

    protected override void Frame() => BtnCreate.GetOrAdd<Button>().Enabled = Themes != 0 || HasOwnQuestions;

    /// <summary>Shows a part of the settings by its name: "choose", "themes" or "difficulty".</summary>
    void Draw(string page)
    {
        state = page;
        pageChoose.SetActive(page == "choose");
        pageThemes.SetActive(page == "themes");
        pageDifficulty.SetActive(page == "difficulty");
        switch (page)
        {
            case "choose": DrawChoose(); break;
            case "themes": DrawThemes(); break;
            case "difficulty": DrawDifficulty(); break;
        }
    }

    void DrawChoose()
    {
        titleText.Value = Lang.Get("champ_floating_3").Replace('\n', ' ');
        chooseSelectThemesText.SetKey("champ_streamer_select_themes");
        chooseSelectDifficultyText.SetKey("champ_streamer_select_difficulty");
        chooseSelectText.SetKey("champ_streamer_select_separator");
    }

    void DrawThemes()
    {
        difficulty = 0;
        titleText.SetKey("friendly_game_select_categories");
        BtnCreate.SetText("Text", Lang.Get("champ_floating_3").Replace('\n', ' '));
        foreach (var (i, button) in themeBtns.Index()) TopicButtons.Mark(button, IsChosen(i < Topics ? i : OwnQuestions));
    }

    void DrawDifficulty()
    {
        BtnCreate_difficulty.SetText("Text", Lang.Get("champ_floating_3").Replace('\n', ' '));
        titleText.SetKey("champ_streamer_select_difficulty");
        difficulty_titleText.SetKey("champ_streamer_difficulty_title");
        InitTopics();
        for (var n = 0; n < Difficulties; n++)
        {
            pageDifficulty.Need<Text>($"difficulty_{n}Text").SetKey("champ_streamer_difficulty_" + n);
            pageDifficulty.Show($"BTN_{n}/High", n == difficulty);
        }
    }

    void OnChoose(string page) => Draw(page);

    /// <summary>Selects a topic, or deselects it if it was selected.</summary>
    /// <param name="key">Number of the topic from 0, or <see cref="OwnQuestions"/>.</param>
    void OnTopicsClick(int key)
    {
        SetTopicsSelected(key);
        Draw(state);
        ChampionshipScene.instance?.DrawCreatePage();
    }

    /// <summary>
    /// Selects a topic, or deselects it if it was selected. The player's own questions can only be selected if he has written each kind that the
    /// match needs.
    /// </summary>
    /// <param name="key">Number of the topic from 0, or <see cref="OwnQuestions"/>.</param>
    static void SetTopicsSelected(int key)
    {
        var choiceCount = Library_helper.qPrivCountData["active_mcq"].Int;
        var guessCount = Library_helper.qPrivCountData["active_gq"].Int;
        var lacksQuestions = ChampionshipScene.create_selectedRule switch
        {
            "" => false,
            "COOP" => choiceCount == 0,
            _ => choiceCount == 0 || guessCount == 0,
        };
        if (key == OwnQuestions && lacksQuestions) return;
        topicsSelected[key] = !IsChosen(key);
    }

    /// <summary>Selects the difficulty of the questions, from 1 (easy) to 4 (very hard); 0 mixes them.</summary>
    void OnDifficultyBtn(int level)
    {
        difficulty = level;
        Draw(state);
    }

    /// <summary>Asks the player to confirm that he wants to create the tournament.</summary>
    void OnCreate() => ChampionshipScene.instance?.OnStreamerSettingsPageClick();

    void OnBackBtn()
    {
        InitTopics();
        OnCloseBtn();
        Draw("choose");
    }

    void OnCloseBtn() => ChampionshipScene.instance?.DrawPage("CREATE", true);
}
