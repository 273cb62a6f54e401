/*
 * Lets the computer golfer work on real holes and checks its answers: the number of strokes or the
 * distance asked for, the time taken, and what is left behind when it is interrupted. ComputerHole
 * loads a hole, puts the golfer on the player's node and builds the contexts. A search runs while
 * the world's frames advance and answers by one of two callbacks, the first for a result as asked,
 * the second for the best it has otherwise. So the tests start a search, step with framesUntil and
 * then look at what the callback stored.
 */
#include <gtest/gtest.h>

#include "../../Switches.h"
#include "../../physics/course/AllHoles.h"
#include "../PlayedHole.h"
#include "engine/log/Log.h"
#include "physics/ground/Tolerance.h"
#include "play/computer/CPUGolferController.h"

namespace Game {

namespace {

using Shots = CPUGolferSimToScore::Shots;

struct ComputerHole : PlayedHole {
    explicit ComputerHole(const CourseHole& which) : which(which) {
        // The comma makes the hole load before its par is read; the same number then goes to the
        // member and to the global settings.
        GolfGameSettings::instance()->currentHolePar = par = (load(which.course, which.number), which.par());
        computer = player->node().add<CPUGolferController>();
    }
    // A rule about strokes is given strokes and -1 for both distances; one about distance is given
    // least and most and -1 for strokes.
    std::shared_ptr<ShotContext> context(ShotContext::AiRules rules, int strokes, float least, float most) {
        return std::make_shared<ShotContext>(rules, ShotContext::CourseParams{which.course, which.number, par, 0, 0}, 0,
                                             15.0f, nullptr, strokes, least, most);
    }
    // With a random tee and pin, as a new player's hole.
    void teeUpSomewhere(Random& luck) {
        teeUp(luck.between(0, int(hole().Tees.size())), luck.between(0, int(hole().Pins.size())));
    }
    // Asks before each frame, so something already done costs 0 frames. Gives most when time runs
    // out, which callers must tell from success by their own flag or by comparing with that
    // number.
    template <class Done>
    int framesUntil(Done isDone, int most = 1200) {
        int frames = 0;
        while (!isDone() && frames < most) world.frame(), ++frames;
        return frames;
    }

