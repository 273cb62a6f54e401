/*
 * Checks the rules of a tournament round first as plain calculations, then by playing whole rounds
 * against a referee object that plays the server's part. A test sets the referee's fields, enters
 * the round, and runs the game until a condition holds, so the mode goes through its states by
 * itself. What the referee has taken down is then compared with what the mode, the golfer and the
 * popups show. The referee has to be set up before the step that reads it, mostly before entering.
 * Popups and settings are reached through global instances.
 */
#include <gtest/gtest.h>

#include "RefereedRound.h"
#include "features/tournaments/TournamentHoleCompleteState.h"
#include "features/tournaments/round/RoundTerms.h"
#include "features/tournaments/service/RoundRules.h"
#include "play/states/BallFlightState.h"
#include "play/states/MessageStates.h"
#include "play/states/TappedState.h"

using namespace Game;

// What the first approach of a hole earns, as the rules of a tournament with these points say.
TEST(TournamentRules, AnApproachEarnsWhatTheTableSays) {
    // The distance scores come out of these numbers. 1.5 inches round to 2 and give 100 - 2 = 98,
    // while 4.5 round to the even 4 and give 96. A ball 0.12 inches away still loses one point, so
    // 99 is the most without holing out. At 20 feet, 240 inches, the subtraction would go far
    // below zero, and the score stays at 10.
    const TournamentConfigItem::TiebreakerPoints points{10, 100, 150, 300};
    using enum GreenInRegulationType;
    struct Case {
        Approach approach;
        int points;
        GreenInRegulationType gir;
    };
    // The binding calls the second member earned, since points already names the table above. The
    // green is reached in regulation with two strokes left for par, so three strokes on a par 4
    // fail and earn nothing even from one foot.
    for (const auto& [approach, earned, gir] : std::vector<Case>{
             {{.strokes = 2, .par = 4, .feetToInnerLip = 0.125f}, 98, SUCCEEDED},  // 1.5 inches count as 2
             {{.strokes = 2, .par = 4, .feetToInnerLip = 0.375f}, 96, SUCCEEDED},  // and 4.5 as 4
             {{.strokes = 2, .par = 4, .feetToInnerLip = 0.01f}, 99, SUCCEEDED},
             {{.strokes = 2, .par = 4, .feetToInnerLip = 20}, 10, SUCCEEDED},
             {{.strokes = 1, .par = 4, .isHoled = true}, 830, SUCCEEDED},
             {{.strokes = 1, .par = 5, .isHoled = true}, 1120, SUCCEEDED},
             {{.strokes = 2, .par = 5, .isHoled = true}, 530, SUCCEEDED},
             {{.strokes = 1, .par = 3, .isHoled = true}, 450, SUCCEEDED},
             {{.strokes = 3, .par = 4, .feetToInnerLip = 1}, 0, FAILED}}) {
        const GIRData result = approach.score(points);
        EXPECT_EQ(result.tieBreakerScore, earned) << "par " << approach.par << ", stroke " << approach.strokes;
        EXPECT_EQ(result.gir, gir);
    }
}

TEST(TournamentRules, WindsTakeTurnsAndPracticeHasItsOwn) {
    const MatchHoleInfo hole{.course = "heron", .wind = {{4, 350}, {8, 180}, {6, 20}}};
    // There are three winds and the index is 3, so the turn wraps round to the first one, with
    // speed 4.
    EXPECT_EQ(roundWind(hole, 3)->speed, 4);
    // A hole without any winds has to give no wind at all, as there is nothing to take turns with.
    EXPECT_FALSE(roundWind({}, 0));
    TournamentConfigItem::DivisionStageConfig stage;
    // The inner parentheses keep the commas within the braces from splitting the macro's
    // arguments.
    EXPECT_EQ((PracticeWind{"m", 1, 0}.vary({4, 350}, stage).speed), 4) << "without a range it is the real one";
    // The range is in percent and makes the wind stronger: a speed of 10 with 20 to 40 percent
    // gives 12 to 14, the bounds checked below.
    stage.practiceWindVaryMin = 20, stage.practiceWindVaryMax = 40;
    stage.practiceWindVaryAngleMin = 30, stage.practiceWindVaryAngleMax = 60;
    std::set<float> speeds;
    for (int attempt = 0; attempt < 20; ++attempt) {
        const PracticeWind practice{"m", attempt, 0};
        // The same practice is asked twice, because its wind must depend on nothing but its own
        // values and the wind given to it. A player would otherwise see it change within one
        // attempt.
        const MatchWindInfo wind = practice.vary({10, 350}, stage), again = practice.vary({10, 350}, stage);
        EXPECT_EQ(wind.speed, again.speed);
        EXPECT_EQ(wind.angle, again.angle);
        EXPECT_TRUE(wind.speed >= 12 && wind.speed <= 14) << wind.speed;
        // Angles wrap at 360, so the shorter way round is measured. From 350 a turn of 30 ends at
        // 20: the plain difference is 330, and 360 - 330 gives the 30 that is meant.
        const int turned = std::min(std::abs(wind.angle - 350), 360 - std::abs(wind.angle - 350));
        EXPECT_TRUE(turned >= 30 && turned <= 60 && wind.angle >= 0 && wind.angle < 360) << wind.angle;
        speeds.insert(wind.speed);
    }
    // The attempt has to take part in the choice. If it did not, all twenty attempts would share
    // one speed and the set would hold a single entry.
    EXPECT_GT(speeds.size(), 3u);
}

