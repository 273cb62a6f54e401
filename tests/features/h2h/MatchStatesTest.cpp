/*
 * Brings a match between Ada, whose game is played by touch, and Bob, a scripted client, to a
 * chosen moment, lets something go wrong there, and checks that the match still goes on or ends.
 * The tests share one order: meet starts the match, reach or until runs it to the moment, happens
 * causes the trouble, and until waits for the way out. Hands::Play lets Ada play meanwhile,
 * Hands::Rest leaves her screen alone. meet can fail fatally, so each test asks for that before it
 * goes on. The server's own match is read for what counts, Ada's screen for what she is told.
 */
#include "../../Switches.h"
#include "PassTime.h"
#include "TouchedMatch.h"
#include "core/time/TimeUtil.h"
#include "engine/net/Peer.h"
#include "features/h2h/match/MatchChat.h"
#include "models/HoleResult.h"
#include "play/ui/GolfTextUtil.h"
#include "play/ui/PreAimStateUI.h"

// What may happen to a match at any moment of it. MATCH_STATES=all tries each with each state of the mode,
// MATCH_CLOCKS=all whatever happens to clocks, MATCH_CLOCKS="80 20" twenty of it.
using namespace Game;

namespace {

using State = TouchedMatch::State;
using Hands = TouchedMatch::Hands;

enum class Trouble { OpponentForfeits, ShotIsRefused, HoleEndsInATie, AwayFor20s, AwayFor2min };

// Adds to the touched match the ways into states that do not come by themselves, and the troubles
// to be met there.
struct MatchMoment : TouchedMatch {
    // On the way to a state: some come only when something goes wrong.
    bool reach(State state) {
        using enum State;
        // These states follow only a tied hole. Ada must be able to play first, so that there is a
        // hole to end, and then nobody touches the screen while the state comes.
        if (state == SHOW_TIE_RESULTS || state == LOAD_TIEBREAKER_HOLE) {
            if (!until([this] { return canPlay(); })) return false;
            endInTie();
            return until([&] { return isIn(state); }, Hands::Rest);
        }
        // This state shows only while the server's answer is missing. The link hangs once the ball
        // is in motion, not before, and it still hangs when reach returns, so the caller has to
        // mend it.
        if (state == WAIT_FOR_SHOT_CONFIRMATION) {
            until([this] { return isIn(PLAY_SHOT) && mode()->getGolfer()->ball->isBallInMotion(); });
            ada.link->weather().isHanging = true;
            return until([&] { return isIn(state); }, Hands::Rest);
        }
        // Time runs out only for somebody who does not play, so TIMES_UP is reached with the hands
        // at rest and the other states by playing.
        return until([&] { return isIn(state); }, state == TIMES_UP ? Hands::Rest : Hands::Play);
    }
    void endInTie() {
        change([this] { endHole(server, ada.user()->id, 0); });
    }
    void happens(Trouble trouble) {
        using enum Trouble;
        switch (trouble) {
            case OpponentForfeits: bob.speaks([this] { bob.h2h().sendForfeitMatchAction(); }); break;
            // The shot awaited from Ada is made to begin 60 seconds ago with 40 seconds to play,
            // so its time ended 20 seconds ago and whatever she sends now is too late.
            case ShotIsRefused: change([this] { adas().awaited.begin(server.now() - 60s, 40s); }); break;
            case HoleEndsInATie: endInTie(); break;
            case AwayFor20s: beAwayFor(20); break;
            case AwayFor2min: beAwayFor(120); break;
        }
    }
    // Ada's world gets one frame to take note of the pause and then stands still while Bob's game
    // runs on. Her absence then comes as a single long frame, as it does for a game brought back
    // from the background. The weather is reset first so that a link left hanging by reach does
    // not mix with it.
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
    // Ten states with five troubles make 50 pairs. The short run takes numbers 0, 12, 24, 36 and
    // 48; as 12 leaves 2 when divided by 5, the troubles come as 0, 2, 4, 1 and 3. Number 36, for
    // instance, is a refused shot while waiting for its confirmation. Adding a state or a trouble
    // shifts these pairs.
    const bool isThorough = bool(switches::matchStates);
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
            // Mends the link that reach may have left hanging, or no answer could lead Ada on.
            game.ada.link->weather() = {};
            // Gives the trouble time to show. Asked at once, canPlay could still speak of the
            // moment before it.
            game.rest(7);
            ASSERT_TRUE(game.until([&] { return game.canPlay() || game.seesResults(); }, Hands::Rest)) << game.report();
            // Two minutes away must cost the match, as a forfeit ends it. After 20 seconds either
            // way on is accepted.
            const bool isOver = trouble == Trouble::OpponentForfeits || trouble == Trouble::AwayFor2min;
            if (isOver) EXPECT_TRUE(game.seesResults()) << game.report();
            if (game.canPlay()) game.expectBallInPlace();
            if (testing::Test::HasFailure()) return;
        }
}

