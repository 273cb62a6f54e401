/*
 * Wraps a phone and a finger so that a test can let two such players play each other by touches.
 * Calls into the game go through speaks(), which makes this phone's world the current one, as
 * several worlds live side by side. act() makes the next move that the game allows, a listener
 * counts the strokes, and strokesOf() can be held against wordsFor() to check the panels.
 */
#pragma once
#include "../../Phone.h"
#include "../../play/Finger.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/interface/Label.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/match/H2HSimultaneousGameModeController.h"
#include "play/modes/GameModeManager.h"
#include "play/ui/GolfTextUtil.h"
#include "play/ui/PlayerHudElementController.h"

namespace Game {

// One of two who both play by touches.
struct TouchingPlayer {
    // Returns by value: a reference returned by the call would be copied.
    template <class F>
    auto speaks(F call) {
        World::Scope inHand(phone.world);
        return call();
    }
    TouchingPlayer(Phone& phone, std::function<void()> frame) : phone(phone), finger(phone.world, std::move(frame)) {
        speaks([this] {
            // A launch in this world counts as `played` if the ball belongs to the match's own
            // golfer, or else as `seen`. Launches outside a match are not counted. The handler
            // keeps `this`, so the player must stay where it was made.
            Ball::events().onBallLaunch.subscribe(&listener, [this](Ball& ball) {
                if (match()) ++(match()->getGolfer()->ball == &ball ? played : seen);
            });
        });
    }
    // Makes at most one move a call and none when the game takes no input, so it can be called
    // again and again.
    void act() {
        speaks([this] {
            if (finger.canPutt())
                (void)finger.putt();
            else if (finger.canAim())
                finger.shoot();
            else if (finger.canSwing())
                finger.swing(strength * FullSwingUI::PULL_BACK_AREA);
        });
    }
    // The player must be in the current match and have a golfer in this world, as the search
    // result is used without a check.
    const Ball& ballOf(const std::string& userId) {
        const auto session = speaks([] { return getService<H2HServiceApi>().getCurrentMatchSession(); });
        const auto golfers = phone.world.findAll<Golfer>(true);
        return *(*std::ranges::find(golfers, session->getPlayerIndex(userId), &Golfer::playerIndex))->ball;
    }
    // What the panel of that player says of the strokes.
    std::string strokesOf(const std::string& userId) {
        const bool isOther = userId != phone.user()->id;
        for (auto* panel : phone.world.findAll<PlayerHudElementController>(true))
            for (auto* label : panel->node().findAllBelow<Label>(Inactive::Include))
                if (panel->isOpponent == isOther && label->node().name() == "numShotsField") return label->text();
        return "no panel";
    }
    // What it should say after so many.
    std::string wordsFor(int strokes, bool isHoled) {
        return speaks([&] {
            if (!isHoled) return translate("common", "number-shots", {{"value", std::to_string(strokes)}});
            const HoleResult result = GolfGameModeBaseDriver::determineHoleResult(strokes);
            return translate("game", "label.shots-final", {{"value", GolfTextUtil::getHoleResultText(result)}});
        });
    }
    H2HSimultaneousGameModeController* match() {
        return speaks(
            [] { return dynamic_cast<H2HSimultaneousGameModeController*>(GameModeManager::getCurrentGameMode()); });
    }
    using State = H2HSimultaneousGameModeController::ModeState;
    bool isAtResults() { return match() && match()->modeState() == State::MATCH_RESULTS; }
    // Relies on the order of the enum: every state after LOAD_TIEBREAKER_HOLE counts, the results
    // too.
    bool isOnHole() { return match() && match()->modeState() > State::LOAD_TIEBREAKER_HOLE; }

    Phone& phone;
    Finger finger;
    engine::Object listener;
    int played = 0, seen = 0;  // shots
    // The share of the full pull-back area that a swing uses: 0.5 would pull half as far.
    float strength = 1;
};

}
