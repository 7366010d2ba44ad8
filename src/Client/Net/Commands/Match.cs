namespace Vexillora.Client.Net;

/// <summary>Chooses an area on the map. "value" is the area's number.</summary>
public class SelectVXGameAreaData() : ActionRecord("select") { public int value; }
/// <summary>
/// Answers a question. "value" is the chosen answer, 1 to 4, or the guessed number; "keyboard" tells whether the player confirmed a guess on a
/// physical keyboard.
/// </summary>
public class SendVXGameAnswerData(string action = "answer") : ActionRecord(action) { public int value; public bool keyboard; }
public class SendGameReadyData() : ActionRecord("ready");
/// <summary>Leaves a match: "leave" while it is running, "close" after the result. "value" is unused.</summary>
public class SelectVXLeaveActionData(string action = "leave") : ActionRecord(action) { public int value; }
/// <summary>Stops waiting for opponents. "value" is unused.</summary>
public class SelectVXCloseWaitData() : CommandRecord("cancelwait") { public int value; }
/// <summary>Fills the empty seats with bots instead of waiting for opponents.</summary>
public class SelectVXRobotData() : CommandRecord("startrobot");
/// <summary>Uses a booster (a help in matches), such as "half". "value" is the number of the area for which it is used; 0 if it needs none.</summary>
public class SendGameBoosterData() : Record("booster") { public string booster = ""; public int value; }
/// <summary>Sends a chat text or an emote, such as "Clapping", to everybody in the match. "value" is unused.</summary>
public class EmoteMsg() : Record("message") { public int value; public string message = ""; }
/// <summary>
/// Reports the current question as faulty. "message" is the reason: "wrong", "unclear" or "troll" (mischief); "value" is the question's topic.
/// </summary>
public class QuestionMarkingData() : ActionRecord("qmark") { public string message = ""; public int value; }
/// <summary>Rates the current question. "message" is "1" (good), "2" (so-so) or "3" (bad); "value" is the question's topic.</summary>
public class QuestionRateData() : ActionRecord("qrate") { public string message = ""; public int value; }
/// <summary>Joins team 1 or 2 ("value") in a mass duel (a match of two teams that vote); 0 leaves the team.</summary>
public class JoinValueMassGameData() : ActionRecord("massgame_join") { public int value; }
/// <summary>
/// Controls a mass duel (a match of two teams that vote). "action" is "massgame_start", "massgame_step" (starts the next step), "massgame_kill" (ends
/// the match for everybody) or "leave".
/// </summary>
public class SendMassGameStepData(string action) : ActionRecord(action);
public class SendIslandGameAnswerData() : ActionRecord("answer") { public int value; }
/// <summary>Continues the islands game (a quiz for one player) after a wrong answer. This costs half of the remaining time.</summary>
public class SendIslandGameSaveData() : ActionRecord("save");
/// <summary>Ends the islands game (a quiz for one player) after a wrong answer.</summary>
public class SendIslandGameDropData() : ActionRecord("drop");
public class SendIslandGameEndData() : ActionRecord("close");
public class SendIslandGameContinueData() : ActionRecord("continue");
public class InGameTutorialStepData() : ActionRecord("tutorial_step");
/// <summary>Older form of <see cref="SendVXGameAnswerData"/>. Unused.</summary>
public class SendCoopGameAnswerData() : ActionRecord("answer") { public int answer; }
/// <summary>Older form of <see cref="SelectVXGameAreaData"/>. Unused.</summary>
public class SelectCoopGameAreaData() : ActionRecord("select") { public int answer; }

/// <summary>Part of ConnectionManager that sends moves, boosters and chat messages during a match.</summary>
public partial class ConnectionManager
{
    /// <summary>Chooses an area on the map.</summary>
    public static void SelectVXGameArea(int area) => ConnV2.Send(new SelectVXGameAreaData { value = area });
    /// <summary>Sends the player's answer to a question with four answers.</summary>
    public static void SendVXGameAnswer(int answer) => ConnV2.Send(new SendVXGameAnswerData { value = answer });

    /// <summary>
    /// Sends the number that the player guesses as the answer to an estimation question, and whether he confirmed it on a physical keyboard
    /// ("keyboard").
    /// </summary>
    public static void SendVXGameGuess(int guess, bool keyboard) => ConnV2.Send(new SendVXGameAnswerData("guess") { value = guess, keyboard = keyboard });

    /// <summary>Tells the server that the match's screen has loaded, so that the match can begin.</summary>
    public static void SendGameReady() => ConnV2.Send(new SendGameReadyData());
    /// <summary>Leaves the running match.</summary>
    public static void SendVXLeaveCommand() => ConnV2.Send(new SelectVXLeaveActionData());
    /// <summary>Leaves the match after the result. Developers can also end a running match for everybody, unless it is ranked.</summary>
    public static void SendVXCloseCommand() => ConnV2.Send(new SelectVXLeaveActionData("close"));
    /// <summary>Stops waiting for opponents.</summary>
    public static void SendVXCloseWaitCommand() => ConnV2.Send(new SelectVXCloseWaitData());
    /// <summary>Fills the empty seats with bots instead of waiting for opponents.</summary>
    public static void SendVXRobotCommand() => ConnV2.Send(new SelectVXRobotData());

