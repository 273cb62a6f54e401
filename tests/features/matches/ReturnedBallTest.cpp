#include "../../Phone.h"
#include "core/text/Translation.h"
#include "features/battles/BattleByTouches.h"
#include "features/tournaments/round/RoundByTouches.h"
#include "play/Finger.h"
#include "play/input/GolferEvents.h"
#include "play/modes/GolfGameModeBaseDriver.h"

// A ball that was hit from somewhere else than where the server has it goes back there. The player reads why, and plays
// on.
using namespace Game;

namespace {

int strokesTold = 0;  // by the server
struct ToldStrokesPage : ServerPage {
    explicit ToldStrokesPage(GameServer& server) {
        server.hear<ShotPlayed>([](ServerCall&, const ShotPlayed&) { ++strokesTold; });
    }
};
const ServerPageClass<ToldStrokesPage> toldStrokesPage;

const struct {
    const char* what;
    std::function<void(Phone&)> enter;
} places[] = {
    {"a match",
     [](Phone& phone) {
         phone.play("headToHeadButton");
         phone.tap("playFlag");
     }},
    {"a tournament", [](Phone& phone) { EXPECT_TRUE(RoundByTouches(phone).enter()); }},
    {"a battle", [](Phone& phone) { EXPECT_TRUE(BattleByTouches(phone).enter()); }},
};

}

TEST(ReturnedBall, IsPlayedAgain) {
    for (auto& [what, enter] : places) {
        SCOPED_TRACE(what);
        GameServer server;  // with the recorded golf, which a phone's own one lacks
        Phone phone(server);
        enter(phone);
        Finger finger(phone.world, [&] { phone.frame(); });
        int hits = 0;
        Object listener;
        const auto isOwn = [](const auto& event) {
            return event.golfer == GolfGameModeBaseDriver::running()->getGolfer();
        };
        eventBus().Subscribe<GolfersBallSimCompleteEvent>(
            &listener, [&](const GolfersBallSimCompleteEvent& hit) { hits += isOwn(hit); });
        const auto hit = [&] {
            finger.until([&, before = hits] { return hits > before; }, 60,
                         [&] {
                             if (!finger.play()) finger.wait(1);
                         });
        };
        ASSERT_TRUE(phone.runUntil([&] { return finger.canPlay(); }, 90)) << phone.whatIsThere();
        strokesTold = 0;
        constexpr float aside = 10;  // feet
        bool isMoved = false;
        eventBus().Subscribe<GolferTookShotEvent>(&listener, [&](const GolferTookShotEvent& took) {
            if (!isOwn(took) || std::exchange(isMoved, true)) return;
            took.golfer->ball->placeBallAtPosition(took.golfer->ball->position() + aside * right);
        });
        hit();
        ASSERT_TRUE(isMoved);
        const std::string why = translate("game", "message.ball-returned");
        EXPECT_TRUE(phone.runUntil([&] { return phone.findsText(why); }, 30)) << phone.whatIsThere();
        EXPECT_EQ(strokesTold, 0);
        ASSERT_TRUE(phone.runUntil([&] { return finger.canPlay(); }, 30)) << phone.whatIsThere();
        hit();
        phone.rest(2);
        EXPECT_EQ(strokesTold, 1);
    }
}
