/*
 * A fixture puts a full game and a scripted client on one server and moves both on by the same
 * frames. Whatever the finger does or waits for goes through frame(), which steps Ada's world and
 * then brings Bob to her time. meet() leads the two into a common match, until() and rest() let
 * time pass, and the rest looks at Ada's screen or at the server's record of the match.
 */
#pragma once
#include "../../HolesOnly.h"
#include "../../Phone.h"
#include "../../play/Finger.h"
#include "EndedHole.h"
#include "MatchClient.h"
#include "engine/files/Folder.h"
#include "features/h2h/MatchScreens.h"
#include "features/h2h/match/H2HSimultaneousGameModeController.h"
#include "play/modes/GameModeManager.h"
#include "ui/views/UIManager.h"

// Two players in one match, on one clock. Ada has the whole game and plays by touches; Bob only sends what a game
// would.
struct TouchedMatch {
    using Mode = Game::H2HSimultaneousGameModeController;
    using State = Mode::ModeState;
    enum class Hands { Play, Rest };

    // The order of these members matters: the server is made from the disk, both players from the
    // server, and the finger from Ada's world.
    engine::World disk;
    Game::GameServer server{{.made = holesOnly(disk.part<engine::DataFolder>()),
                             .bundles = disk.part<engine::DataFolder>().at("bundles").string()}};
    MatchClient bob{"Bob", {.server = &server}};
    Game::Phone ada{server};
    Game::Finger finger{ada.world, [this] { frame(); }};

    TouchedMatch() {
        // Bob holes out only with shot index 5 on hole 0. Elsewhere he stays 70 feet away, and he
        // takes 30 seconds of his clock for each stroke.
        bob.strokes = [](int hole, int shot) {
            return MatchClient::Stroke{.isHoled = hole == 0 && shot == 5, .feet = 70, .after = 30};
        };
        for (auto* player : {&bob.player(), &server.player(ada.user()->id)})
            change([player] { player->change<Game::User>().globalProgress->virtualCoins = 1'000'000; });
        ada.reachMenu();
        ada.play("headToHeadButton");
    }

    void frame() {
        ada.world.frame();
        // Bob's clock is set after Ada's world has moved, so he acts at her new time. While he is
        // asleep his clock stands still, and it jumps to hers when he wakes.
        if (!isBobAsleep) {
            bob.clock->set(ada.world.clock().utc());
            bob.playOn();
            bob.world.frame(bob.frameTime);
        }
        if (afterFrame) afterFrame();
    }
    bool isBobAsleep = false;
    std::function<void()> afterFrame;
    // Plays or waits until that is true, and drops what is in the hand.
    bool until(const std::function<bool()>& isTrue, Hands hands = Hands::Play, double atMost = 240) {
        const bool isSo = finger.until(isTrue, atMost, [&] {
            finger.wait(1);
            if (hands == Hands::Play) finger.play();
        });
        // Lifts the finger also after a timeout, so that no half-finished swing reaches into the
        // next step of a test.
        finger.touch(engine::InputKind::PointerUp, finger.place());
        return isSo;
    }
    void rest(double seconds) {
        // The condition never comes true, so the whole time passes; the result says nothing and is
        // dropped.
        until([] { return false; }, Hands::Rest, seconds);
    }

    Mode* mode() const { return dynamic_cast<Mode*>(Game::GameModeManager::getCurrentGameMode()); }
    bool isIn(State state) const { return mode() && mode()->modeState() == state; }
    bool canPlay() const { return isIn(State::PLAY_SHOT) && finger.canPlay(); }
    bool seesResults() {
        if (!Game::UIManager::instance()) return false;  // the game starts anew
        const auto* shown = Game::UIManager::instance()->getUILayer(Game::LayerType::Screen)->getCurrentView();
        return isIn(State::MATCH_RESULTS) && shown && shown->doneShowing && shown->path == Game::matchResultsScreen;
    }
    std::string report() { return mode() ? mode()->getDebuggingInfo() : ada.whatIsThere(); }

    // Leads both from the tours into a match against each other.
    void meet() {
        if (!ada.canTap("playFlag") && ada.canTap("closeButton")) ada.tap("closeButton");  // asked how Ada likes it
        ASSERT_TRUE(ada.shows(Game::tourSelectionScreen)) << ada.whatIsThere();
        // Bob must be done with an earlier match before he joins again, and his leftover times are
        // cleared so that they do not count in the new one.
        ASSERT_TRUE(until([this] { return !bob.isPlaying(); }, Hands::Rest, 30));
        bob.readyFor = bob.shotAt = std::nullopt;
        const auto joined = bob.join();
        rest(0.2);
        ASSERT_FALSE(joined.isRejected()) << joined.failure().message();
        // Bob is already searching when Ada taps. The tap itself rests for 0 seconds, and until()
        // then runs the frames, in which Bob moves too.
        ada.tap("playFlag", 0);
        ASSERT_TRUE(until([this] { return mode() && match(); }, Hands::Rest, 30)) << ada.whatIsThere();
        ASSERT_TRUE(match()->sideOf(bob.user().id)) << "another one plays";
    }

    // --- on the server
    void change(const std::function<void()>& what) {
        const engine::Failure failure = server.attempt("a test", what);
        EXPECT_FALSE(failure) << failure.message();
    }
    Game::H2HMatch* match() { return Game::matchPlayedBy(server, ada.user()->id); }
    // Needs a running match: match() is null when Ada plays none.
    Game::H2HSide& adas() { return *match()->sideOf(ada.user()->id); }
};
