/*
 * Plays single holes of a tournament round by touches, with one Referee object standing as
 * tournament and match service at once. A test builds the struct, calls enter(), and then either
 * alternates waitForTurn() and hit() or leaves a whole hole to playHole(). Waiting passes through
 * runUntil(), which also clears away what would keep the next turn from coming. Whether a hole is
 * over is read from the log of the referee's session, not from the screen.
 */
#pragma once
#include "../../replay/NoReplays.h"
#include "Referee.h"
#include "core/text/Translation.h"
#include "engine/log/Log.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/tournaments/round/TournamentGameModeController.h"
#include "features/tournaments/round/TournamentHoleCompleteStateUI.h"
#include "features/tournaments/round/TournamentTimesUpModalController.h"
#include "play/Finger.h"
#include "play/PracticeRound.h"
#include "play/modes/RemoteShotManager.h"

namespace Game {

// Somebody who plays a round by touches. A referee of the test stands in for service and server.
struct RefereedRound : PracticeRound {
    using Mode = TournamentGameModeController;

    explicit RefereedRound(std::vector<int> numbers = {3, 5}, std::shared_ptr<Device> device = plainDevice(),
                           std::shared_ptr<GraphicsDevice> graphics = nullptr)
        : PracticeRound(std::move(device), std::move(graphics)) {
        player->user->id = "ada";
        const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
        const auto& course = gameData->courseConfig.at("heron");
        std::vector<TournamentConfigItem::HoleInfo> holes;
        for (int number : numbers)
            holes.push_back(
                {.course = "heron", .hole = number, .configItem = course, .par = course->getHoleInfo(number)->par});
        referee = std::make_shared<Referee>(std::move(holes), "ada");
        // One object under both interfaces, so that tournament and match calls meet the same
        // state. It has to be registered before open() loads the mode.
        ServiceLocator::instance()->registerService<TournamentServiceApi>(referee);
        ServiceLocator::instance()->registerService<MatchServiceApi>(referee);
        ServiceLocator::instance()->registerService<ReplayServiceApi>(std::make_shared<NoReplays>());
        Node::create("ghosts").add<RemoteShotManager>();  // on a node of its own, which a mode switches off
    }

    ViewPromise open() { return loadWindow(tournamentGameMode, referee->info); }
    // False means that the window was still loading after 60 seconds. A load that failed throws
    // its own error instead, so that the test shows the cause.
    bool enter(int hole = 0) {
        referee->startHole(hole);
        const auto opened = open();
        const bool isSettled = runUntil([&] { return !opened.isPending(); });
        if (isSettled && !opened.isResolved()) opened.failure().rethrow();
        return isSettled;
    }
    Mode* round() { return dynamic_cast<Mode*>(GameModeManager::getCurrentGameMode()); }

    // Behind each hole the player turns the pages, and closes the notice that time is up.
    bool runUntil(const std::function<bool()>& isTrue, double atMost = 60) {
        auto goOn = [this] {
            auto* pages = round() ? round()->node().findBelow<TournamentHoleCompleteStateUI>() : nullptr;
            if (pages && pages->isShowing) pages->onContinue();
            UIView* window = UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView();
            if (auto* notice = dynamic_cast<TournamentTimesUpModalController*>(window)) notice->dismiss();
        };
        // goOn() runs before each check, and the comma drops its result: the value is that of
        // isTrue() alone.
        return PracticeRound::runUntil([&] { return goOn(), isTrue(); }, atMost);
    }

    bool isTurn() { return finger.canAim() || finger.canSwing() || finger.canPutt(); }
    bool waitForTurn(double atMost = 60) {
        return runUntil([&] { return isTurn(); }, atMost);
    }
    void hit() {
        if (finger.canPutt()) return void(finger.putt());
        if (finger.canAim()) finger.shoot();
        for (int i = 0; i < 600 && !finger.canSwing(); ++i) finger.wait(1);
        finger.swing();
    }
    // Plays up to the moment in which the hole counts as complete, or the round has gone elsewhere.
    bool playHole() {
        const int hole = round()->getCurrentHoleIndex(),
                  attempt = referee->session->log.lastHoleStartedEvent()->holeAttempt;
        auto isOver = [&] {
            // Pairs compare the hole first, then the attempt. Waiting for (1, 2), an end logged as
            // (1, 1) belongs to the attempt before and does not count, while (1, 2) or (2, 1)
            // does.
            const auto& ended = referee->session->log.lastHoleCompleteEvent();
            return ended && std::pair(ended->holeIndex, ended->holeAttempt) >= std::pair(hole, attempt);
        };
        while (!isOver() && runUntil([&] { return isTurn() || isOver(); }))
            if (!isOver()) hit();
        return isOver();
    }

    LogCapture log;
    std::shared_ptr<Referee> referee;
    std::function<void()> inEachFrame;
    double frameTook = 0;  // the last one, in seconds
    // The world moves on by this callback while the finger plays. frameTook covers the step alone,
    // since inEachFrame runs after it.
    Finger finger{world, [this] {
                      frameTook = stepTimed(world);
                      if (inEachFrame) inEachFrame();
                  }};
};

}