namespace {

enum class Whose { Adas, Bobs, Servers, AllSleep, AdaSleeps, BobSleeps, BothSleep };

// Lets clocks jump and machines sleep in the middle of a match. This happens takes other arguments
// than the one in MatchMoment and hides it for objects of this type.
struct MatchOfClocks : MatchMoment {
    // A clock is set, or machines sleep, for so long. The server runs on neither of the two machines.
    void happens(Whose whose, Duration leap) {
        // The world hands out its clock as const and by its base type. The cast to a reference
        // throws if it is not a ManualClock, so a wrong set-up is noticed here.
        auto& adasClock = const_cast<ManualClock&>(dynamic_cast<const ManualClock&>(ada.world.clock()));
        const double length = toSeconds(leap);
        switch (whose) {
            case Whose::Adas:  // the links know the server's time by the clocks of the two, and Bob's follows Ada's
            case Whose::Bobs:
                // Moving the clocks by an hour and clockAhead by minus an hour leaves the server's
                // time as the links reckon it where it was: 13:00 on the phone less one hour is
                // still 12:00. Without the second step this would be a jump of the server's clock
                // as well.
                adasClock.set(adasClock.utc() + leap);
                bob.clock->set(adasClock.utc());
                for (auto* link : {ada.link.get(), bob.link.get()}) link->weather().clockAhead -= leap;
                break;
            // The players' clocks stay and only the offset changes, which is how a jump of the
            // server's clock looks from their side.
            case Whose::Servers:
                for (auto* link : {ada.link.get(), bob.link.get()}) link->weather().clockAhead += leap;
                break;
            // Nothing takes a step in between: Ada gets the whole time in one frame, and Bob's
            // clock moves by the same amount.
            case Whose::AllSleep:
                ada.world.frame(float(length));
                bob.clock->advance(length);
                break;
            // Bob goes on in steps of his own frame time while Ada's world gets no frame. She
            // wakes up with one frame as long as the whole sleep.
            case Whose::AdaSleeps:
                pass(length, {ada.link.get()}, [this] {
                    bob.playOn(), bob.world.frame(bob.frameTime);
                    return bob.frameTime;
                });
                ada.world.frame(float(length));
                break;
            case Whose::BobSleeps:
                // The flag has to be up during pass, where until moves the match on, and down
                // again before the test continues. The condition in until is false throughout, so
                // each step plays for a second and reports how much time really went by. Bob's
                // clock catches up at the end.
                isBobAsleep = true;
                pass(length, {bob.link.get()}, [this] {
                    const double before = ada.world.time.real;
                    until([] { return false; }, Hands::Play, 1);
                    return ada.world.time.real - before;
                });
                isBobAsleep = false;
                bob.clock->advance(length);
                break;
            // With both asleep no game moves the server, so it is stepped here, by 0.25 seconds at
            // a time from one fixed beginning; a minute makes 240 steps.
            case Whose::BothSleep: {
                const Instant begin = server.now();
                double passed = 0;
                pass(length, {ada.link.get(), bob.link.get()}, [&] {
                    server.step(begin + seconds(passed += 0.25));
                    return 0.25;
                });
                ada.world.frame(float(length));
                bob.clock->advance(length);
                break;
            }
        }
    }
    // Those who are awake go on step by step. The server's port lets go of those from whom it hears nothing.
    static void pass(double length, const std::vector<LocalLink*>& asleep, const std::function<double()>& step) {
        const double silence = toSeconds(ServerPort::Limits().silence);
        for (double passed = 0; passed < length;) {
            const bool wasHeard = passed < silence;
            passed += step();
            if (wasHeard && passed >= silence)
                for (LocalLink* link : asleep) link->cutSockets();
        }
    }
    // Whatever one sees of the other.
    std::pair<int, int> bobsShot() {
        const H2HSide* side = match() ? match()->sideOf(bob.user().id) : nullptr;
        return side ? std::pair(side->awaited.holeIndex, side->strokes()) : std::pair(-1, 0);
    }
    // Strokes that were counted without a shot.
    int lostBy(const std::string& userId) {
        int lost = 0;
        const auto session = getService<H2HServiceApi>().getCurrentMatchSession();
        for (auto& event : session->log.events()) {
            auto* complete = dynamic_cast<const ShotInputCompleteEvent*>(event.get());
            lost += complete && complete->userId == userId && !complete->receivedShot;
        }
        return lost;
    }
};

}

