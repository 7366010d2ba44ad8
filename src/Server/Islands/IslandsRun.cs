using System.Text.Json.Nodes;
using Vexillora.Server.Matches;
using Vexillora.Server.Questions;

namespace Vexillora.Server.Islands;

/// <summary>
/// One game of the islands quiz, which a player plays alone: stages of ten multiple-choice questions, with a time limit for each question and for the
/// whole game.
/// </summary>
sealed class IslandsRun(int gameId, QuestionStore questions, string language, Action<JsonObject> send, Func<TimeSpan> clock, Random random)
{
    /// <summary>Game type by which clients recognize the islands quiz, a game for one player.</summary>
    public const int GameType = 60;

    const int QuestionsPerStage = 10;

    // Times in milliseconds.
    const int MaxQuestionTime = 15_000, MinQuestionTime = 8_000, TimeAtStart = 90_000, TimePerAnswer = 4_000, TimePerStage = 20_000;

    /// <summary>Milliseconds after which the quiz starts even if the client hasn't sent "ready".</summary>
    const int StartDelay = 8_000;

    /// <summary>Milliseconds to wait before the end of a stage is sent, so that the client can finish its animation.</summary>
    const int AnimationTime = 1_000;

    readonly HashSet<Question> alreadyAsked = new(ReferenceEqualityComparer.Instance);

    /// <summary>Boosters, such as "half" (removes two wrong answers), that the player has used in the current stage of ten questions.</summary>
    readonly HashSet<string> used = [];
    PosedQuestion? question;

    /// <summary>Time at which the remaining time in timeLeft was last updated.</summary>
    TimeSpan lastUpdate;

    /// <summary>Milliseconds that are left for the whole quiz.</summary>
    double timeLeft = TimeAtStart;

    /// <summary>Bonus time, in milliseconds, that the player has got since his client last received the quiz's state.</summary>
    int timeAdded;

    /// <summary>Number of the answer that the player has chosen; 0 for none.</summary>
    int chosen;

    /// <summary>Action that runs at the time <see cref="Due"/>.</summary>
    Action? next;

    public int GameId => gameId;

    /// <summary>
    /// Current state: "START" (before the first question), "ANSWER" (a question is open), "BROKEN" (wrong or too late; the player can go on if
    /// he gives up half of his time), "STAGE" (stage completed) or "END".
    /// </summary>
    public string State { get; private set; } = "START";
    public int Stage { get; private set; } = 1;

    /// <summary>Number of the question within the stage.</summary>
    public int Step { get; private set; } = 1;

    /// <summary>
    /// Time at which <see cref="Tick"/> must be called next, by the clock that was passed to the constructor; null while the quiz waits only for the
    /// player.
    /// </summary>
    public TimeSpan? Due { get; private set; }

    int QuestionTime => Math.Max(MinQuestionTime, MaxQuestionTime - 1000 * (Stage - 1));

    /// <summary>Starts the islands quiz. Only tests start it at a later question.</summary>
    /// <param name="stage">Number of the stage (ten questions each), from 1.</param>
    /// <param name="step">Number of the question within the stage, from 1 to 10.</param>
    /// <param name="seconds">Time limit for the whole quiz.</param>
    public void Begin(int stage = 1, int step = 1, double seconds = TimeAtStart / 1000)
    {
        Stage = Math.Max(1, stage);
        Step = Math.Clamp(step, 1, QuestionsPerStage);
        timeLeft = seconds * 1000;
        question = Pose();
        Schedule(StartDelay, Ask);
        SendState();
    }

    /// <summary>
    /// Handles an action: "ready", "answer" (with the answer's number as "value"), "save" (go on after a mistake, but give up half of the remaining
    /// time), "drop" (give up) or "continue" (next stage).
    /// </summary>
    public void Act(string action, int value)
    {
        switch (action, State)
        {
            case ("ready", "START") when next == Ask: Ask(); break;
            case ("answer", "ANSWER") when next == OnTimeOut && value is >= 1 and <= 4: Answer(value); break;
            case ("save", "BROKEN") when next is null:
                timeLeft /= 2;
                Continue();
                break;
            case ("drop", "BROKEN") when next is null: End(); break;
            case ("continue", "STAGE"):
                (Stage, Step) = (Stage + 1, 1);
                used.Clear();
                Ask();
                break;
        }
    }

    /// <summary>Does what is due, such as ending a question whose time is up.</summary>
    public void Tick()
    {
        var act = next;
        (next, Due) = (null, null);
        act?.Invoke();
    }

    /// <summary>Pauses the islands quiz while the player is offline. When he returns, an open question gets its full time again.</summary>
    public void Pause()
    {
        if (State == "ANSWER") SubtractTime();
        Due = null;
    }