    /// <summary>Uses the booster that shows which answers other people chose.</summary>
    public static void SendCoopGameAnswBooster() => SendBooster("answ");
    /// <summary>Uses the booster that removes two wrong answers.</summary>
    public static void SendCoopGameHalfBooster() => SendBooster("half");
    /// <summary>Uses the booster that suggests a number for the guess.</summary>
    public static void SendGameAvgBooster() => SendBooster("aver");
    /// <summary>Uses the booster that shows a range in which the right number lies.</summary>
    public static void SendGameRangBooster() => SendBooster("rang");
    /// <summary>Uses the booster with which the player can attack an area that doesn't border on his own.</summary>
    public static void SendCoopGameWingsBooster(int area) => SendBooster("wings", area);
    /// <summary>Uses the booster that builds a fortress on an area, or adds a tower to the castle that stands there.</summary>
    public static void SendGameBuildFortressBooster(int area) => SendBooster("build", area);
    /// <summary>Unused. Sends the same command as <see cref="SendGameBuildFortressBooster"/>.</summary>
    public static void SendCoopGameBuildBooster(int area) => SendBooster("build", area);
    /// <summary>Uses a booster. "value" is the number of the area for which it is used; 0 if it needs none.</summary>
    static void SendBooster(string booster, int value = 0) => ConnV2.Send(new SendGameBoosterData { booster = booster, value = value });

    /// <summary>
    /// Sends an emote's id, the key of a ready-made text, or a typed text to the other players. "#TERID:" with the number of an area suggests this
    /// area to the partner.
    /// </summary>
    public static void SendEmoteMsg(string id) => ConnV2.Send(new EmoteMsg { message = id });

    /// <summary>Reports the current question as faulty.</summary>
    /// <param name="message">The reason: "wrong", "unclear" or "troll" (mischief).</param>
    /// <param name="value">Number of the question's topic, such as 1 for history.</param>
    public static void SendQuestionMarking(string message, int value) => ConnV2.Send(new QuestionMarkingData { message = message, value = value });
    /// <summary>Rates the current question. "message" is "1" (good), "2" (so-so) or "3" (bad), "value" the question's topic.</summary>
    public static void SendQuestionRate(string message, int value) => ConnV2.Send(new QuestionRateData { message = message, value = value });

    /// <summary>Joins a team in a mass duel (a match of two teams that vote); 0 leaves the team.</summary>
    public static void SendJoinValueMassGame(int team) => ConnV2.Send(new JoinValueMassGameData { value = team });

    /// <summary>Starts the next step of a mass duel (a match of two teams that vote). Only its host can do this.</summary>
    public static void SendMassGameStep() => ConnV2.Send(new SendMassGameStepData("massgame_step"));
    public static void SendMassGameStart() => ConnV2.Send(new SendMassGameStepData("massgame_start"));
    /// <summary>Ends a mass duel (a match of two teams that vote) for everybody.</summary>
    public static void SendMassGameKill() => ConnV2.Send(new SendMassGameStepData("massgame_kill"));
    /// <summary>Leaves a mass duel (a match of two teams that vote).</summary>
    public static void SendMassGameLeave() => ConnV2.Send(new SendMassGameStepData("leave"));

    public static void SendIslandGameAnswer(int answer) => ConnV2.Send(new SendIslandGameAnswerData { value = answer });
    /// <summary>Continues the islands game (a quiz for one player) after a wrong answer. This costs half of the remaining time.</summary>
    public static void SendIslandGameSave() => ConnV2.Send(new SendIslandGameSaveData());
    /// <summary>Ends the islands game (a quiz for one player) after a wrong answer.</summary>
    public static void SendIslandGameDrop() => ConnV2.Send(new SendIslandGameDropData());
    /// <summary>Leaves the islands game (a quiz for one player) after a stage or when the game is over.</summary>
    public static void SendIslandGameEnd() => ConnV2.Send(new SendIslandGameEndData());
    /// <summary>Begins the next stage of the islands game (a quiz for one player).</summary>
    public static void SendIslandGameContinue() => ConnV2.Send(new SendIslandGameContinueData());

    /// <summary>Closes the advisor's explanation for a new player, so that his practice match continues.</summary>
    public static void SendInGameTutorialStepData() => ConnV2.Send(new InGameTutorialStepData());

    /// <summary>Older form of <see cref="SendVXGameAnswer"/>. Unused.</summary>
    public static void SendCoopGameAnswer(int answer) => ConnV2.Send(new SendCoopGameAnswerData { answer = answer });
    /// <summary>Older form of <see cref="SelectVXGameArea"/>. Unused.</summary>
    public static void SelectCoopGameArea(int area) => ConnV2.Send(new SelectCoopGameAreaData { answer = area });
}
