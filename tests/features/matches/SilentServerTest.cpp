#include "StrokesByTouches.h"
#include "core/text/Translation.h"
#include "features/h2h/H2HServiceApi.h"
#include "play/modes/GameModeManager.h"
#include "ui/views/FlowManager.h"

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

// One word of the server's is lost while the link stands, so that each of the two waits for the other.
TEST(SilentServer, DoesNotHoldUpPlayForGood) {
    const struct {
        const char* what;
        std::function<void(Phone&)> enter;
        std::string lostWord;
    } losses[] = {
        {"a match: the next shot", enterMatch, "ShotInputStartedEvent"},
        {"a match: the verdict", enterMatch, "ShotInputCompleteEvent"},
        {"a round: the next shot", enterTournament, "ShotInputStartedEvent"},
    };
    for (auto& [what, enter, lostWord] : losses) {
        SCOPED_TRACE(what);
        GameServer server;  // with the recorded golf, which a phone's own one lacks
        Phone phone(server);
        World::Scope inHand(phone.world);
        enter(phone);
        Finger finger(phone.world, [&] { phone.frame(); });
        ASSERT_TRUE(phone.runUntil([&] { return finger.canPlay(); }, 60)) << phone.whatIsThere();
        phone.way.said = lostWord, phone.way.heard = "Noise";
        const auto isWaiting = [&] { return phone.findsText(translate("game", "waiting-for-server")); };
        ASSERT_TRUE(finger.until(isWaiting, 60, [&] { finger.wait(1), finger.play(); })) << phone.whatIsThere();
        phone.way.said.clear();
        EXPECT_TRUE(phone.runUntil([&] { return finger.canPlay() || phone.canTap("continueButton"); }, 30))
            << phone.whatIsThere();
        if (!finger.canPlay()) phone.tap("continueButton");  // on the tournament's screen
        EXPECT_TRUE(phone.runUntil([&] { return finger.canPlay(); }, 30)) << phone.whatIsThere();
    }
}

// The game starts anew twice, and does not go round in circles. The next match is played as always.
TEST(SilentServer, WhichNeverTellsTheEndLetsThePlayerGoHome) {
    Phone phone;
    World::Scope inHand(phone.world);
    enterMatch(phone);
    phone.way.said = "StrokePlayMatchCompleteEvent", phone.way.heard = "Noise";
    Finger finger(phone.world, [&] { phone.frame(); });
    const std::string farewell = translate("game", "alert.match-broken");
    ASSERT_TRUE(finger.until([&] { return phone.findsText(farewell); }, 400, [&] { finger.wait(1), finger.play(); }))
        << phone.whatIsThere();
    phone.way.said.clear();
    phone.tapText("common", "ok");
    ASSERT_TRUE(phone.shows(mainMenuScreen)) << phone.whatIsThere();
    enterMatch(phone);
    EXPECT_TRUE(phone.runUntil([&] { return finger.canPlay(); }, 30)) << phone.whatIsThere();
}
