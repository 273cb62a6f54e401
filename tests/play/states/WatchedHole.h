/*
 * Sets up a round in which the mode's player watches an opponent play recorded or computed shots.
 * The constructor opens the hole, builds the opponent and subscribes to the events that raise the
 * counters. enter() puts the ball back on the tee and starts the wait; frame() launches the next
 * shot when it is due, runs the world and notes what can be seen. The handler for a stopped ball
 * and frame() work hand in hand through played, isFilmed and restSince, so time has to be advanced
 * with frame() for the counts to be right.
 */
#pragma once
#include <gtest/gtest.h>

#include "../PracticeRound.h"
#include "camera/flight/BallFlightCameraSequence.h"
#include "camera/flight/PuttingRollCameraSequence.h"
#include "camera/sequences/SwingCameraSequence.h"
#include "features/social/SocialUserServiceApi.h"
#include "features/social/UserInfoManager.h"
#include "play/computer/CPUGolferController.h"
#include "play/states/WaitForGameCompleteState.h"

namespace Game {

// Holds the wait open until the opponent's ball is in the cup or the test sets isOver. The
// condition of the base class has to be met in either case.
struct WaitUntilHoled final : WaitForGameCompleteState {
    bool isOver = false;  // whatever was played
    GolfCameraSequence* film() const { return cameraSequence.get(); }
    bool isWaitComplete() const override {
        return WaitForGameCompleteState::isWaitComplete() &&
               (isOver || opponentGolfer->ball->shotResultsData->isBallInCup);
    }
};

// Says who somebody is when the test lets it.
struct LateProfiles : SocialUserServiceApi {
    std::vector<Promise<SocialUserInfo>> asked;
    void answer() {
        // The list is emptied before the first promise resolves. A callback that asks again thus
        // adds to the new list and does not disturb this loop.
        for (auto& each : std::exchange(asked, {})) each.resolve(SocialUserInfo{.userId = "ken", .name = "Ken"});
    }
    // The caller gets a copy, and the promise kept in the list is the one that answer() resolves
    // later.
    Promise<SocialUserInfo> getSocialUserInfo(const std::string&) override { return asked.emplace_back(); }
    Promise<Pair<std::optional<SocialUserInfo>, NetworkIdentity>> getMySocialUserInfo() override { return {}; }
    void invalidateSocialUserInfo(const std::string&) override {}
    Promise<SocialUserInfo> updateUserName(const std::string&) override { return {}; }
    Promise<SocialUserInfo> updateUserProfileImage(std::string, const std::string&) override { return {}; }
    Promise<Map<std::string, std::string>> getFriendUserIds(SNID, const std::vector<std::string>&) override {
        return {};
    }
};

// The mode's player watches a second one, who plays a hole.
struct WatchedHole : PracticeRound {
    // Without shots that were played before, the computer thinks some out.
    WatchedHole(
        const char* course, int hole, int par, CPUGolferSimToScore::Shots recorded = {},
        const std::function<void()>& choosePlace = [] {})
        : shots(std::move(recorded)) {
        managers.add<UserInfoManager>();
        // Registered before the hole is opened, so that a profile asked for on the way there
        // already waits for answer().
        ServiceLocator::instance()->registerService<SocialUserServiceApi>(profiles);
        choosePlace();
        auto opened = open(course, hole, par);
        runUntil([&] { return opened.isResolved() && GameStateManager::instance()->getCurrentState(); });
        Golfer& local = *mode()->getGolfer();
        // Noted before anybody has played; teeUp() brings the opponent's ball back to this place
        // for each watch.
        tee = local.ball->position();
        opponent = Node::create("opponent").add<Golfer>();
        opponent->playerIndex = 1;
        opponent->ball = Ball::createBall("basic", false);
        opponent->ball->node().setParent(&opponent->node());
        opponent->ball->holePosition = local.ball->holePosition;
        opponent->setBall(local.inventoryBall, false);
        opponent->clubBag = ClubFactory::createClubBag(*player->user->inventory, *opponent);
        teeUp();
        if (shots.empty()) think(course, hole, par);

        wait = states.createGameState<WaitUntilHoled>(mode());
        wait->setGolfer(local);
        wait->getWatchModeUI()->afterLoad();  // as it is with a state that comes with its mode
        GameState::events().done.subscribe(&managers, [this](GameState& state) {
            // The done event is shared by all states, so those of other states have to be sorted
            // out first.
            if (&state != wait.get()) return;
            ++done;
            // The flag is cleared before the wait is entered, so it is entered again once and not
            // at each end that follows.
            if (std::exchange(entersAgain, false)) states.setGameState(*wait);
        });
        Ball::events().onBallStopped.subscribe(&managers, [this](Ball& ball) {
            if (&ball != opponent->ball.get()) return;
            // The pause before the next shot is counted from here.
            restSince = world.time.game;
            ++told;
            // A shot counts as filmed if at least one frame of its flight was. Taking the flag
            // back lets the next shot start without it.
            filmed += std::exchange(isFilmed, false);
            mode()->raiseShotResultsComplete(ball, GolfGameModeBaseDriver::determineHoleResult(played), nullptr,
                                             played);
        });
        eventBus().Subscribe<CameraCutToSequenceEvent>(&managers, [this](const auto&) { ++cuts; });
    }

