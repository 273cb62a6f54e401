#include "OwnTournaments.h"
#include "core/text/NumberExtensions.h"
#include "features/leaderboards/CrestalCupWindows.h"
#include "features/store/OpenMysteryRewards.h"
#include "features/tournaments/hub/TournamentHubRow.h"

// Tournaments of one hole, and what players are told when a round or all of it is over.
using namespace Game;

namespace {

// Both end at the same time. All places of the cup win something, and only the first one of the trophy.
std::string twoHours() {
    const auto one = [](const std::string& name, const char* lastPrize) {
        return "\"" + name +
               R"(": {"first": "2026-05-01T00:00:00Z", "length": "PT2H", "entries": [{
            "name": {"en": ")" +
               name + R"("},
            "holes": [[{"course": "heron", "hole": 1}]], "purses": {"Amateur": 10000}, "prizes": [{"maxRank": )" +
               lastPrize + R"(, "coins": 10, "clubDefn": {"bagType": "silver", "numCommon": 5}}],
            "config": {"closeDuration": "PT1H", "imageUrl": "/images/tournaments/cup.png", "zcPointsEnabled": true,
                "divisions": [{"divisionType": "Amateur", "cost": {"price": 0, "currency": "Virtual"},
                               "maxReplays": 3, "replayCost": {"price": 0, "currency": "Virtual"}}]}}]})";
    };
    return "{" + one("Cup", "1000") + "," + one("Trophy", "1") + "}";
}

struct OneHole : OwnTournaments {
    OneHole() : OwnTournaments(twoHours()) {}

    std::shared_ptr<TournamentRewardGrant> resultOf(const std::string& id) {  // that the player has yet to hear
        const auto entry = service().getCompletedUserTournamentEntry(id);
        EXPECT_TRUE(entry) << id;
        return entry ? service().getPendingRewardGrant(entry->rewardDefnId, false) : nullptr;
    }
};

}

TEST_F(OneHole, TheEndUnderAnotherTryIsToldOnce) {
    open("Cup");
    playOn();
    phone.tap("backButton");  // the table
    phone.tap("restartButton"), phone.tap("freeButton");
    ASSERT_TRUE(isOnTheHole()) << phone.whatIsThere();
    passTimeTo("01:59:58");
    ASSERT_TRUE(phone.shows(tournamentTimesUpModal)) << phone.whatIsThere();
    phone.tap("goOn", 4);
    EXPECT_TRUE(phone.shows("common", "button-collect-rewards")) << phone.whatIsThere();
    EXPECT_FALSE(phone.canTap("goOn"));
}

// The trophy has brought nothing, and the cup's result comes first at home.
TEST_F(OneHole, AnEndThatWasReadIsNotToldAtHome) {
    open("Cup");
    playOn();
    goHome();
    open("Trophy");
    begin();
    passTimeTo("01:59:58");
    phone.tap("goOn", 4);
    EXPECT_FALSE(resultOf("Trophy-0"));
    EXPECT_TRUE(resultOf("Cup-0"));
}

// The player has closed the table before the server could say what they have won.
TEST_F(OneHole, APrizeThatComesLateIsShownAtHome) {
    open("Cup");
    playOn();
    goHome();
    phone.server.faults.heldCommands = {"ClaimGlobalRewardGrantsCommand"};
    passTimeTo("02:00:00");
    phone.tap("goOn", 6);     // to the table
    phone.tap("goOnButton");  // without waiting
    phone.tap("closeButton");
    phone.tap("goOn");  // in the season's cup
    phone.tap("bag", 2);
    phone.server.faults.heldCommands.clear(), phone.server.releaseCommands();
    phone.rest(4);
    EXPECT_FALSE(phone.shows(openMysteryRewardsModal)) << phone.whatIsThere();
    phone.tap("home", 2);
    EXPECT_TRUE(phone.shows(openMysteryRewardsModal)) << phone.whatIsThere();
}

TEST_F(OneHole, OnlyAnUnfinishedRoundWaits) {
    const auto isSaidToWait = [&] {  // to who leaves it by the pause menu
        phone.press(Key::Back);
        EXPECT_TRUE(phone.shows(pauseModal)) << phone.whatIsThere();
        phone.tap("saveExitButton", 0);
        return phone.runUntil([&] { return phone.shows("tournaments", "message-round-saved"); }, 8);
    };
    open("Cup");
    begin();
    EXPECT_TRUE(isSaidToWait()) << phone.whatIsThere();
    begin();
    ASSERT_TRUE(
        phone.runUntil([&] { return round.isTurn() ? (round.hit(), false) : phone.canTap("continueButton"); }, 200));
    EXPECT_FALSE(isSaidToWait());
    EXPECT_TRUE(phone.shows(standingsScorecardModal)) << "their place: " << phone.whatIsThere();
}

// In the list, which begins with the cup otherwise.
TEST_F(OneHole, ARoundThatWaitsStandsFirst) {
    const auto first = [&] { return phone.world.find<TournamentHubList>()->getData().at(1)->entry.tournament->id; };
    phone.play("TournamentWidget");
    EXPECT_EQ(first(), "Cup-0");
    goHome();
    open("Trophy");
    begin();
    phone.press(Key::Back);
    phone.tap("saveExitButton", 8);
    phone.press(Key::Back);
    ASSERT_TRUE(phone.shows(tournamentHubScreen)) << phone.whatIsThere();
    EXPECT_EQ(first(), "Trophy-0");
}

TEST_F(OneHole, APlaceBehindThePrizesCountsForTheCup) {
    phone.onServer().change<User>().leagueUserData->maxDivisionIdReached = 3;  // from there on players are in it
    phone.startAnew();
    round.listen();
    open("Trophy");
    playOn(3);
    phone.tap("backButton");  // the table of the moment
    passTimeTo("02:00:00");
    ASSERT_TRUE(phone.shows(standingsScorecardModal)) << "the final one: " << phone.whatIsThere();
    phone.tap("backButton");
    EXPECT_TRUE(phone.shows(crestalCupStandingsModal)) << phone.whatIsThere();
}

TEST_F(OneHole, TheListShowsTheFinalPlace) {
    open("Trophy");
    playOn(8);
    phone.tap("backButton");  // the table
    passTimeTo("01:56:00");
    phone.tap("backButton");
    ASSERT_TRUE(phone.shows(tournamentHubScreen)) << phone.whatIsThere();
    phone.rest();
    const std::string before = phone.textOf("rank");
    passTimeTo("02:00:00");
    const auto result = resultOf("Trophy-0");
    ASSERT_TRUE(result);
    EXPECT_EQ(phone.textOf("rank"), toOrdinal(result->tournamentRewardDefn.place));
    EXPECT_NE(phone.textOf("rank"), before) << "others have come in meanwhile";
}
