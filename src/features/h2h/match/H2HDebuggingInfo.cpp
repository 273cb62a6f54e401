/*
 * Writes a match of two as text for the support, and lets testers hide parts of its interface.
 * getDebuggingInfo() joins the server, the states of the mode, both players and the event log.
 * Events from the server pass through textOf(), which has figuresOf() choose the figures by the
 * kind of event, while local items are written directly with a label of their own. SwitchedParts
 * shares no data with this and acts only on the letters it is given.
 */
#include "core/services/ServiceLocator.h"
#include "engine/describe/Fields.h"
#include "engine/interface/Group.h"
#include "engine/text/PlainText.h"
#include "features/h2h/match/H2HSimultaneousGameModeController.h"
#include "net/commands/GameServerProxy.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

// What the support reads of a match of two.
static std::string resultsOf(const HoleCompleteEvent& hole) {
    std::string all;
    // An entry reads like "u1=(Strokes=3 Completed=0 DistanceToHole=4.20)". An unknown distance is
    // printed as -1.00.
    for (auto& entry : hole.results)
        all += formatted(" %s=(Strokes=%d Completed=%d DistanceToHole=%.2f)", entry.userId.c_str(), entry.score,
                         entry.holeCompleted, double(entry.distanceToOuterLip().value_or(-1)));
    return all;
}

static std::string figuresOf(const MatchEvent& event, const MatchSession& match) {
    // The first type that fits decides, so within this branch the special kinds of shot events are
    // tried before the general text at its end.
    if (auto* shot = dynamic_cast<const ShotEvent*>(&event)) {
        const std::string which =
            formatted("ShotIndex=%d Player=%s", shot->shotIndex, match.getPlayerDebugType(shot->userId));
        if (auto* input = dynamic_cast<const ShotInputStartedEvent*>(shot))
            return which + " TimerStart=" + toText(input->timerStartTime);
        if (auto* timer = dynamic_cast<const ShotTimerStartedEvent*>(shot))
            return which + " Start=" + toText(timer->inputStartTime) + " End=" + toText(timer->inputEndTime);
        const auto* complete = dynamic_cast<const ShotInputCompleteEvent*>(shot);
        // Shot events that are neither of the two kinds above nor a ShotInputCompleteEvent also
        // end here, and print "Received=False".
        return which + (complete && complete->receivedShot ? " Received=True" : " Received=False");
    }
    if (auto* hole = dynamic_cast<const HoleEvent*>(&event)) {
        const auto* complete = dynamic_cast<const HoleCompleteEvent*>(hole);
        // The players' results follow only for a completed hole; other hole events give the index
        // alone.
        return "HoleIndex=" + std::to_string(hole->holeIndex) + (complete ? resultsOf(*complete) : "");
    }
    return "MatchId=" + event.matchId;
}

// Its time, its kind and its figures.
static std::string textOf(const MatchEvent& event, const MatchSession& match) {
    // The word "received" is as wide as the padded "local" in getDebuggingInfo(), so the two kinds
    // of lines stay aligned.
    return toText(event.timestamp) + ": received: " + subtypeName(event) + ": " + figuresOf(event, match);
}

std::string H2HSimultaneousGameModeController::getDebuggingInfo() const {
    // Without a session there is no match to describe, and the text is empty.
    if (!h2hSession) return {};
    // The state manager, its current state, the server and the computer opponent may each be
    // absent, and each is tested. Without a server the text says "<null>"; without a computer
    // opponent it says NONE and "REAL PLAYER".
    const GameState* state = gameStateMgr ? gameStateMgr->getCurrentState() : nullptr;
    const GameServerProxy* server = getService<ConnectionServiceApi>().serverProxy();
    return "serverId: " + (server ? server->serverId() : "<null>") + "\n" + text() +
           "\ncurrentModeState: " + std::string(enumText(modeState())) +
           "\ncurrentState: " + (state ? state->text() : "") +
           "\ncurrentCPUState: " + std::string(enumText(computer ? computer->state() : ComputerOpponent::State::NONE)) +
           formatted("\nlocalPlayer H/S[%d/%d] userId=", currentHoleIndex, shotIndex()) + sides.user.userId +
           formatted("\nopponentPlayer %s H[%d] userId=", computer ? "BOT PLAYER" : "REAL PLAYER",
                     sides.opponent.holeIndex) +
           sides.opponent.userId + "\n" +
           eventLog([this](const MatchEvent& event) { return textOf(event, match()); },
                    [](const EventItem& item) { return toText(item.timeStamp) + ": local   : " + item.eventData; });
}

// Lets testers hide parts of a match's interface, and show them again: "fw" switches the flag's distance and the wind.
// Hidden parts go on working; they only cannot be seen.
class SwitchedParts final : public Component {
public:
    // The letters are handled one after the other, so "ff" on a visible flag hides it and shows it
    // again. Letters without a part are ignored.
    void debugHideUI(std::string letters) {
        for (char letter : letters) {
            if (letter == 'f') turn(flagPart);
            if (letter == 'w') turn(windPart);
            if (letter == 'c') turn(chatPart);
            if (letter == 'v') turn(playersPart);
            if (letter == 'e') turn(exitPart);
        }
    }
    static void describe(Fields<SwitchedParts>& f) {
        using S = SwitchedParts;
        f("flagPart", &S::flagPart), f("windPart", &S::windPart), f("chatPart", &S::chatPart);
        f("playersPart", &S::playersPart), f("exitPart", &S::exitPart);
        f.method("debugHideUI", &S::debugHideUI);
    }

private:
    // An alpha above 0 counts as shown. A part at 0.5 goes to 0, and comes back at 1 rather than
    // 0.5.
    static void turn(const Ref<CanvasGroup>& part) { part->setAlpha(part->alpha() > 0 ? 0 : 1); }
    Ref<CanvasGroup> flagPart, windPart, chatPart, playersPart, exitPart;
};
static const ComponentClass<SwitchedParts> switchedPartsClass("SwitchedParts");

}