// Each stroke is told once, with its number, and the card follows it.
TEST(RefereedRound, TwoHolesOneAfterTheOther) {
    RefereedRound round;
    ASSERT_TRUE(round.enter());
    for (int hole : {0, 1}) {
        SCOPED_TRACE(hole);
        ASSERT_TRUE(round.waitForTurn()) << round.round()->getDebuggingInfo();
        EXPECT_EQ(round.round()->getCurrentHoleIndex(), hole);
        // The round counts its holes from zero, while the settings hold the number on the course:
        // index 0 is hole 3 and index 1 is hole 5.
        EXPECT_EQ(GolfGameSettings::instance()->currentHoleNumber, hole == 0 ? 3 : 5);
        // Emptied for each hole, so that the strokes below can be counted from zero again.
        round.referee->taken.clear();
        ASSERT_TRUE(round.playHole()) << round.round()->getDebuggingInfo();
        int shot = 0;
        for (auto& taken : round.referee->taken) {
            // Compared as a pair, so a stroke told twice, left out or booked on the other hole
            // shows at once.
            EXPECT_EQ(std::pair(taken.hole, taken.shot), std::pair(hole, shot));
            ++shot;
        }
        // After the loop the counter is one past the last index, which is the number of strokes
        // that the card must show.
        EXPECT_EQ(round.referee->card().holeScores.at(std::size_t(hole)).strokes, shot);
    }
    EXPECT_TRUE(round.runUntil([&] { return round.round()->isTournamentOver(); })) << round.round()->getDebuggingInfo();
}

// A player who comes back finds their ball where it came to rest, with the stroke and the wind that are next.
TEST(RefereedRound, GoesOnWhereTheBallLies) {
    RefereedRound round;
    round.referee->resumedHole = 1;
    // The index belongs to the last stroke that was taken. With 2, three strokes are done (0, 1
    // and 2), so the mode must show 3 and the next stroke must carry index 3.
    round.referee->resumedShot = {.shotIndex = 2, .distanceToHole = 100, .ballInHole = false, .ballSetupData = {}};
    Vec3 place;
    {
        // A separate round on hole 5 finds a place where a ball really comes to rest. An invented
        // position could lie above or under the ground, and the ball would move from it. The block
        // ends this round before the resumed one is entered.
        RefereedRound before({5});
        ASSERT_TRUE(before.enter() && before.waitForTurn());
        before.hit();
        // Waiting for the turn as well as for the stroke makes sure that the ball has stopped
        // before its position is read.
        ASSERT_TRUE(before.runUntil([&] { return before.referee->taken.size() == 1 && before.isTurn(); }));
        place = before.round()->getGolfer()->ball->position();
    }
    round.referee->resumedShot.ballSetupData.pos = place;
    ASSERT_TRUE(round.enter(1) && round.waitForTurn()) << round.round()->getDebuggingInfo();
    const Golfer& golfer = *round.round()->getGolfer();
    // The ball may settle a little when it is put down, so half a unit is allowed.
    EXPECT_LT(glm::distance(golfer.ball->position(), place), 0.5f);
    EXPECT_EQ(round.round()->getStrokes(), 3);
    round.hit();
    ASSERT_TRUE(round.runUntil([&] { return !round.referee->taken.empty(); }));
    EXPECT_EQ(round.referee->taken[0].shot, 3);
}

