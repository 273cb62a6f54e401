#include "StrokesByTouches.h"
#include "core/text/Translation.h"
#include "features/h2h/H2HServiceApi.h"
#include "play/modes/GameModeManager.h"

using namespace Game;

// The link breaks in the frame in which the game hears that a shot has counted. The server would now open the next one.
TEST(SilentServer, IsNamedInPlaceOfTheLastShotsResult) {
    Phone phone;
    World::Scope inHand(phone.world);
    enterMatch(phone);
    Finger finger(phone.world, [&] {
        phone.frame();
        const auto session = getService<H2HServiceApi>().getCurrentMatchSession();
        if (phone.link->weather().isDown || !session || !session->ownEvents().shotInputCompleteEvent) return;
        phone.link->weather().isDown = true;
        phone.link->cutSockets();
    });
    const auto play = [&] { finger.wait(1), finger.play(); };
    ASSERT_TRUE(finger.until([&] { return phone.link->weather().isDown; }, 120, play)) << phone.whatIsThere();
    const std::string waiting = translate("game", "waiting-for-server");
    EXPECT_TRUE(phone.runUntil([&] { return phone.findsText(waiting); }, 15))
        << GameModeManager::getCurrentGameMode()->getDebuggingInfo();
    phone.link->weather().isDown = false;
    EXPECT_TRUE(phone.runUntil([&] { return finger.canPlay(); }, 40)) << phone.whatIsThere();
    EXPECT_FALSE(phone.findsText(waiting));
}
