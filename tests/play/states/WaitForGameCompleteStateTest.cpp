#include "play/states/WaitForGameCompleteState.h"

#include <gtest/gtest.h>

#include "../PracticeRound.h"
#include "camera/flight/BallFlightCameraSequence.h"
#include "camera/flight/PuttingRollCameraSequence.h"
#include "camera/sequences/SwingCameraSequence.h"
#include "features/social/UserInfoManager.h"
#include "play/computer/CPUGolferController.h"
#include "play/states/MessageStates.h"
#include "play/ui/WatchModeUI.h"

namespace Game {

namespace {

struct WaitUntilHoled final : WaitForGameCompleteState {
    bool isOver = false;  // whatever he has played
    bool isWaitComplete() const override {
        return WaitForGameCompleteState::isWaitComplete() &&
               (isOver || opponentGolfer->ball->ballState == Ball::BallStates::BALLSTATE_SUNK);
    }
};

// The mode's player watches a second one, who plays a hole that the computer has thought out.
struct WatchedRound : PracticeRound {
    WatchedRound(const char* course, int hole, int par) {
        managers.add<UserInfoManager>();
        auto opened = open(course, hole, par);
        runUntil([&] { return opened.isResolved() && GameStateManager::instance()->getCurrentState(); });
        Golfer& local = *mode()->getGolfer();
        tee = local.ball->position();
        opponent = Node::create("opponent").add<Golfer>();
        opponent->playerIndex = 1;
        opponent->ball = Ball::createBall("basic", false);
        opponent->ball->node().setParent(&opponent->node());
        opponent->ball->holePosition = local.ball->holePosition;
        opponent->setBall(local.inventoryBall, false);
        opponent->clubBag = ClubFactory::createClubBag(*player->user->inventory, *opponent);
        teeUp();
        think(course, hole, par);

        wait = states.createGameState<WaitUntilHoled>(mode());
        wait->setGolfer(local);
        wait->getWatchModeUI()->afterLoad();  // as it is with a state that comes with its mode
        GameState::events().done.subscribe(&managers, [this](GameState& state) {
            if (&state != wait.get()) return;
            ++done;
            if (std::exchange(entersAgain, false)) states.setGameState(*wait);
        });
        Ball::events().onBallStopped.subscribe(&managers, [this](Ball& ball) {
            if (&ball != opponent->ball.get()) return;
            restSince = world.time.game;
            filmed += std::exchange(isFilmed, false);
            mode()->raiseShotResultsComplete(ball, GolfGameModeBaseDriver::determineHoleResult(played), nullptr,
                                             played);
        });
        eventBus().Subscribe<CameraCutToSequenceEvent>(&managers, [this](const auto&) { ++cuts; });
    }

    void teeUp() {
        opponent->ball->placeBallAtPosition(tee);
        opponent->shotSetupData->IsTeeShot = true;
        ShotSetupManager::instance()->setupInitialShot(*opponent, tee, false, false);
        *opponent->ball->shotResultsData = {};
        played = 0;
        restSince = world.time.game;
    }
    void think(const char* course, int hole, int par) {
        auto& computer = opponent->node().add<CPUGolferController>();
        auto keep = [this](const CPUGolferSimToScore::Shots& found) { shots = found; };
        const ShotContext::CourseParams where{course, hole, par, 0, 0};
        computer.simulateToScore(std::make_shared<ShotContext>(ShotContext::AiRules::DESIRED_STROKES, where, 0, 15.0f,
                                                               nullptr, par, -1.0f, -1.0f),
                                 keep, keep);
        runUntil([&] { return !shots.empty(); });
    }

    void enter() {
        teeUp();
        wait->isOver = false;
        wait->setWatchData(0, "bot:intro:1", opponent.get(), 0, 0);
        states.setGameState(*wait);
    }

    // `pause`: seconds that he takes for a shot.
    void frame(double pause, float delta = 1 / 60.0f) {
        Ball& ball = *opponent->ball;
        if (std::size_t(played) < shots.size() && !ball.isBallInMotion() && world.time.game > restSince + pause) {
            const auto& shot = shots[std::size_t(played++)];
            ball.launchFromReplayData(std::make_shared<ShotSetupDataModel>(*shot.shotSetupData),
                                      std::make_shared<ShotReplayDataModel>(*shot.shotRecorder->replay));
        }
        world.frame(delta);
        isFilmed |= ball.isBallInMotion() && isFlightFilmed();
        messages += isMessageShown() && !wasMessageShown;
        wasMessageShown = isMessageShown();
    }

