/*
 * Brings the battle mode into one state after another, lets something unexpected happen there, and
 * requires that the player still reaches a later stage or a screen outside of the battle. let()
 * causes the event, by moving the match's times on the server, by telling that the battle is
 * called off, or by making screens fail through failing.share. getsOn() then plays a patient user
 * who taps whatever leads on. goHome() and the reset at the end of the loop clear up, since the
 * pairs share one phone and one server.
 */
#include "../../Switches.h"
#include "../../app/FailingScreens.h"
#include "BattleByTouches.h"
#include "camera/GolfCameraManager.h"
#include "core/text/Translation.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioSource.h"
#include "features/battles/BattleScreens.h"
#include "features/battles/server/BattleMatches.h"
#include "features/battles/windows/BattleWindows.h"
#include "ui/views/FlowManager.h"
#include "ui/views/InputLockManager.h"

// In each of its states something happens that the mode has not waited for. BATTLE_STATES=all ./test BattleStates tries
// every pair, which takes some minutes; without it some of them.
using namespace Game;

namespace {

using State = BattleGameModeController::ModeState;
enum class Happens { Results, NextStage, CalledOff, NoScreens };

bool contains(const std::string& text, std::string_view part) { return text.find(part) != std::string::npos; }

struct BattleStates : BattleTest {
    // Keeps the phone's world current for the whole test, as the singletons such as
    // UIManager::instance() are asked directly.
    World::Scope inHand{phone.world};
    FailingScreens failing{1};

    // Lets the clock of the stage leap to so long behind its results.
    void leapBehindResults(Duration sinceThen) {
        BattleMatch& match = battle.atServer();
        const Instant results = match.resultsAt.value_or(match.clock(*battle.session()->division.config).latestResults);
        // The match is moved back in time while the server's clock stays. If the results are due
        // in 40 s and the stage shall be 10 s behind them, the leap is 50 s. A leap of zero or
        // less means that this point has passed, and nothing moves.
        const Duration leap = results + sinceThen - server.now();
        if (leap > Duration()) (match.resultsAt ? *match.resultsAt : match.stageStart) -= leap;
    }
    void let(Happens what) {
        constexpr Duration untilNextStage = 10s;
        if (what == Happens::CalledOff)
            phone.asServer([&](ServerCall& call) { call.server.tell(call, BattleCalledOff{battle.id}); }, 0);
        if (what == Happens::NoScreens) failing.share = 1;
        if (what == Happens::CalledOff || what == Happens::NoScreens) return;
        // A match that is over has no results ahead to leap behind.
        if (!battle.atServer().isOver) leapBehindResults(what == Happens::NextStage ? untilNextStage : 0s);
    }
    // Whether the player gets to a stage that they can play, or out of the battle.
    bool getsOn(int stageBefore) {
        // The screens fail for the first 15 s at most. The remaining 135 s are for the mode to
        // recover once they load again.
        const double screensFailFor = phone.world.time.real + 15;
        int frames = 0;
        for (double end = phone.world.time.real + 150; phone.world.time.real < end; phone.frame()) {
            if (phone.world.time.real > screensFailFor) failing.share = 0;
            if (!battle.mode() && isSomewhere()) return true;
            // The stage in which it happened is not enough, even if the player could still play
            // it: the index must have grown.
            if (battle.mode() && battle.mode()->getCurrentHoleIndex() > stageBefore && battle.isTurn()) return true;
            // Taps come once in 60 frames, which leaves a window time to react before it is tapped
            // again.
            if (++frames % 60 != 0) continue;
            for (const char* way : {"OK", "continueButton", "flagButton"})  // the last one starts the game anew
                if (phone.canTap(way)) phone.tap(way);
        }
        return false;
    }
    bool isSomewhere() {
        const auto* layer = UIManager::instance()->getUILayer(LayerType::Screen);
        const UIView* view = layer->getCurrentView();
        // A view that is still coming in does not count, as it may yet fail or be replaced.
        return view && view->doneShowing &&
               (view->path == battleHomeScreen || view->path == battleEventEndFlow || view->path == mainMenuScreen);
    }
    void goHome() {
        // Must come first, or the way home would itself meet screens that fail.
        failing.share = 0;
        if (battle.mode()) battle.mode()->exitMode();
        for (int i = 0; i < 40 && !phone.canTap("playButton"); ++i) {
            for (const char* way : {"OK", "next", "closeButton", "flagButton"})
                if (phone.canTap(way)) phone.tap(way);
            phone.press(Key::Back), phone.rest(1);
        }
    }
};

}

TEST_F(BattleStates, WhateverHappensTheModeGetsOn) {
    const bool isThorough = bool(switches::battleStates);
    using enum BattleGameModeController::ModeState;
    constexpr State states[] = {NONE,        MATCH_STARTED, LOAD_STAGE, STAGE_INTRO,   READY_GO,  WAIT_FOR_INPUTTIME,
                                PREAIM_WAIT, STAGE_ACTIVE,  TIMES_UP,   STAGE_RESULTS, ELIMINATED};
    // Without the switch 5 of the 44 pairs are tried: numbers 0, 9, 18, 27 and 36. As 9 leaves a
    // remainder of 1 when divided by the 4 happenings, they come in turn: NONE with Results,
    // LOAD_STAGE with NextStage, READY_GO with CalledOff, PREAIM_WAIT with NoScreens,
    // STAGE_RESULTS with Results.
    constexpr int ofAll = 9;
    int number = 0;
    for (const State state : states)
        for (const Happens what : {Happens::Results, Happens::NextStage, Happens::CalledOff, Happens::NoScreens}) {
            if (!isThorough && number++ % ofAll != 0) continue;
            const std::string name = std::string(enumText(state)) + ": " + std::string(enumText(what));
            SCOPED_TRACE(name);
            failing.follow(*UIManager::instance());
            ASSERT_TRUE(battle.enter()) << phone.whatIsThere();
            if (state == PREAIM_WAIT) {  // a player who comes late
                ASSERT_TRUE(battle.reaches(STAGE_ACTIVE));
                battle.mode()->exitMode();
                ASSERT_TRUE(phone.runUntil([&] { return !battle.mode() && isSomewhere(); }, 20));
                ASSERT_TRUE(battle.play());
            }
            // ELIMINATED is reached by a player without this score, so it is left out there.
            if (state != ELIMINATED) battle.score(1500);
            ASSERT_TRUE(battle.reaches(state)) << phone.whatIsThere();
            // Noted before anything happens, because getsOn() measures against it.
            const int stage = battle.mode()->getCurrentHoleIndex();
            let(what);
            EXPECT_TRUE(getsOn(stage)) << (battle.mode() ? battle.mode()->getDebuggingInfo() : phone.whatIsThere());
            goHome();
            ASSERT_TRUE(phone.canTap("playButton")) << phone.whatIsThere();
            // Whatever way led out, the mode must leave nothing behind: no locked input, no battle
            // music that plays on, no running camera sequence.
            EXPECT_FALSE(InputLockManager::instance()->isLocked());
            for (const AudioSource* sound : phone.world.findAll<AudioSource>())
                EXPECT_FALSE(sound->isPlaying() && contains(sound->clip()->name, "Royale")) << sound->clip()->name;
            EXPECT_FALSE(GolfCameraManager::instance() && GolfCameraManager::instance()->CurrentSequence());
            phone.asServer([](ServerCall& call) {  // the battle may go on without the player
                auto& data = call.player.change<User>().battleUserData;
                // Fresh data, or the next pair would begin with the entry of this battle.
                data = std::make_shared<BattleUserData>();
                call.sideband().battleUserData = data;
            });
        }
}