// At any moment of a round there is one notice and one way back. Only a player whose round has ended on the server is
// told so; other ends wait until the ball lies still.
TEST(RefereedRound, TimeRunsOutAtAnyMoment) {
    struct Moment {
        const char* name;
        // Asked again and again while the game runs, and it may also act: several of these hit the
        // ball or open a window on one call and report the moment on a later one.
        std::function<bool(RefereedRound&)> isReached;
    };
    const std::vector<Moment> moments{
        {"film", [](RefereedRound& r) { return r.inState<IntroFlybyState>(); }},
        {"message", [](RefereedRound& r) { return r.inState<PreAimState>(); }},
        {"aim", [](RefereedRound& r) { return r.finger.canAim(); }},
        {"swing", [](RefereedRound& r) { return r.finger.canAim() ? (r.finger.shoot(), false) : r.finger.canSwing(); }},
        {"flight",
         [](RefereedRound& r) {
             if (r.isTurn()) r.hit();
             return r.round()->getGolfer()->ball->isBallInMotion();
         }},
        {"waiting for the server",
         [](RefereedRound& r) {
             // The referee has to hold back before the hit, or it could answer the stroke at once
             // and there would be nothing to wait for.
             if (r.isTurn()) r.referee->isHolding = true, r.hit();
             // The wait can show in two ways, as a state of its own or as a ball that is stopped
             // in the middle of its flight. Either will do.
             return r.inState<WaitForShotConfirmationState>() || r.round()->getGolfer()->ball->flightPaused;
         }},
        {"pause menu",
         [](RefereedRound& r) {
             auto& popups = *UIManager::instance()->getUILayer(LayerType::Popups);
             // This runs on every call, so it looks for an open popup first and does not ask for a
             // second menu.
             if (r.finger.canAim() && !popups.getCurrentView()) r.round()->onBack();
             return popups.getCurrentView() && popups.getCurrentView()->doneShowing;
         }},
        {"practice window",
         [](RefereedRound& r) {
             auto& popups = *UIManager::instance()->getUILayer(LayerType::Popups);
             if (r.finger.canAim() && !popups.getCurrentView()) r.round()->onPracticeButton();
             return popups.getCurrentView() != nullptr;  // still on its way
         }},
        {"card",
         [](RefereedRound& r) {
             if (r.isTurn()) r.hit();
             return r.inState<TournamentHoleCompleteState>();
         }},
        {"next hole",
         [](RefereedRound& r) {
             // With no further shot opened, the mode stays in its loading state after the card,
             // long enough to be caught there.
             if (r.isTurn()) r.referee->opensShots = false, r.hit();
             return r.inState<GameModeLoadingState>();
         }},
    };
    for (const Moment& moment : moments)
        for (const auto status : {FinalMatchStatus::TIME_EXPIRED, FinalMatchStatus::USER_CANCELLED}) {
            SCOPED_TRACE(std::string(moment.name) + " " + std::string(enumText(status)));
            RefereedRound round;
            // One stroke then ends a hole, which brings the card and the way to the next hole
            // within reach of a single hit.
            round.referee->matchInfo->maxAllowedShots = 1;
            ASSERT_TRUE(round.enter());
            ASSERT_TRUE(round.runUntil([&] { return moment.isReached(round); })) << round.round()->getDebuggingInfo();
            round.referee->end(status);
            ASSERT_TRUE(round.runUntil([&] { return round.round()->isTournamentOver(); }, 20))
                << round.round()->getDebuggingInfo();
            const Ball& ball = *round.round()->getGolfer()->ball;
            // Expired time may break into a flight. After a cancelled match the ball must have
            // come to rest, or be held in the air, before the round counts as over.
            EXPECT_TRUE(status == FinalMatchStatus::TIME_EXPIRED || !ball.isBallInMotion() || ball.flightPaused);
            std::string told;  // the mode goes with the way back
            int notices = 0;
            auto& popups = *UIManager::instance()->getUILayer(LayerType::Popups);
            // The qualified name picks the function of the base class PracticeRound.
            EXPECT_TRUE(round.PracticeRound::runUntil([&] {
                const UIView* notice = popups.getCurrentView();
                // A notice counts once it is fully there, and no longer when it is on its way out.
                // Without both conditions one notice could be counted on several calls while it
                // fades.
                if (notice && notice->doneShowing && !isLeaving(*notice)) ++notices, popups.unloadAndHideCurrentView();
                // Copied on each call while the mode exists, because nothing can be asked of it
                // after the call that finds it gone.
                if (round.round()) told = round.round()->getDebuggingInfo();
                return !round.round();
            })) << told;
            // The comparison turns into 1 or 0: one notice when time has run out, none when the
            // match was cancelled.
            EXPECT_EQ(notices, status == FinalMatchStatus::TIME_EXPIRED);
            // Counts how often a word stands in the last debugging text. This shows a state that
            // was entered twice, which a plain search would miss.
            auto count = [&](std::string_view part) {
                int found = 0;
                for (auto at = told.find(part); at != told.npos; at = told.find(part, at + 1)) ++found;
                return found;
            };
            EXPECT_EQ(count("MatchExpired"), status == FinalMatchStatus::TIME_EXPIRED) << told;
            EXPECT_EQ(count("Ended:"), status == FinalMatchStatus::TIME_EXPIRED) << told;
        }
}