// Nobody waits for longer than 70 s, nobody loses a stroke that they could have played, and the match has its end.
TEST(MatchStates, NoClockTakesAStroke) {
    using enum H2HSimultaneousGameModeController::ModeState;
    struct Case {
        Whose whose;
        Duration leap;
    };
    std::vector<Case> cases;
    // Three clocks, four leaps and both directions make 24 cases; the four sleeps follow as
    // numbers 24 to 27. With ten states that gives 280 numbers. The order matters, since the
    // sample and the numbers given by the switch count on it.
    for (const Whose whose : {Whose::Servers, Whose::Adas, Whose::Bobs})
        for (const Duration leap : {Duration(20s), Duration(1min), Duration(1h), Duration(24h)})
            cases.push_back({whose, leap}), cases.push_back({whose, -leap});
    for (const Whose whose : {Whose::AllSleep, Whose::AdaSleeps, Whose::BobSleeps, Whose::BothSleep})
        cases.push_back({whose, 1min});
    constexpr TouchedMatch::State states[] = {
        WAIT_FOR_INPUT_START, WAIT_FOR_TIMER_START,       PREAIM_WAIT,          PLAY_SHOT,        TIMES_UP, END_OF_SHOT,
        SHOW_TIE_RESULTS,     WAIT_FOR_SHOT_CONFIRMATION, LOAD_TIEBREAKER_HOLE, WATCHING_OPPONENT};
    std::size_t first = 0, count = std::size(states) * cases.size();
    const char* wanted = switches::matchClocks.text();
    const bool isThorough = wanted != nullptr;
    // The text "all" holds no numbers, so sscanf changes nothing and the full range stays. "80 20"
    // sets both, and the loop stops at the last case even if the count goes beyond it.
    if (isThorough) std::sscanf(wanted, "%zu %zu", &first, &count);
    const std::set<std::size_t> sample{60, 84, 97, 108, 109, 111};  // leaps and sleeps, mostly when Ada is to play
    for (std::size_t number = first; number < std::min(first + count, std::size(states) * cases.size()); ++number) {
        // The number divided by 28 gives the state, the remainder the case. 97 is state 3,
        // PLAY_SHOT, with case 13: Ada's clock set back by an hour.
        const State state = states[number / cases.size()];
        const auto [whose, leap] = cases[number % cases.size()];
        if (!isThorough && !sample.contains(number)) continue;
        SCOPED_TRACE(std::to_string(number) + ": " + std::string(enumText(state)) + ", " +
                     std::string(enumText(whose)) + " " + toText(leap));
        MatchOfClocks game;
        game.meet();
        if (testing::Test::HasFatalFailure()) return;
        ASSERT_TRUE(game.reach(state)) << game.report();
        const std::string adas = game.ada.user()->id, bobs = game.bob.user().id;
        // In TIMES_UP Ada has already let her time run out, so that stroke is allowed for
        // beforehand and not blamed on the clocks.
        const int adasBefore = game.lostBy(adas) + (state == TIMES_UP), bobsBefore = game.lostBy(bobs);
        game.ada.link->weather().isHanging = false;
        game.happens(whose, leap);
        game.rest(1);
        // Taken a second after the event, so that a step Bob makes because of the jump itself does
        // not yet pass for the match going on.
        const auto bobsShot = game.bobsShot();
        const auto goesOn = [&] { return game.canPlay() || game.seesResults() || game.bobsShot() != bobsShot; };
        ASSERT_TRUE(game.until(goesOn, Hands::Rest, 70)) << game.report();
        // Lets the match run on so that late effects of the jump get into the log. It need not end
        // within this minute, hence no check.
        game.until([&] { return game.seesResults(); }, Hands::Play, 60);
        const bool isBothAsleep = whose == Whose::BothSleep;
        // The bool counts as 0 or 1: whoever slept may lose one stroke, whoever was awake none.
        EXPECT_LE(game.lostBy(adas) - adasBefore, isBothAsleep || whose == Whose::AdaSleeps) << game.report();
        EXPECT_LE(game.lostBy(bobs) - bobsBefore, isBothAsleep || whose == Whose::BobSleeps) << game.report();
        const auto session = getService<H2HServiceApi>().getCurrentMatchSession();
        EXPECT_EQ(session->forfeitUserId(), "") << "a minute takes nobody's match: " << game.report();
        // Bob gives up only now, after forfeitUserId was found empty. It shows that the match can
        // still come to its end after the trouble.
        game.bob.speaks([&] { game.bob.h2h().sendForfeitMatchAction(); });
        EXPECT_TRUE(game.until([&] { return game.seesResults(); }, Hands::Play, 70)) << game.report();
        // The short run stops at the first failure, while a thorough one goes on and gathers the
        // other numbers that fail.
        if (testing::Test::HasFailure() && !isThorough) return;
    }
}

