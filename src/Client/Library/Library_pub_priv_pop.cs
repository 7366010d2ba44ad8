namespace Vexillora.Client.Library;

/// <summary>Window that asks whether a new question is for all players, or only for the player's own matches.</summary>
public sealed class Library_pub_priv_pop : Component
{
    public Text title = null!, pubTitle = null!, pubMsg = null!, privTitle = null!, privMsg = null!;
    public Element pubCheck = null!, privCheck = null!;
    public Button okBtn = null!;

    /// <summary>Whether the player has chosen "for all players" or "only for my matches". Both are false until he has chosen.</summary>
    public bool pub, priv;

    protected override void Shown()
    {
        Choose(false, false);
        title.Value = Lang.Get("library_newq_pub_pop_title");
        pubTitle.Value = Lang.Get("library_newq_pub_pop_pub_title");
        pubMsg.Value = Lang.Get("library_newq_pub_pop_pub_msg");
        privTitle.Value = Lang.Get("library_newq_pub_pop_priv_title");
        privMsg.Value = Lang.Get("library_newq_pub_pop_priv_msg");
    }

    protected override void Frame() => okBtn.Enabled = pub || priv;

    void OnClose() => OnClick("close");

    public void OnClick(string id)
    {
        switch (id)
        {
            case "pub" when !pubCheck.ActiveSelf:
                Choose(true, false);
                Library_new_question.isPrivate = false;
                break;
            case "priv" when !privCheck.ActiveSelf:
                Choose(false, true);
                Library_new_question.isPrivate = true;
                break;
            case "ok" or "close":
                Node.FindAbove<Library_new_question>()?.OnPubPrivPopupClosed();
                Node.SetActive(false);
                break;
        }
    }

    /// <summary>
    /// Stores and marks for whom the new question is: for all players, or only for the player's own matches. Both values are false until he has
    /// chosen.
    /// </summary>
    void Choose(bool isPublic, bool isPrivate)
    {
        pub = isPublic;
        priv = isPrivate;
        pubCheck.SetActive(pub);
        privCheck.SetActive(priv);
    }
}