    public void Resume()
    {
        if (State == "ANSWER" && next == OnTimeOut) StartQuestionTimer();
        else if (next is not null) Due = clock() + TimeSpan.FromMilliseconds(AnimationTime);
        SendState();
    }

    void Schedule(int milliseconds, Action act) => (next, Due) = (act, clock() + TimeSpan.FromMilliseconds(milliseconds));

    PosedQuestion Pose()
    {
        var source = questions.Choose(guess: false, language, 0, alreadyAsked, random);
        alreadyAsked.Add(source);
        return new PosedQuestion(source, random);
    }

    void Ask()
    {
        if (State != "START") question = Pose();
        State = "ANSWER";
        chosen = 0;
        StartQuestionTimer();
        SendState();
    }

    void StartQuestionTimer()
    {
        lastUpdate = clock();
        Schedule((int)Math.Min(QuestionTime, timeLeft), OnTimeOut);
    }

    /// <summary>Subtracts the time that the player has spent on the open question from the time for the whole quiz.</summary>
    void SubtractTime()
    {
        timeLeft = Math.Max(0, timeLeft - (clock() - lastUpdate).TotalMilliseconds);
        lastUpdate = clock();
    }

    void Answer(int answer)
    {
        SubtractTime();
        chosen = answer;
        if (answer != question!.RightAnswer)
        {
            Fail();
            return;
        }
        timeAdded = TimePerAnswer;
        timeLeft += timeAdded;
        Continue();
    }

    void OnTimeOut()
    {
        SubtractTime();
        if (timeLeft < 1) End();
        else Fail();
    }

    void Fail()
    {
        State = "BROKEN";
        (next, Due) = (null, null);
        SendState();
    }

    /// <summary>Asks the next question, or completes the stage after its tenth question.</summary>
    void Continue()
    {
        if (Step < QuestionsPerStage)
        {
            Step++; // also after a wrong answer, because clients recognize a new question by its number
            Ask();
        }
        else Schedule(AnimationTime, CompleteStage);
    }

    void CompleteStage()
    {
        timeLeft += TimePerStage;
        timeAdded += TimePerStage;
        State = "STAGE";
        SendState();
    }

    void End()
    {
        (State, timeLeft) = ("END", 0);
        SendState();
    }

    /// <summary>
    /// Uses a booster: "half" removes two wrong answers, "answ" shows how other players have answered (the server invents this). Neither costs a
    /// card, and each can be used once per stage.
    /// </summary>
    public void Use(string booster)
    {
        var reply = new JsonObject
        {
            ["type"] = "islandsbooster", ["booster"] = booster, ["error"] = "", ["wrongs"] = new JsonArray(), ["answers"] = new JsonArray(),
            ["average"] = 0, ["minimum"] = 0, ["maximum"] = 0,
        };
        if (booster is not ("half" or "answ") || State != "ANSWER" || next != OnTimeOut || !used.Add(booster)) reply["error"] = "not_available";
        else if (booster == "half") reply["wrongs"] = List(question!.PickTwoWrong(random));
        else reply["answers"] = List(question!.InventOpinions(random));
        send(reply);

        static JsonArray List(IEnumerable<int> numbers) => new([.. numbers.Select(number => (JsonNode)number)]);
    }

    /// <summary>Sends the player the whole state of his islands quiz, such as the question and the remaining time.</summary>
    void SendState()
    {
        var isRevealed = State is "BROKEN" or "END";
        var duration = State == "ANSWER" ? Math.Min(QuestionTime, timeLeft) : QuestionTime;
        send(new JsonObject
        {
            ["type"] = "islands",
            ["gameid"] = gameId,
            ["gametype"] = GameType,
            ["stage"] = Stage.ToString(),
            ["state"] = State,
            ["step"] = Step,
            ["maxsteps"] = QuestionsPerStage,
            ["gametime"] = (int)timeLeft,
            ["duration"] = (int)duration,
            ["timeadded"] = timeAdded,
            ["animtime"] = 900,
            ["animwaittime"] = 700,
            ["boosters"] = new JsonObject { ["half"] = Delay("half"), ["answ"] = Delay("answ"), ["skip"] = 0 },
            ["question"] = new JsonObject
            {
                ["theme"] = question!.Source.Topic,
                ["question"] = question.Source.Text,
                ["a1"] = question.Answers[0], ["a2"] = question.Answers[1], ["a3"] = question.Answers[2], ["a4"] = question.Answers[3],
                ["answer"] = isRevealed ? chosen : 0,
                ["good"] = isRevealed ? question.RightAnswer : 0,
            },
        });
        timeAdded = 0;
    }

    /// <summary>
    /// Returns how long the client must block a booster, in milliseconds. A used booster is blocked for longer than any question lasts.
    /// </summary>
    int Delay(string booster) => used.Contains(booster) ? MaxQuestionTime * 2 : 0;
}