// Half a second on the line, and 50 ms left on the clock: the ball flies, and the server takes the shot. A player whose
// game is killed right after that finds the shot taken once, or not at all. MATCH_STATES=all kills it in each frame.
TEST(MatchStates, ABallLetGoInTheLastMomentCounts) {
    constexpr int nobodyIsKilled = -1;
    std::vector<int> moments{nobodyIsKilled, 0, 3, 30, 75};  // frames
    if (switches::matchStates)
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
        // The delay starts only when the club is ready, so that it does not slow the way there.
        // Let go 50 ms before the end and half a second on the line, the shot arrives some 450 ms
        // too late by the server's clock and must still be taken.
        game.ada.link->weather().delay = 500ms;
        const Instant end = *game.adas().awaited.inputEnd;
        // Runs while the finger is still down, and so holds the swing back until 50 ms are left.
        finger.beforeLettingGo = [&] {
            while (TimeUtil::now() < end - 50ms) game.frame();
        };
        finger.swing();
        // Makes sure that the ball was really let go so late. An earlier swing would pass the rest
        // without testing anything.
        EXPECT_GT(TimeUtil::now(), end - 100ms);
        if (killedAfter == nobodyIsKilled) {
            ASSERT_TRUE(game.until([&] { return game.adas().strokes() > 0; }, Hands::Rest, 20)) << game.report();
            // A stroke alone proves little, as time running out counts one too. Only a stored shot
            // shows that the ball was accepted.
            EXPECT_TRUE(game.adas().lastShot) << "it was not in time";
            continue;
        }
        for (int frames = 0; frames < killedAfter; ++frames) game.frame();
        game.ada.killAndStart();
        ASSERT_TRUE(game.until([&] { return game.canPlay(); }, Hands::Rest)) << game.report();
        // None if the message was lost with the game, one if it had got through. Two would mean
        // that the new start has sent it or counted it again.
        EXPECT_LE(game.adas().strokes(), 1);
        game.expectBallInPlace();
    }
}

