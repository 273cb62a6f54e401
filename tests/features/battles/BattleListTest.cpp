/*
 * Checks which battles the schedule offers as time passes and as the host's settings change.
 * Clients join and play through their services, clocks are moved on by hand, and a short run
 * afterwards lets client and server catch up before the list is read again. Where the settings
 * matter, the text of battles.json is altered and a server of its own is started with it.
 */
#include "../../server/OwnEvents.h"
#include "BattleClient.h"
#include "PassTime.h"

// Which battles stand in the list: how long before they start, and how long after their end.
using namespace Game;

TEST(BattleList, ABattleThatIsOverStandsLastForHalfAnHour) {
    BattleClient ada("Ada", {.frameTime = 0.25f});
    const std::string id = ada.open()->id;
    ASSERT_EQ(ada.join(id), "");
    ASSERT_EQ(ada.enterMatch(id), "");
    // The battle moves to the back of the list once it is over, behind those that can still be
    // joined.
    ASSERT_TRUE(ada.playBattleUntil([&] { return !ada.schedule().empty() && ada.schedule().back()->id == id; }));
    EXPECT_TRUE(ada.schedule().back()->config->isComplete());
    EXPECT_TRUE(ada.schedule().front()->config->isOpenJoinable());
    const auto isListed = [&] { return std::ranges::count(ada.schedule(), id, &BattleInfo::id) > 0; };
    // 28 minutes are within the half hour, and the 3 that follow make 31, just past it.
    passTimeUntil(*ada.clock, ada.server.now() + 28min);
    ada.run(2);
    EXPECT_TRUE(isListed());
    passTimeUntil(*ada.clock, ada.server.now() + 3min);
    ada.run(2);
    EXPECT_FALSE(isListed());
}

TEST(BattleList, TheHostSaysHowLongBeforeItsStartABattleIsThere) {
    std::string text = *Folder("content/events").read("battles.json");
    const std::string_view usual = R"("openDuration": "PT15M")";
    for (const auto& [period, ahead] : {std::pair("PT0S", 0), std::pair("PT15M", 2), std::pair("P7D", 10)}) {
        SCOPED_TRACE(period);
        // Each round alters a fresh copy, so the usual text is there to be found. Were it missing
        // from the file, replace would throw out_of_range instead of testing the wrong settings.
        OwnEvents server("battles.json", std::string(text).replace(text.find(usual), usual.size(),
                                                                   R"("openDuration": ")" + std::string(period) + '"'));
        BattleClient ada("Ada", {.server = &*server});
        const auto isAhead = [](auto& battle) {
            return battle->config->isPending() && battle->id.starts_with("royale");
        };
        // Seven days would hold far more battles than 10, so that figure shows where the list is
        // cut off.
        EXPECT_EQ(std::ranges::count_if(ada.schedule(), isAhead), ahead);
    }
}

TEST(BattleList, ABattleThatHasBegunDaysBeforeItsTimeIsNotOfferedAgain) {
    std::string text = *Folder("content/events").read("battles.json");
    const std::string_view usual = R"("first": "2026-01-05T00:00:00Z", "interval": "PT5M")";
    // The first start now lies three days ahead, and the interval is dropped along with the old
    // text.
    text.replace(text.find(usual), usual.size(), R"("first": ")" + toText(ManualClock().utc() + 72h) + '"');
    OwnEvents server("battles.json", text);
    BattleClient ada("Ada", {.server = &*server, .frameTime = 0.25f});
    const std::string id = ada.open()->id;
    ASSERT_EQ(ada.join(id), "");
    ASSERT_EQ(ada.enterMatch(id), "");
    ASSERT_TRUE(ada.runUntil([&] { return ada.atServer().isOver; }, 400));
    // After 25 of the 72 hours the planned start is still ahead. The time alone would therefore
    // not keep the played battle from being offered.
    passTimeUntil(*ada.clock, ada.server.now() + 25h);
    ada.run(2);
    ASSERT_TRUE(ada.open());
    EXPECT_NE(ada.open()->id, id);
    EXPECT_EQ(ada.join(ada.open()->id), "");
}

TEST(BattleList, ASeriesMayHaveADotInItsName) {
    std::string text = *Folder("content/events").read("battles.json");
    // Turns the first "royale" into "royale.2026".
    text.insert(text.find("royale") + std::string_view("royale").size(), ".2026");
    OwnEvents server("battles.json", text);
    BattleClient ada("Ada", {.server = &*server, .frameTime = 0.25f}), bob("Bob", {.frameTime = 0.25f, .with = &ada});
    const std::string id = ada.open()->id;
    ASSERT_EQ(ada.join(id), "");
    ASSERT_EQ(ada.enterMatch(id), "");
    // Ada's battle has begun, so Bob is offered another one of the same start, marked by ".1".
    // That ending must not be confused with the dot in the name.
    EXPECT_EQ(bob.open()->id, id + ".1");
    EXPECT_EQ(bob.join(id + ".1"), "");
}

TEST(BattleList, ALobbyThatEverybodyHasLeftIsForgottenAfterItsTime) {
    BattleClient ada("Ada", {.frameTime = 0.25f});
    const auto battle = ada.open();
    const Instant start = battle->config->startTime;
    ASSERT_EQ(ada.join(battle->id), "");
    ada.speaks([&] { ada.battles().cancelEvent(battle->id).ifPossible(); });
    ada.run(2);
    // Leaving does not remove the lobby at once. It goes only when the start has passed.
    ASSERT_TRUE(ada.server.shared().has<BattleLobby>(battle->id));
    passTimeUntil(*ada.clock, start + 1min);
    ada.run(2);
    EXPECT_FALSE(ada.server.shared().has<BattleLobby>(battle->id));
}