// A match that is over when the mode comes opens no shot any more.
TEST(RefereedRound, ARoundThatIsOverStillLoads) {
    // The match may have ended before its first hole was started or after it, and the mode must
    // load in both cases.
    for (const bool hasHole : {true, false}) {
        RefereedRound round;
        if (hasHole) round.referee->startHole(0);
        // The end comes before opening, so the mode never sees the match running.
        round.referee->end(FinalMatchStatus::TIME_EXPIRED);
        const auto opened = round.open();
        // Pending is over for a failure too, hence the second question whether it was resolved.
        ASSERT_TRUE(round.runUntil([&] { return !opened.isPending(); }) && opened.isResolved());
        EXPECT_TRUE(round.runUntil([&] { return round.round()->isTournamentOver(); }));
    }
}

TEST(RefereedRound, PracticeIsLeftOrPlayedToItsEnd) {
    for (const bool isPlayed : {false, true}) {
        SCOPED_TRACE(isPlayed);
        RefereedRound round;
        round.player->user->inventory->specialPins[SpecialPin::PRACTICE_PIN] = 1;
        // Drops a wind fixed in the debug settings, so that the wind measured here is that of the
        // round.
        GolfGameSettings::instance()->debugSettings.wind.reset();
        auto& stage = round.referee->stage();
        // Practice wind is then at least one and a half times the real one, well clear of the 1.3
        // asked for below.
        stage.practiceWindVaryMin = 50, stage.practiceWindVaryMax = 60;
        ASSERT_TRUE(round.enter() && round.waitForTurn());
        auto* mode = round.round();
        auto wind = [&] { return mode->getGolfer()->shotSetupData->wind->speed; };
        // Wind and tee are noted before any practice, since both have to be exactly the same again
        // afterwards.
        const float real = wind();
        const Vec3 tee = mode->getGolfer()->ball->position();
        ASSERT_TRUE(mode->canStartPractice());
        mode->switchPractice(true);
        round.run(1);
        EXPECT_TRUE(mode->isPractice());
        EXPECT_GT(wind(), real * 1.3f);
        mode->switchPractice(false);
        round.run(1);
        EXPECT_FALSE(mode->isPractice());
        EXPECT_EQ(wind(), real) << "left before a stroke";
        // Practice begins a second time with only one pin in the bag, so leaving before a stroke
        // must not have used it up.
        mode->switchPractice(true);
        round.run(1);
        // With a single stroke allowed, this one ends the practice and its popup comes. Otherwise
        // the player leaves by themselves after the stroke.
        if (isPlayed) round.referee->matchInfo->maxAllowedShots = 1;
        round.hit();
        if (isPlayed) {
            auto& popups = *UIManager::instance()->getUILayer(LayerType::Popups);
            ASSERT_TRUE(round.runUntil([&] { return popups.getCurrentView(); })) << mode->getDebuggingInfo();
            round.run(1);
            popups.unloadAndHideCurrentView();
            // Put back before the real hole is played, which would otherwise be over after one
            // stroke as well.
            round.referee->matchInfo->maxAllowedShots = 12;
        } else {
            ASSERT_TRUE(round.runUntil([&] { return round.isTurn() && mode->getStrokes() == 1; }));
            mode->switchPractice(false);
        }
        // Strokes at zero and an open turn together mean that the real hole has been set up again.
        ASSERT_TRUE(round.runUntil([&] { return round.isTurn() && mode->getStrokes() == 0; }))
            << mode->getDebuggingInfo();
        EXPECT_FALSE(mode->isPractice());
        EXPECT_EQ(wind(), real);
        EXPECT_LT(glm::distance(mode->getGolfer()->ball->position(), tee), 0.1f);
        round.referee->taken.clear();
        round.hit();
        ASSERT_TRUE(round.runUntil([&] { return !round.referee->taken.empty(); }));
        // The real stroke is the first of attempt 1. Practice was switched on twice, but only the
        // time with a stroke has counted.
        EXPECT_EQ(std::pair(round.referee->taken[0].attempt, round.referee->taken[0].shot), std::pair(1, 0));
    }
}