    CourseHole which;
    int par = 0;
    Ref<CPUGolferController> computer;
};

constexpr int framesOf8Seconds = 8 * 60;

// What is wrong with the hole as golf; empty when nothing is.
std::string faultsOf(const Shots& shots, const Vec3& cup) {
    std::string faults;
    for (std::size_t i = 0; i < shots.size(); ++i) {
        const auto& results = *shots[i].shotResultsData;
        const std::string number = "shot " + std::to_string(i + 1);
        // A shot must begin within a foot of where the last one stopped. After a shot that ended
        // where it can't be played, the ball is put elsewhere, so the rule is dropped; the first
        // shot has none before it.
        if (i && !shots[i - 1].shotResultsData->isNonPlayable() &&
            glm::distance(results.startPosition, shots[i - 1].shotResultsData->stopPosition) > 1)
            faults += number + " begins elsewhere\n";
        // Putts are exempt from having to end nearer to the cup than they began.
        if (!shots[i].shotSetupData->IsPutting() && results.distanceToHole > glm::distance(results.startPosition, cup))
            faults += number +
                      " leads away from the cup: " + std::to_string(int(glm::distance(results.startPosition, cup))) +
                      " to " + std::to_string(int(results.distanceToHole)) + " ft\n";
        // The last shot must drop and no earlier one may. If the second of three drops and the
        // third doesn't, this reports "shot 2 drops" and "shot 3 is the last".
        if (results.isBallInCup != (i + 1 == shots.size()))
            faults += number + (results.isBallInCup ? " drops\n" : " is the last\n");
    }
    return faults;
}

// From one below par to two above; gives how many holes took another number of strokes.
int missedScores(ComputerHole& golf, int times, std::uint64_t seed) {
    // A fixed seed gives the same tees and pins in each run, so a miss can be repeated.
    Random luck(seed);
    int missed = 0;
    for (int i = 0; i < times; ++i)
        for (int strokes = golf.par - 1; strokes <= golf.par + 2; ++strokes) {
            golf.teeUpSomewhere(luck);
            std::optional<Shots> played;
            bool isAsPlanned = false;
            // Both callbacks keep the shots, but only the first sets isAsPlanned. That tells a
            // hole played in the wanted number from one that merely came to an end.
            golf.computer->simulateToScore(
                golf.context(ShotContext::AiRules::DESIRED_STROKES, strokes, -1, -1),
                [&](const Shots& shots) { played = shots, isAsPlanned = true; },
                [&](const Shots& shots) { played = shots; });
            const int frames = golf.framesUntil([&] { return played.has_value(); });
            const std::string name = golf.which.path() + " in " + std::to_string(strokes) + ": ";
            // A search without an answer ends the count at once, since its callbacks refer to
            // variables of this pass.
            if (!played) {
                ADD_FAILURE() << name << "no answer";
                return missed;
            }
            EXPECT_LE(frames, framesOf8Seconds) << name;
            const std::string faults = faultsOf(*played, golf.player->ball->holePosition);
            // Faults in a hole that missed its number are only printed, because the miss is
            // counted already. A hole said to be as planned must have none.
            if (!isAsPlanned) {
                std::cout << name << "took " << played->size() << "\n" << faults;
                ++missed;
            } else {
                EXPECT_EQ(faults, "") << name;
            }
        }
    return missed;
}

struct ComputerGolfer : testing::TestWithParam<CourseHole> {};

}

TEST_P(ComputerGolfer, NeedsTheStrokesThatAreAskedFor) {
    ComputerHole golf(GetParam());
    // One pass makes four tries, from one below par to two above, and one of them may miss.
    EXPECT_LE(missedScores(golf, 1, 7), 1);
}
TEST(ComputerGolfer, NeedsThemOn98Of100Holes) {
    int times = 0;
    switches::askedStrokes.read(times);
    // Stays 0 unless the switch is given, so the long run is skipped by default.
    if (times == 0) GTEST_SKIP() << "asked for by ASKED_STROKES=8";
    int missed = 0;
    for (auto& which : allHoles) {
        ComputerHole golf(which);
        missed += missedScores(golf, times, 11);
    }
    // Four scores per pass, and one in fifty may miss: 8 passes over 25 holes would be 800 tries
    // with 16 misses allowed.
    EXPECT_LE(missed, times * 4 * int(allHoles.size()) / 50);
}

// Who beats him on purpose would see it: one short putt after the other beside the cup.
TEST(ComputerGolfer, LosesItsSpareStrokesOnTheWay) {
    constexpr int times = 8, shortPutt = 12;  // feet
    int played = 0, strange = 0;
    for (const int number : {7, 8, 9}) {
        ComputerHole golf({"heron", number});
        Random luck(23);
        for (int i = 0; i < times; ++i) {
            golf.teeUpSomewhere(luck);
            std::optional<Shots> shots;
            const auto keep = [&](const Shots& all) { shots = all; };
            // Leaves two strokes to spare on a par 3 and three on the others: 5, 7 and 8 strokes
            // for par 3, 4 and 5.
            const int strokes = golf.par == 3 ? 5 : golf.par + 3;
            golf.computer->simulateToScore(golf.context(ShotContext::AiRules::DESIRED_STROKES, strokes, -1, -1), keep,
                                           keep);
            golf.framesUntil([&] { return shots.has_value(); });
            ASSERT_TRUE(shots);
            // A stroke from less than 12 ft that stays out. One of them happens to people; a
            // second in the same hole makes it strange.
            const auto isShortMiss = [&](const BallSimulationShotData& shot) {
                const ShotResultsDataModel& results = *shot.shotResultsData;
                return !results.isBallInCup &&
                       glm::distance(results.startPosition, golf.player->ball->holePosition) < shortPutt;
            };
            ++played;
            if (std::ranges::count_if(*shots, isShortMiss) > 1) ++strange;
        }
    }
    // Three holes with 8 tries each make 24, of which 3 may look strange.
    EXPECT_LE(strange, played / 8);
}

TEST(ComputerGolfer, StopsWhereAsked) {
    int missed = 0;
    for (const CourseHole& which : allHoles) {
        ComputerHole golf(which);
        // Only par 3 holes are tried, with 5 tees and pins times 4 distances, so 20 shots for
        // each.
        if (golf.par != 3) continue;
        Random luck(5);
        for (int i = 0; i < 5; ++i)
            for (float least : {2.0f, 8.0f, 15.0f, 30.0f}) {
                golf.teeUpSomewhere(luck);
                std::optional<BallSimulationShotData> shot;
                bool isDone = false, isInside = false;
                // Asks for a window of 5 ft: with least at 8 the ball should stop between 8 and 13
                // ft from the cup. isDone is set by both answers, isInside only by the first.
                golf.computer->simulateToDistance(
                    *golf.context(ShotContext::AiRules::DESIRED_DISTANCE, -1, least, least + 5),
                    [&](const auto& found) { shot = found, isDone = isInside = true; },
                    [&](const auto& found) { shot = found, isDone = true; });
                EXPECT_LE(golf.framesUntil([&] { return isDone; }), 2 * 60 + 10);
                ASSERT_TRUE(shot);
                const float distance = shot->shotResultsData->distanceToHole;
                // Trusts no answer by itself: a shot reported as inside still counts as missed if
                // its distance says otherwise.
                missed += !isInside || distance < least || distance > least + 5;
            }
    }
    EXPECT_LE(missed, 1) << "of 60";
}

// It isn't the device that decides how well the golfer plays.
TEST(ComputerGolfer, PlaysAsWellOnSlowDevices) {
    for (const float rate : {60.0f, 30.0f, 10.0f, 5.0f}) {
        SCOPED_TRACE(rate);
        ComputerHole golf({"heron", 9});
        for (int strokes = golf.par - 1; strokes <= golf.par + 2; ++strokes) {
            golf.teeUp();
            std::optional<Shots> played;
            auto end = [&](const Shots& shots) { played = shots; };
            golf.computer->simulateToScore(golf.context(ShotContext::AiRules::DESIRED_STROKES, strokes, -1, -1), end,
                                           end);
            int frames = 0;
            while (!played && float(frames) < 50 * rate) golf.world.frame(1 / rate), ++frames;
            ASSERT_TRUE(played) << strokes;
            // Both callbacks end here alike, so the number itself has to prove that the wish was
            // met.
            EXPECT_EQ(int(played->size()), strokes);
            RecordProperty("seconds for " + std::to_string(strokes), std::to_string(float(frames) / rate));
        }
    }
}

// What the golfer thinks out travels to the server and comes back as an opponent's shots.
TEST(ComputerGolfer, ShotsCanBePlayedBackFromTheirRecords) {
    ComputerHole golf({"heron", 4});
    golf.teeUp();
    Shots shots;
    // With no second callback, a missed score leaves the list empty; the loop then plays nothing
    // and the check for the sunk ball fails.
    golf.computer->simulateToScore(
        golf.context(ShotContext::AiRules::DESIRED_STROKES, golf.par, -1, -1),
        [&](const Shots& played) { shots = played; }, nullptr);
    golf.framesUntil([&] { return !shots.empty(); });
    Ball& ball = *golf.player->ball;
    for (const auto& shot : shots) {
        // Writes the record to JSON and reads it back before playing it, so a value that gets lost
        // on that way shows as a wrong resting place.
        auto record =
            std::make_shared<ShotReplayDataModel>(fromJson<ShotReplayDataModel>(toJson(*shot.shotRecorder->replay)));
        ball.launchFromReplayData(shot.shotSetupData, record);
        // framesUntil gives the limit itself when the ball is still moving, hence less than and
        // not equal.
        EXPECT_LT(golf.framesUntil([&] { return !ball.isBallInMotion(); }, 60 * 60), 60 * 60);
        EXPECT_LT(glm::distance(ball.position(), shot.shotResultsData->stopPosition), 1);
    }
    EXPECT_EQ(ball.ballState, Ball::BallStates::BALLSTATE_SUNK);
}

TEST(ComputerGolfer, DisturbsNobodyWhileThinking) {
    // Plays one shot with or without a thinking golfer and gives everything that thinking could
    // disturb as one text: replay, resting place, selected club and pin.
    auto flight = [](bool hasCompany) {
        ComputerHole golf({"heron", 4});
        golf.teeUp();
        if (hasCompany)
            golf.computer->simulateToScore(golf.context(ShotContext::AiRules::DESIRED_STROKES, 6, -1, -1), nullptr,
                                           nullptr);
        // Gives the search 20 frames to get going before the shot. The run without company waits
        // just as long, so that both launch at the same frame.
        for (int i = 0; i < 20; ++i) golf.world.frame();
        Ball& ball = *golf.player->ball;
        // Read after the thinking has begun and before the ball could touch the pin.
        const std::string flag = writeJson(golf.hole().CurrentPin()->position());
        ball.lockInShot(golf.player->shotSetupData, SimType::SimRecord);
        ball.launchBallSim();
        ball.launch();
        golf.framesUntil([&] { return !ball.isBallInMotion(); }, 60 * 60);
        return writeJson(*ball.shotRecorder->replay) + writeJson(ball.position()) +
               writeJson(golf.player->selectedClub->clubType) + flag;
    };
    EXPECT_EQ(flight(true), flight(false));
}

// THOUGHT_STEP=10 ./test ComputerGolfer.Stopped tries every tenth frame.
TEST(ComputerGolfer, StoppedAtAnyMomentLeavesNothingBehind) {
    // Ways to interrupt a search. After the first two kinds of loss the golfer is used again, so
    // each pass tees up anew.
    enum Way { Stopped, HoleGone, GolferGone, Paused };
    const char* wish = switches::thoughtStep.text();
    const int step = wish ? std::atoi(wish) : 50;
    for (const Way way : {Stopped, HoleGone, GolferGone, Paused}) {
        ComputerHole golf({"whisper", 1});
        // Counted before the first search, as the number to which the node's children must return.
        const std::size_t nodes = golf.player->node().children().size();
        bool isOver = false;  // the golfer had answered before that
        // Interrupts later in each pass, after 0, 50, 100 frames and so on with the default step,
        // until the golfer has answered before the interruption.
        for (int frames = 0; !isOver; frames += step) {
            golf.teeUp();
            int answers = 0;
            auto count = [&](const Shots&) { ++answers; };
            golf.computer->simulateToScore(golf.context(ShotContext::AiRules::DESIRED_STROKES, 8, -1, -1), count,
                                           count);
            for (int i = 0; i < frames; ++i) golf.world.frame();
            const int before = answers;
            isOver = before > 0;
            if (way == Stopped) golf.computer->stopPlayingHole();
            // Loads hole 1 and hole 2 in turn: 0 frames give 1, 50 give 2, 100 give 1 again. So
            // both the same hole and another one replace what the search was using.
            if (way == HoleGone) golf.load("whisper", 1 + frames / step % 2);
            if (way == GolferGone) golf.computer->destroy();
            // A pause must not lose the search, so this waits for its answer after the world goes
            // on.
            if (way == Paused) {
                golf.world.pause(true);
                golf.world.pause(false);
                golf.framesUntil([&] { return answers > 0; });
            }
            for (int i = 0; i < 5; ++i) golf.world.frame();
            // A lost hole or a pause still brings exactly one answer, before or after the event. A
            // stopped or destroyed golfer gives none beyond those it had given; the five frames
            // above leave time for a late one.
            EXPECT_EQ(answers, way == HoleGone || way == Paused ? 1 : before) << way << " after " << frames;
            EXPECT_TRUE(SimulationManager::instance()->registeredSimulations().empty());
            EXPECT_EQ(golf.player->node().children().size(), nodes);
            // The controller was destroyed, so the next pass needs a new one on the same node.
            if (way == GolferGone) golf.computer = golf.player->node().add<CPUGolferController>();
        }
    }
}

TEST(ComputerGolfer, TakesTimeForAShotAndMissesWhenAsked) {
    using Rules = ShotContext::AiRules;
    ComputerHole golf({"whisper", 1});
    golf.teeUp();
    struct Told : Object {
        int taken = 0, complete = 0;
        float wind = 0;
        bool isSunk = false;
    } told;
    eventBus().Subscribe<GolferTookShotEvent>(&told, [&](const auto& event) {
        ++told.taken;
        told.wind = event.golfer->shotSetupData->wind->speed;
    });
    eventBus().Subscribe<GolfersBallSimCompleteEvent>(&told, [&](const auto& event) {
        ++told.complete;
        told.isSunk = event.golfer->ball->ballSimulation->isSunk();
    });
    const Vec3 cup = golf.player->ball->holePosition;
    constexpr float windSpeed = 0.2f;
    // mayDrop only permits a holed ball. That it has to drop is demanded for NONE alone.
    struct Case {
        Rules rule;
        bool mayDrop;
    };
    for (const Case& each : {Case{Rules::NONE, true}, Case{Rules::MUST_LOSE, true}, Case{Rules::BOGEY_OR_WORSE, false},
                             Case{Rules::MUST_MISS, false}, Case{Rules::CLOSEST_TO_PIN_ERROR, true}}) {
        // Five feet from the cup, so that a miss comes from the rule and not from the distance.
        golf.putBall(cup + Vec3(0, 1, 5));
        // The subscriptions last for all cases, so the counts start again for each.
        told.taken = told.complete = 0;
        auto context = golf.context(each.rule, -1, -1, -1);
        context->thinkingDelay = 3;
        context->windForShotDelegate = [] {
            Wind wind;
            wind.setAngle(90, engine::forward);
            wind.setSpeed(windSpeed);
            return wind;
        };
        const auto taken = golf.computer->takeShotWhenReady(*context);
        const int frames = golf.framesUntil([&] { return !taken.isPending(); });
        // Three seconds of thinking are 180 frames; five fewer are allowed.
        EXPECT_GE(frames, 3 * 60 - 5);
        // The shot being taken and the ball having finished are separate events, so isSunk is read
        // only after the second.
        golf.framesUntil([&] { return told.complete > 0; });
        EXPECT_EQ(told.taken, 1) << enumText(each.rule);
        EXPECT_FLOAT_EQ(told.wind, windSpeed) << "they feel it, too";
        EXPECT_EQ(told.complete, 1);
        if (!each.mayDrop) EXPECT_FALSE(told.isSunk) << enumText(each.rule);
        if (each.rule == Rules::NONE) EXPECT_TRUE(told.isSunk);
        EXPECT_EQ(golf.computer->opponentContext.shotNumber, 0) << "their own shots";
    }
    const auto taken = golf.computer->takeShotWhenReady(*golf.context(Rules::NONE, -1, -1, -1));
    for (int i = 0; i < 30; ++i) golf.world.frame();
    golf.computer->stopPlayingHole();
    // Twenty more seconds, in which a shot that was stopped only halfway would still come out. The
    // count stays at 1 from the last case, and the promise is neither kept nor broken.
    for (int i = 0; i < 20 * 60; ++i) golf.world.frame();
    EXPECT_TRUE(taken.isPending());
    EXPECT_EQ(told.taken, 1);
}

TEST(ComputerGolfer, ANewThoughtSilencesTheOneBefore) {
    ComputerHole golf({"whisper", 3});
    golf.teeUp();
    std::string answers;
    auto ask = [&](const char* name) {
        // The name is captured by value because ask has returned long before the answer comes; the
        // text outlives both searches, so a reference will do.
        auto answer = [&answers, name](const auto&) { answers += name; };
        golf.computer->simulateToDistance(*golf.context(ShotContext::AiRules::DESIRED_DISTANCE, -1, 8, 13), answer,
                                          answer);
    };
    ask("first ");
    for (int i = 0; i < 10; ++i) golf.world.frame();
    ask("second ");
    // The condition never holds, so this runs the full 300 frames and leaves the first search time
    // to answer wrongly.
    golf.framesUntil([&] { return false; }, 300);
    EXPECT_EQ(answers, "second ");
}

// With nothing but a putter, no search finds anything off the green.
TEST(ComputerGolfer, PlaysOnWhereNoShotIsToBeFound) {
    ComputerHole golf({"whisper", 3});
    Inventory few = PlayedHole::beginnersBag();
    // The bag is cut down in a copy and handed over before the golfer tees up, so the search
    // starts with the putter alone.
    few.bags[0].selectedClubIds = {"putter_1"};
    golf.player->clubBag = ClubFactory::createClubBag(few, *golf.player);
    golf.teeUp();
    std::optional<Shots> played;
    auto answer = [&](const Shots& shots) { played = shots; };
    golf.computer->simulateToScore(golf.context(ShotContext::AiRules::DESIRED_STROKES, 4, -1, -1), answer, answer);
    // Waits longer than the 2000 frames allowed, so a late answer still shows how late it was.
    EXPECT_LE(golf.framesUntil([&] { return played.has_value(); }, 3000), 2000);
    ASSERT_TRUE(played);
    EXPECT_FALSE(played->empty());
}

// Names each case by course and number, such as whisper3, since GoogleTest takes only letters,
// digits and underscores there.
INSTANTIATE_TEST_SUITE_P(Holes, ComputerGolfer, testing::ValuesIn(allHoles), [](const auto& info) {
    return std::string(info.param.course) + std::to_string(info.param.number);
});

}
