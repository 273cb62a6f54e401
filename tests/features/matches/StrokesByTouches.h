/*
 * Taps a phone from home into a match, a tournament or a battle, and keeps two tallies to compare
 * there. Hits come from the event bus of the running game, strokes from a page that listens inside
 * the server.
 */
#pragma once
#include "../../Phone.h"
#include "features/battles/BattleByTouches.h"
#include "features/progression/Deeds.h"
#include "features/tournaments/round/RoundByTouches.h"
#include "play/input/SwingEvents.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "server/GameServer.h"

namespace Game {

// From home to where somebody plays.
inline void enterMatch(Phone& phone) {
    phone.play("headToHeadButton");
    phone.tap("playFlag");
}
inline void enterTournament(Phone& phone) { EXPECT_TRUE(RoundByTouches(phone).enter()); }
inline void enterBattle(Phone& phone) { EXPECT_TRUE(BattleByTouches(phone).enter()); }

inline bool isOwn(const auto& shot) {
    const auto* mode = GolfGameModeBaseDriver::running();
    return mode && shot.golfer == mode->getGolfer();
}

// Counts how often the player hits a ball, and how many strokes the server counts for that.
class StrokesByTouches {
public:
    explicit StrokesByTouches(std::function<void()> whenHit = [] {}) {
        // The server's page has no object to count in, so the tally is static and starts again
        // with each new object; two at once would share it.
        counted = 0;
        eventBus().Subscribe<GolfersBallSimCompleteEvent>(
            &listener, [this, whenHit = std::move(whenHit)](const GolfersBallSimCompleteEvent& shot) {
                // `hit` rises before the callback runs, so the callback sees the new number.
                if (isOwn(shot)) ++hit, whenHit();
            });
    }
    int hit = 0;
    static inline int counted = 0;  // of all players

private:
    Object listener;
};

struct CountedStrokesPage : ServerPage {
    explicit CountedStrokesPage(GameServer& server) {
        server.hear<ShotPlayed>([](ServerCall&, const ShotPlayed&) { ++StrokesByTouches::counted; });
    }
};
inline const ServerPageClass<CountedStrokesPage> countedStrokesPage;

}
