#include "StrokesByTouches.h"
#include "core/text/Translation.h"
#include "features/h2h/server/H2HMatch.h"
#include "play/Finger.h"

// A ball that was hit from somewhere else than where the server has it goes back there. The player reads why, and plays
// on.
using namespace Game;

namespace {

const struct {
    const char* what;
    std::function<void(Phone&)> enter;
} places[] = {
    {"a match", enterMatch},
    {"a tournament", enterTournament},
    {"a battle", enterBattle},
};

}

// The server has the ball elsewhere, so that it can't have dropped. On a slow line, the player has seen it drop before.
TEST(ReturnedBall, HasNoResult) {
    GameServer server;  // with the recorded golf, which a phone's own one lacks
    Phone phone(server);
    enterMatch(phone);
    Finger finger(phone.world, [&] { phone.frame(); });
    const StrokesByTouches counting;
    Object listener;
    int strokes = 0;  // before the one that drops
    eventBus().Subscribe<GolfersBallSimCompleteEvent>(&listener, [&](const GolfersBallSimCompleteEvent& shot) {
        if (!isOwn(shot) || !shot.golfer->ball->ballSimulation->isSunk() || strokes > 0) return;
        strokes = StrokesByTouches::counted;
        phone.link->weather().delay = 4s;
        for (auto& id : server.shared().names<H2HMatch>())
            if (auto* side = server.shared().change<H2HMatch>(id).sideOf(phone.user()->id); side && side->lastShot)
                side->lastShot->ballSetupData.pos += 10.0f * right;
    });
    const std::string why = translate("game", "message.ball-returned");
    ASSERT_TRUE(finger.until([&] { return phone.findsText(why); }, 400,
                             [&] {
                                 if (!finger.play()) finger.wait(1);
                             }))
        << phone.whatIsThere();
    phone.link->weather() = {};
    ASSERT_TRUE(phone.runUntil([&] { return finger.canPlay(); }, 30)) << phone.whatIsThere();
    EXPECT_EQ(phone.textOf("numShotsField"), translate("common", "number-shots", {{"value", std::to_string(strokes)}}));
}

TEST(ReturnedBall, IsPlayedAgain) {
    for (auto& [what, enter] : places) {
        SCOPED_TRACE(what);
        GameServer server;  // with the recorded golf, which a phone's own one lacks
        Phone phone(server);
        enter(phone);
        Finger finger(phone.world, [&] { phone.frame(); });
        StrokesByTouches strokes;
        const auto hit = [&] {
            finger.until([&, before = strokes.hit] { return strokes.hit > before; }, 60,
                         [&] {
                             if (!finger.play()) finger.wait(1);
                         });
        };
        ASSERT_TRUE(phone.runUntil([&] { return finger.canPlay(); }, 90)) << phone.whatIsThere();
        constexpr float aside = 10;  // feet
        bool isMoved = false;
        Object listener;
        eventBus().Subscribe<GolferTookShotEvent>(&listener, [&](const GolferTookShotEvent& took) {
            if (!isOwn(took) || std::exchange(isMoved, true)) return;
            took.golfer->ball->placeBallAtPosition(took.golfer->ball->position() + aside * right);
        });
        hit();
        ASSERT_TRUE(isMoved);
        const std::string why = translate("game", "message.ball-returned");
        EXPECT_TRUE(phone.runUntil([&] { return phone.findsText(why); }, 30)) << phone.whatIsThere();
        EXPECT_EQ(strokes.counted, 0);
        ASSERT_TRUE(phone.runUntil([&] { return finger.canPlay(); }, 30)) << phone.whatIsThere();
        hit();
        phone.rest(2);
        EXPECT_EQ(strokes.counted, 1);
    }
}