    // Takes the hole back to its start: ball, tee shot, results and strokes, with the pause for
    // the first shot beginning now. The counters filmed, messages, cuts and done keep their
    // values, so a test that enters more than once has to reset those it reads.
    void teeUp() {
        opponent->ball->placeBallAtPosition(tee);
        opponent->shotSetupData->IsTeeShot = true;
        ShotSetupManager::instance()->setupInitialShot(*opponent, tee, false, false);
        *opponent->ball->shotResultsData = {};
        played = told = 0;
        restSince = world.time.game;
    }
    void think(const char* course, int hole, int par) {
        auto& computer = opponent->node().add<CPUGolferController>();
        auto keep = [this](const CPUGolferSimToScore::Shots& found) { shots = found; };
        const ShotContext::CourseParams where{course, hole, par, 0, 0};
        // The same function is passed for both callbacks, so the shots are kept whichever of them
        // is called.
        computer.simulateToScore(std::make_shared<ShotContext>(ShotContext::AiRules::DESIRED_STROKES, where, 0, 15.0f,
                                                               nullptr, par, -1.0f, -1.0f),
                                 keep, keep);
        runUntil([&] { return !shots.empty(); });
    }

    void enter() {
        // A ball that stopped only after teeing up would be counted as a shot of the new watch.
        runUntil([this] { return !opponent->ball->isBallInMotion(); });  // from the watch before
        teeUp();
        wait->isOver = false;
        wait->setWatchData(0, "ken", opponent.get(), 0, 0);
        states.setGameState(*wait);
    }

    // `pause`: seconds that the golfer takes for a shot.
    void frame(double pause, float delta = 1 / 60.0f) {
        Ball& ball = *opponent->ball;
        // A shot is due when one is left, the ball lies still and the pause is over. With a pause
        // of 4, a ball that came to rest at second 10 is played in the first frame after second
        // 14.
        if (std::size_t(played) < shots.size() && !ball.isBallInMotion() && world.time.game > restSince + pause) {
            const auto& shot = shots[std::size_t(played++)];
            // The ball gets copies, because the same shots are played again after each enter().
            ball.launchFromReplayData(std::make_shared<ShotSetupDataModel>(*shot.shotSetupData),
                                      std::make_shared<ShotReplayDataModel>(*shot.shotRecorder->replay));
        }
        constexpr double untilAnswer = 3;  // seconds of a shot's pause
        // With a pause of 4 the name comes a second before the shot. From then until the next
        // rest, whatever is asked is answered in the following frame.
        if (world.time.game > restSince + untilAnswer) profiles->answer();
        const float before = resultAlpha();
        world.frame(delta);
        // The opacity before and after the world's frame tells a result that fades in from one
        // that fades out.
        isResultComing = resultAlpha() > before;
        // A new film is noticed by comparison after the frame. It is subscribed to at the change
        // and not in each frame, and the mark of the film before is cleared.
        if (wait->film() != film) {
            film = wait->film();
            isFilmOver = false;
            if (film) film->doneEvent.subscribe(&managers, [this] { isFilmOver = true; });
        }
        // The mark stays until the ball stops. That happens inside the world's frame, and as the
        // ball is then no longer in motion, the frame in which it stops does not mark the next
        // shot.
        isFilmed |= ball.isBallInMotion() && isFlightFilmed();
        // Counts the frame in which a message appears, not each frame in which it is seen.
        messages += isMessageShown() && !wasMessageShown;
        wasMessageShown = isMessageShown();
    }

    bool isFlightFilmed() {
        auto* current = GolfCameraManager::instance()->CurrentSequence();
        // A sequence that is part of another one is judged by the whole. It must also follow the
        // opponent's ball, as the player's own flights do not count.
        if (current && current->partOf) current = current->partOf.get();
        return current && current->ball == opponent->ball &&
               (dynamic_cast<BallFlightCameraSequence*>(current) || dynamic_cast<PuttingRollCameraSequence*>(current));
    }
    // The stronger opacity of the two result labels, read from the group on each label's parent,
    // or 0 if neither is there.
    float resultAlpha() {
        float alpha = 0;
        for (auto* label : wait->getWatchModeUI()->node().findAllBelow<Label>())
            if (label->name() == "shotResultMessage" || label->name() == "shotDistance")
                alpha = std::max(alpha, label->node().parent()->get<CanvasGroup>()->alpha());
        return alpha;
    }
    bool isMessageShown() { return resultAlpha() > 0.5f; }
    // The label's presence is enough; its text and opacity are not looked at.
    bool isNamed() {
        for (auto* label : wait->getWatchModeUI()->node().findAllBelow<Label>())
            if (label->name() == "bottomText") return true;
        return false;
    }

    // All that can be seen of the wait, in words. A new one begins when any of it changes.
    std::string moment() {
        // The text must hold nothing that changes from frame to frame, such as the opacity itself,
        // or each frame would be a moment of its own. An opacity of 0.4 therefore reads as a
        // result that comes or goes, depending on what the last frame() saw.
        const float result = resultAlpha();
        std::string now = film ? film->name() : "no film";
        if (isFilmOver) now += " is over";
        if (opponent->ball->isBallInMotion()) now += ", the ball is on its way";
        if (result > 0)
            now += result >= 1 ? ", their result" : isResultComing ? ", their result comes" : ", their result goes";
        return now + (isNamed() ? ", their name" : "");
    }

    // Bound before the constructor's body runs, so the base class must have the manager ready by
    // then.
    GameStateManager& states = *GameStateManager::instance();
    Ref<Golfer> opponent;
    Ref<WaitUntilHoled> wait;
    std::shared_ptr<LateProfiles> profiles = std::make_shared<LateProfiles>();
    Ref<GolfCameraSequence> film;  // the one that the wait has chosen last
    CPUGolferSimToScore::Shots shots;
    Vec3 tee;
    double restSince = 0;
    bool isFilmed = false, isFilmOver = false, isResultComing = false, wasMessageShown = false, entersAgain = false;
    // played goes up at a launch and told when the ball stops, so told is one behind while a shot
    // is on its way.
    int played = 0, told = 0, filmed = 0, messages = 0, cuts = 0, done = 0;
};

}
