#include <cstdlib>

#include "TouchedMatch.h"
#include "core/time/TimeUtil.h"

// What may happen to a match at any moment of it. MATCH_STATES=all tries each with each state of the mode.
using namespace Game;

namespace {

using State = TouchedMatch::State;
using Hands = TouchedMatch::Hands;

enum class Trouble { OpponentForfeits, ShotIsRefused, HoleEndsInATie, AwayFor20s, AwayFor2min };

struct MatchMoment : TouchedMatch {
    // On the way to a state: some come only when something goes wrong.
    bool reach(State state) {
        using enum State;
        if (state == SHOW_TIE_RESULTS || state == LOAD_TIEBREAKER_HOLE) {
            if (!until([this] { return canPlay(); })) return false;
            endInTie();
            return until([&] { return isIn(state); }, Hands::Rest);
        }
        if (state == WAIT_FOR_SHOT_CONFIRMATION) {
            until([this] { return isIn(PLAY_SHOT) && mode()->getGolfer()->ball->isBallInMotion(); });
            ada.link->weather().isHanging = true;
            return until([&] { return isIn(state); }, Hands::Rest);
        }
        return until([&] { return isIn(state); }, state == TIMES_UP ? Hands::Rest : Hands::Play);
    }
    void endInTie() {
        change([this] { endHole(server, ada.user()->id, 0); });
    }
    void happens(Trouble trouble) {
        using enum Trouble;
        switch (trouble) {
            case OpponentForfeits: bob.speaks([this] { bob.h2h().sendForfeitMatchAction(); }); break;
            case ShotIsRefused: change([this] { adas().awaited.begin(server.now() - 60s, 40s); }); break;
            case HoleEndsInATie: endInTie(); break;
            case AwayFor20s: beAwayFor(20); break;
            case AwayFor2min: beAwayFor(120); break;
        }
    }
    void beAwayFor(double seconds) {
        ada.link->weather() = {};
        ada.link->cutSockets();  // the server notices it
        ada.world.pause(true);
        ada.world.frame();
        bob.run(seconds);
        ada.world.frame(float(seconds));
        ada.world.pause(false);
    }
    // Where the last shot that counted has left it, or on the tee.
    void expectBallInPlace() {
        const Ball& ball = *mode()->getGolfer()->ball;
        const auto& last = adas().lastShot;
        if (last && !last->ballSetupData.teeShot)
            EXPECT_LT(glm::distance(ball.position(), last->ballSetupData.pos), 1);
        else
            EXPECT_TRUE(mode()->getGolfer()->shotSetupData->IsTeeShot);
    }
};

}

// Each time the mode comes to the next shot or to the results by itself, with the ball where it belongs.
TEST(MatchStates, WhateverHappensThereIsAWayOn) {
    using enum State;
    constexpr State states[] = {
        WAIT_FOR_INPUT_START, WAIT_FOR_TIMER_START,       PREAIM_WAIT,          PLAY_SHOT,        TIMES_UP, END_OF_SHOT,
        SHOW_TIE_RESULTS,     WAIT_FOR_SHOT_CONFIRMATION, LOAD_TIEBREAKER_HOLE, WATCHING_OPPONENT};
    const bool isThorough = std::getenv("MATCH_STATES") != nullptr;
    for (int number = 0; const State state : states)
        for (const Trouble trouble : {Trouble::OpponentForfeits, Trouble::ShotIsRefused, Trouble::HoleEndsInATie,
                                      Trouble::AwayFor20s, Trouble::AwayFor2min}) {
            if (!isThorough && number++ % 12 != 0) continue;  // each event once
            SCOPED_TRACE(std::string(enumText(state)) + ", " + std::string(enumText(trouble)));
            MatchMoment game;
            game.meet();
            if (testing::Test::HasFatalFailure()) return;
            ASSERT_TRUE(game.reach(state)) << game.report();
            game.happens(trouble);
            game.ada.link->weather() = {};
            game.rest(7);
            ASSERT_TRUE(game.until([&] { return game.canPlay() || game.seesResults(); }, Hands::Rest)) << game.report();
            const bool isOver = trouble == Trouble::OpponentForfeits || trouble == Trouble::AwayFor2min;
            if (isOver) EXPECT_TRUE(game.seesResults()) << game.report();
            if (game.canPlay()) game.expectBallInPlace();
            if (testing::Test::HasFailure()) return;
        }
}

