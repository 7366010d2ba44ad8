namespace Vexillora.Client.Match;

/// <summary>A card that can lie on either side.</summary>
public sealed class FaceCard : Component
{
    public string state = "front", mytype = "";
    public float animSpeed = .2f;

    Element front = null!, back = null!;

    protected override void Created() => Binding.Fill(this, Node);

    public FaceCard SetType(string kind)
    {
        mytype = kind;
        Node.Need<Icon>("frontIcon").Picture = kind;
        return this;
    }

    public FaceCard SetValue(string value)
    {
        Node.Say("value", value == "free" ? "" : value);
        ((Element)Node).Tint = value == "free" ? "success" : "blue";
        return this;
    }

    public void DrawFrontSide() => Draw("front");
    public void DrawBackSide() => Draw("back");

    public void TurnFrontSide(bool withFx)
    {
        SoundManager.Play(SoundManager.instance.cardTurnSound);
        Turn(back, front, DrawFrontSide);
    }

    public void TurnBackSide() => Turn(front, back, DrawBackSide);

    void Draw(string side)
    {
        state = side;
        (front.ScaleX, back.ScaleX) = side == "front" ? (1, 0) : (0, 1);
    }

    void Turn(Element from, Element to, Action end) => World.Tweens.Start(Node, new Sequence()
        .Add(from.ScaleTo(0, 1, animSpeed).With(Ease.OutSine)).Add(to.ScaleTo(1, 1, animSpeed).With(Ease.OutSine)).Call(end));
}