// Not even what the player has opened.
TEST(MatchStates, NothingStandsBeforeTheBallInTheLastSecond) {
    MatchMoment game;
    game.meet();
    if (testing::Test::HasFatalFailure()) return;
    ASSERT_TRUE(game.until([&] { return game.canPlay(); }, Hands::Rest)) << game.report();
    const Instant end = *game.adas().awaited.inputEnd;
    game.ada.tap("chatButton");
    // The window must be seen open first, or its absence at the end would tell nothing.
    EXPECT_TRUE(game.ada.canTap("emojiBlueprint"));
    // The window has to be gone when fewer than 400 ms are left, with nobody having closed it.
    game.until([&] { return TimeUtil::now() > end - 400ms; }, Hands::Rest, 60);
    EXPECT_FALSE(game.ada.canTap("emojiBlueprint"));
}

TEST(MatchStates, WhatOneSaysTheOtherReads) {
    MatchMoment game;
    game.meet();
    if (testing::Test::HasFatalFailure()) return;
    std::string read;
    // Subscribed within speaks, so that the listener belongs to Bob's side and hears what reaches
    // him, not what Ada's own game reports.
    game.bob.speaks([&] {
        EventHub::instance()->subscribe<H2HChatMessagesUpdatedEvent>(
            &game.bob.listener, [&read](const H2HChatMessagesUpdatedEvent& event) {
                for (auto& message : event.chatMessages)
                    read = message.inGameChatItem()->getPreCannedTextChatItem()->id;
            });
    });
    ASSERT_TRUE(game.until([&] { return game.canPlay(); }, Hands::Rest)) << game.report();
    game.ada.tap("chatButton");
    ASSERT_TRUE(game.ada.shows(h2hChatModal)) << game.ada.whatIsThere();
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

// Bob has holed out before Ada's game has started anew. Ada reads Bob's result, as if she had seen it.
TEST(MatchStates, WhoComesBackReadsHowTheOtherOneHasPlayed) {
    MatchMoment game;
    // Shots count from 0, so shot 4 is Bob's fifth stroke. That is why the result expected below
    // is that of five.
    game.bob.strokes = [](int, int shot) { return MatchClient::Stroke{.isHoled = shot == 4, .feet = 70, .after = 1}; };
    game.meet();
    if (testing::Test::HasFatalFailure()) return;
    const std::string bobs = game.bob.user().id;
    // Waits on the server's match, not on Ada's screen: Bob must be in before her game is killed,
    // so that the new one can learn of it only from what the server sends.
    ASSERT_TRUE(game.until([&] { return game.match()->sideOf(bobs)->isHoled; }, Hands::Rest)) << game.report();
    game.ada.killAndStart();
    ASSERT_TRUE(game.until([&] { return game.canPlay(); }, Hands::Rest)) << game.report();
    const HoleResult result = GolfGameModeBaseDriver::determineHoleResult(5);
    EXPECT_TRUE(game.ada.findsText(GolfTextUtil::getHoleResultText(result))) << game.report();
    EXPECT_FALSE(game.ada.findsText("Driver")) << "nobody has it in hand";
}

// Bob's first ball goes in, while Ada, who has played once, aims again.
TEST(MatchStates, WhoLosesReadsWhyAndHowFarTheBallIsFromTheCup) {
    MatchMoment game;
    // Bob takes 30 seconds for his shot, which leaves Ada time to play once and aim again before
    // his ball goes in.
    game.bob.strokes = [](int, int) { return MatchClient::Stroke{.isHoled = true, .feet = 70, .after = 30}; };
    game.meet();
    if (testing::Test::HasFatalFailure()) return;
    ASSERT_TRUE(game.until([&] { return game.adas().lastShot.has_value(); })) << game.report();
    const std::string result = GolfTextUtil::getHoleResultText(HoleResult::HoleInOne);
    // The name is left empty and the text is compared from its end, so the check does not depend
    // on what the other player is called there.
    const std::string why = translate("game", "message.opponent-in", {{"name", ""}, {"result", result}});
    double readable = 0;  // seconds
    // Adds up the length of the frames in which the message stands. It has to be hung in before
    // the wait, as the message comes and goes while until is running.
    game.afterFrame = [&] {
        if (game.ada.textOf("preAimMessage").ends_with(why)) readable += game.ada.world.time.delta;
    };
    ASSERT_TRUE(game.until([&] { return game.seesResults(); }, Hands::Rest)) << game.report();
    EXPECT_GT(readable, 2);
    EXPECT_TRUE(game.ada.shows("game", "match.lost"));
    // With an empty distance only the words around the number remain, so the check holds for
    // whatever distance the ball has.
    const std::string row = game.ada.textOf("user"), words = translate("game", "shots.not-in", {{"distance", ""}});
    EXPECT_NE(row.find(words), row.npos) << row;
}

// Bob's ball lies a quarter of an inch nearer to the cup.
TEST(MatchStates, WhoLosesATieBreakerByAHairReadsIt) {
    MatchMoment game;
    game.meet();
    if (testing::Test::HasFatalFailure()) return;
    ASSERT_TRUE(game.reach(State::LOAD_TIEBREAKER_HOLE)) << game.report();
    // Replaced only after the tie-breaker was reached, so the hole before goes its usual way.
    // Bob's shot is not taken until Ada's distance is known, and is then put 0.02 feet nearer:
    // 12.48 against her 12.50.
    game.bob.strokes = [&](int, int) {
        const auto& feet = game.adas().feet;
        return MatchClient::Stroke{.feet = feet.value_or(1) - 0.02f, .isTaken = feet.has_value()};
    };
    ASSERT_TRUE(game.until([&] { return game.seesResults(); })) << game.report();
    // A set keeps equal texts once. If both distances were rounded to the same words it would hold
    // one entry, and the loser could not see why.
    std::set<std::string> distances;
    for (const Label* label : game.ada.world.findAll<Label>())
        if (label->node().name() == "shots") distances.insert(label->text());
    EXPECT_EQ(distances.size(), 2u) << testing::PrintToString(distances);
}

// Ada has put the game aside without leaving the match.
TEST(MatchStates, WhoLetsTheClocksRunOutReadsThatTimeIsUp) {
    MatchMoment game;
    game.meet();
    if (testing::Test::HasFatalFailure()) return;
    // Nobody touches the screen from beginning to end, so Ada's strokes run out on the clock alone
    // and her row must say so.
    ASSERT_TRUE(game.until([&] { return game.seesResults(); }, Hands::Rest)) << game.report();
    const std::string row = game.ada.textOf("user"), words = translate("common", "label-times-up");
    EXPECT_NE(row.find(words), row.npos) << row;
}

TEST(MatchStates, TheNameOfAHoleComesOnce) {
    MatchMoment game;
    int times = 0;
    bool wasSeen = false;
    // Hung in before meet, so that a name shown in the first frames is counted too.
    game.afterFrame = [&] {
        const auto* view = game.ada.world.find<PreAimStateUI>();
        const Node* header = view ? Finger::findBelow(view->node(), "preAimHeaderSceneNode") : nullptr;
        const Node* text = header ? Finger::findBelow(*header, "headerTextRect") : nullptr;
        constexpr float half = 0.5f;
        // The header counts as seen when it is active, more than half opaque and its text at more
        // than half its size. Frames at the faint start or end of its animation so do not count.
        const bool isSeen = text && header->isActiveInTree() && header->get<CanvasGroup>()->alpha() > half &&
                            text->localScale().x > half;
        // Counts the changes from unseen to seen: unseen, seen, seen, unseen, seen gives 2. The
        // exchange must stand first, because it has to store isSeen in each frame; behind the &&
        // it would be skipped while nothing is seen, and a second showing would go unnoticed.
        times += !std::exchange(wasSeen, isSeen) && isSeen;
    };
    game.meet();
    if (testing::Test::HasFatalFailure()) return;
    ASSERT_TRUE(game.until([&] { return game.canPlay(); }, Hands::Rest)) << game.report();
    EXPECT_EQ(times, 1);
}