// Half a second on the line, and 50 ms left on the clock: the ball flies, and the server takes the shot. Whoever is
// killed in the moment behind finds it taken once, or not at all. MATCH_STATES=all kills him in each frame.
TEST(MatchStates, ABallLetGoInTheLastMomentCounts) {
    constexpr int nobodyIsKilled = -1;
    std::vector<int> moments{nobodyIsKilled, 0, 3, 30, 75};  // frames
    if (std::getenv("MATCH_STATES"))
        for (int frame = 1; frame <= 120; ++frame) moments.push_back(frame);
    for (const int killedAfter : moments) {
        SCOPED_TRACE(killedAfter);
        MatchMoment game;
        game.meet();
        if (testing::Test::HasFatalFailure()) return;
        Finger& finger = game.finger;
        ASSERT_TRUE(game.until([&] { return game.canPlay(); }, Hands::Rest)) << game.report();
        if (finger.canAim()) finger.shoot();
        ASSERT_TRUE(game.until([&] { return finger.canSwing(); }, Hands::Rest));
        game.ada.link->weather().delay = 500ms;
        const Instant end = *game.adas().awaited.inputEnd;
        finger.beforeLettingGo = [&] {
            while (TimeUtil::now() < end - 50ms) game.frame();
        };
        finger.swing();
        EXPECT_GT(TimeUtil::now(), end - 100ms);
        if (killedAfter == nobodyIsKilled) {
            ASSERT_TRUE(game.until([&] { return game.adas().strokes() > 0; }, Hands::Rest, 20)) << game.report();
            EXPECT_TRUE(game.adas().lastShot) << "it was not in time";
            continue;
        }
        for (int frames = 0; frames < killedAfter; ++frames) game.frame();
        game.ada.killAndStart();
        ASSERT_TRUE(game.until([&] { return game.canPlay(); }, Hands::Rest)) << game.report();
        EXPECT_LE(game.adas().strokes(), 1);
        game.expectBallInPlace();
    }
}

// Also not what he has opened himself.
TEST(MatchStates, NothingStandsBeforeTheBallInTheLastSecond) {
    MatchMoment game;
    game.meet();
    if (testing::Test::HasFatalFailure()) return;
    ASSERT_TRUE(game.until([&] { return game.canPlay(); }, Hands::Rest)) << game.report();
    const Instant end = *game.adas().awaited.inputEnd;
    game.ada.tap("chatButton");
    EXPECT_TRUE(game.ada.canTap("emojiBlueprint"));
    game.until([&] { return TimeUtil::now() > end - 400ms; }, Hands::Rest, 60);
    EXPECT_FALSE(game.ada.canTap("emojiBlueprint"));
}

TEST(MatchStates, WhatOneSaysTheOtherReads) {
    MatchMoment game;
    game.meet();
    if (testing::Test::HasFatalFailure()) return;
    std::string read;
    game.bob.speaks([&] {
        EventHub::instance()->subscribe<H2HChatMessagesUpdatedEvent>(
            &game.bob.listener, [&read](const H2HChatMessagesUpdatedEvent& event) {
                for (auto& message : event.chatMessages)
                    read = message.inGameChatItem()->getPreCannedTextChatItem()->id;
            });
    });
    ASSERT_TRUE(game.until([&] { return game.canPlay(); }, Hands::Rest)) << game.report();
    game.ada.tap("chatButton");
    ASSERT_TRUE(game.ada.shows(BlueprintPaths::H2HChatModal)) << game.ada.whatIsThere();
    int phrases = 0, pictures = 0;
    for (auto* item : game.ada.world.findAll<ChatMessageItem>())
        if (const auto* emoji = item->node().findBelow<WebImage>())
            pictures += emoji->image->sprite() != nullptr;
        else
            ++phrases;
    EXPECT_EQ(std::pair(phrases, pictures), std::pair(8, 12));
    game.ada.tapText("ingamechat", "chat-text-2");
    EXPECT_TRUE(game.until([&] { return read == "chat-text-2"; }, Hands::Rest, 5)) << read;
    EXPECT_TRUE(game.ada.canTap("chatButton")) << "the window is still there";
}