    bool isFlightFilmed() {
        auto* current = GolfCameraManager::instance()->CurrentSequence();
        if (current && current->partOf) current = current->partOf.get();
        return current && current->ball == opponent->ball &&
               (dynamic_cast<BallFlightCameraSequence*>(current) || dynamic_cast<PuttingRollCameraSequence*>(current));
    }
    bool isFramed() { return dynamic_cast<SwingCameraSequence*>(GolfCameraManager::instance()->CurrentSequence()); }
    bool isMessageShown() {
        for (auto* label : wait->getWatchModeUI()->node().findAllBelow<Label>()) {
            const auto& name = label->node().name();
            const auto* ground = label->node().parent()->get<CanvasGroup>();
            if ((name == "shotResultMessage" || name == "shotDistance") && ground->alpha() > 0.5f) return true;
        }
        return false;
    }

    GameStateManager& states = *GameStateManager::instance();
    Ref<Golfer> opponent;
    Ref<WaitUntilHoled> wait;
    CPUGolferSimToScore::Shots shots;
    Vec3 tee;
    double restSince = 0;
    bool isFilmed = false, wasMessageShown = false, entersAgain = false;
    int played = 0, filmed = 0, messages = 0, cuts = 0, done = 0;
};

}

TEST(WaitForGameCompleteState, ShowsEachShotAndResultOfAHoleAndIsDoneOnce) {
    const struct {
        const char* course;
        int hole, par;
    } holes[] = {{"whisper", 3, 3}, {"whisper", 1, 4}, {"heron", 4, 5}};
    for (auto& [course, hole, par] : holes) {
        SCOPED_TRACE(std::string(course) + " " + std::to_string(hole));
        WatchedRound round(course, hole, par);
        ASSERT_FALSE(round.shots.empty());
        const int strokes = int(round.shots.size());
        round.enter();
        for (int i = 0; i < 180 * 60 && !round.done; ++i) round.frame(6);
        EXPECT_EQ(round.played, strokes);
        EXPECT_EQ(round.filmed, strokes);
        EXPECT_EQ(round.messages, strokes);
        for (int i = 0; i < 5 * 60; ++i) round.frame(6);
        EXPECT_EQ(round.done, 1);
        EXPECT_EQ(round.messages, strokes);
    }
}

// A wait that has ended films and tells nothing more, and the next one ends by itself.
TEST(WaitForGameCompleteState, EndsAtAnyMomentForGood) {
    enum Way { Left, Cancelled, Stopped };
    WatchedRound round("whisper", 3, 3);
    ASSERT_FALSE(round.shots.empty());
    round.shots.resize(1);
    auto& elsewhere = round.states.createGameState<PlaceGolferState>(round.mode());
    const struct {
        const char* name;
        std::function<bool()> isReached;
    } moments[] = {{"while it turns dark", [] { return true; }},
                   {"before the shot", [&] { return round.isFramed(); }},
                   {"in flight", [&] { return round.isFilmed; }},
                   {"with its result", [&] { return round.wasMessageShown; }}};
    constexpr float slow = 1 / 30.0f;
    for (auto& moment : moments)
        for (const Way way : {Left, Cancelled, Stopped}) {
            SCOPED_TRACE(std::string(moment.name) + ", " + std::to_string(way));
            round.enter();
            round.isFilmed = false;
            int frames = 0;
            do round.frame(3, slow);
            while (!moment.isReached() && ++frames < 900);
            ASSERT_LT(frames, 900);
            round.done = 0;
            if (way == Left) round.states.setGameState(elsewhere);
            if (way == Cancelled) round.states.cancelCurrentGameState();
            if (way == Stopped) round.wait->stopWait();
            round.cuts = round.messages = 0;
            for (int i = 0; i < 900 && (!round.played || round.opponent->ball->isBallInMotion()); ++i)
                round.frame(3, slow);
            for (int i = 0; i < 30; ++i) round.frame(3, slow);
            EXPECT_EQ(round.cuts, 0);
            EXPECT_EQ(round.messages, 0);
            EXPECT_EQ(round.done, way == Stopped);

            round.states.setGameState(*round.wait);
            round.wait->isOver = true;
            round.done = 0;
            for (int i = 0; i < 150; ++i) round.frame(3, slow);
            EXPECT_EQ(round.done, 1) << "entered again";
        }
    round.entersAgain = true;
    round.enter();
    round.wait->stopWait();
    EXPECT_FALSE(round.wait->isComplete()) << "the entry that began inside the end of the last one";
    EXPECT_FALSE(round.wait->cancelled);
}

}
