/*
 * Plays through the challenge screens as a player would, by links, taps and the Back key, against
 * a game server. The fixture brings a phone to the menu and gives the player 5000 coins; the tests
 * then compare what the phone shows with what the server has recorded. Payment, refusal, claimed
 * rewards and history are covered, as well as the way back from each window. Steps within a test
 * build on each other, since each tap starts from the screen that the last one left open.
 */
#include <regex>

#include "../../PhoneHands.h"
#include "../../play/Finger.h"
#include "ReachedGoal.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/social/UserInfoManager.h"
#include "features/store/server/Rewards.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentUserData.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/info/TournamentWays.h"
#include "features/tournaments/round/TournamentGameModeController.h"
#include "play/modes/GameModeManager.h"
#include "server/GameServer.h"
#include "server/OwnServer.h"
#include "ui/views/FlowManager.h"
#include "ui/views/InputLockManager.h"

using namespace Game;

namespace {

struct ChallengeWays : testing::Test {
    Phone phone;
    // The finger moves the game on through this callback, one frame of the phone at a time, so it
    // must not outlive the phone declared above it.
    Finger finger{phone.world, [this] { phone.frame(); }};

    void SetUp() override {
        phone.reachMenu();
        // The wallet is changed on the server and also put into the sideband, so that the phone
        // learns of the 5000 coins. A test that leaves out the second step makes the two disagree.
        phone.asServer([](ServerCall& call) {
            auto& wallet = call.player.change<User>().globalProgress;
            wallet->virtualCoins = 5000;
            call.sideband().globalProgress = wallet;
        });
    }
    void follow(const std::string& link) {
        FlowManager::instance()->loadHyperlink(link).ifPossible();
        phone.rest();
    }
    // Reads the server's record, so a check on it cannot be satisfied by what the phone merely
    // shows.
    const User& onServer() { return phone.onServer().get<User>(); }
    // Null both when the player has no challenge data at all and when this one has not been
    // entered.
    const ChallengeEntry* entry() {
        return onServer().challenge ? onServer().challenge->entries.get("whisper_sprint") : nullptr;
    }
    bool standsOnTheCourse() {
        return phone.runUntil(
            [&] {
                // The mode alone is not enough: the round counts as reached when the player can
                // also aim or putt. Before any mode runs the cast gives null, and the wait goes
                // on.
                return dynamic_cast<TournamentGameModeController*>(GameModeManager::getCurrentGameMode()) &&
                       (finger.canAim() || finger.canPutt());
            },
            90);
    }
};

}

TEST_F(ChallengeWays, FromALinkWithQuickTapsOneTryIsPaid) {
    // The capitals are on purpose; the entry is looked up below under the id in small letters.
    follow("tournaments/challenge/Whisper_Sprint");
    ASSERT_TRUE(phone.shows(tournamentInfoVipScreen)) << phone.whatIsThere();
    const auto coins = onServer().globalProgress->virtualCoins;
    // The first button only opens the choice of how to pay, so even two taps on it leave the 5000
    // coins alone.
    tapTwice(phone, "priceButton");
    phone.rest(2);
    EXPECT_TRUE(phone.findsText("Tries with this entry: 3. Your best one counts.")) << phone.whatIsThere();
    EXPECT_EQ(onServer().globalProgress->virtualCoins, coins);
    // This is the tap that pays. Two payments would leave 4000 coins instead of 4500.
    tapTwice(phone, "fee");
    ASSERT_TRUE(standsOnTheCourse()) << phone.whatIsThere();
    EXPECT_EQ(onServer().globalProgress->virtualCoins, coins - 500);
    ASSERT_TRUE(entry());
    // One payment buys three tries, and the one that has just begun is already taken off.
    EXPECT_EQ(entry()->retriesRemaining, 2);

    // The try waits, and the way back leads home over the list of challenges.
    phone.press(Key::Back);
    phone.tap("saveExitButton", 4);
    ASSERT_TRUE(phone.shows(tournamentInfoVipScreen)) << phone.whatIsThere();
    EXPECT_TRUE(phone.canTap("restartButton"));
    phone.press(Key::Back);
    ASSERT_TRUE(phone.shows(tournamentHubScreen)) << phone.whatIsThere();
    EXPECT_TRUE(phone.findsText("Quick rounds")) << phone.whatIsThere();
    phone.press(Key::Back);
    EXPECT_TRUE(phone.shows(mainMenuScreen)) << phone.whatIsThere();
    // A lock left behind by one of the windows would make the menu deaf to taps.
    EXPECT_FALSE(InputLockManager::instance()->isLocked());
}

// In a link, small and capital letters are the same. A host may write an id with either.
TEST(ChallengeLinks, LeadToAChallengeWithCapitalsInItsId) {
    const std::string id = "whisper_sprint", written = "Whisper_Sprint", file = "gamedata/challenges.json";
    const std::string challenges = *Folder("content").read(file);
    // The quotes in the pattern limit the change to strings that are exactly this id; a longer
    // string that contains it stays as it is.
    const OwnServer::Files files{
        {file, std::regex_replace(challenges, std::regex("\"" + id + "\""), "\"" + written + "\"")}};
    OwnServer own(files);
    Phone phone(*own);
    phone.reachMenu();
    // The id now has capitals in the data, and both spellings in the link must find it.
    for (auto& link : {id, written}) {
        FlowManager::instance()->loadHyperlink("tournaments/challenge/" + link).ifPossible();
        phone.rest();
        EXPECT_TRUE(phone.shows(tournamentInfoVipScreen)) << phone.whatIsThere();
        phone.press(Key::Back);
    }
}

// A player who has too little, or is refused, can try again at once.
TEST_F(ChallengeWays, WhatTheServerRefusesCostsNothing) {
    follow("tournaments/challenge/whisper_sprint");
    // No sideband goes out here, so the phone still believes in 5000 coins and sends the payment.
    // The server has 100, fewer than the 500 needed, and has to be the one that refuses.
    phone.asServer([](ServerCall& call) {
        call.player.change<User>().globalProgress->virtualCoins = 100;  // unknown to the player
    });
    phone.tap("priceButton");
    phone.tap("fee", 5);
    EXPECT_TRUE(phone.shows(tournamentInfoVipScreen)) << phone.whatIsThere();
    EXPECT_EQ(onServer().globalProgress->virtualCoins, 100);
    // After a refusal the input must be free again, or the button checked below could not be used
    // for another try.
    EXPECT_FALSE(InputLockManager::instance()->isLocked());
    EXPECT_TRUE(phone.canTap("priceButton")) << phone.whatIsThere();
}

TEST_F(ChallengeWays, LinksLeadToTheirPlaceInTheHub) {
    const struct {
        // An unknown category falls back to the list of categories, while an unknown challenge
        // gives a message.
        const char *link, *shown;
    } cases[] = {{"tournaments", "Today"},
                 {"tournaments/vip_categories", "Quick rounds"},
                 {"tournaments/vip_categories/grid/Quick Rounds", "The Whisper Sprint"},
                 {"tournaments/vip_categories/carousel/gone", "Quick rounds"},
                 {"tournaments/challenge/gone", "Challenge not found"}};
    // The links are followed one after another on the same phone, so each must also work from the
    // screen where the last one ended.
    for (auto& each : cases) {
        follow(each.link);
        EXPECT_TRUE(phone.findsText(each.shown)) << each.link << phone.whatIsThere();
    }
}

// The highest division of the player's leagues decides in which one they play.
TEST_F(ChallengeWays, LeaguesOpenTheDivisionsOfTournaments) {
    const auto& tournaments = getService<TournamentServiceApi>();
    // A reference, so that the league data made in the next line really belongs to the user whom
    // the service looks at.
    auto& league = phone.user()->leagueUserData;
    if (!league) league = std::make_shared<LeagueUserData>();
    for (auto [reached, division] :
         {std::pair(0, DivisionType::Amateur), {3, DivisionType::Rookie}, {7, DivisionType::Pro}}) {
        league->maxDivisionIdReached = reached;
        EXPECT_EQ(tournaments.getMaxEligibleDivision(), division);
    }
}

TEST_F(ChallengeWays, AMissionPaysOnce) {
    phone.asServer([](ServerCall& call) {
        RewardItem coins;
        coins.virtualCoins = 700;
        reachGoal(call, Reward(coins));
    });
    follow("tournaments/challenge/whisper_sprint");
    // Two quick taps must claim once: 5000 and 700 make 5700, while a second payment would make
    // 6400.
    tapTwice(phone, "claimRewardButton");
    phone.rest(2);
    EXPECT_FALSE(phone.canTap("next")) << "coins alone fly to the wallet";
    EXPECT_EQ(onServer().globalProgress->virtualCoins, 5700);
    EXPECT_TRUE(phone.shows("tournaments", "vip.reward-claimed")) << phone.whatIsThere();
    EXPECT_FALSE(phone.canTap("claimRewardButton"));
}

// The challenge is in two categories.
TEST_F(ChallengeWays, TheHistoryHasEachChallengeOnce) {
    phone.asServer([](ServerCall& call) { reachGoal(call, {}); });
    follow("tournaments/challenge/whisper_sprint");
    phone.tapText("tournaments", "vip.tab-round");
    phone.tapText("tournaments", "vip.history");
    const std::string name = "The Whisper Sprint", shown = phone.textOf("scrollAdapter");
    // Needed before the comparison below, since a name that is missing gives the same result from
    // both searches and would pass it.
    EXPECT_NE(shown.find(name), shown.npos) << phone.whatIsThere();
    EXPECT_EQ(shown.find(name), shown.rfind(name)) << shown;
    // The texts of the widget are joined without spaces. One mission of 14 is 7.14 percent, shown
    // as 8, so the share is rounded up.
    EXPECT_EQ(phone.textOf("missions"), "1Missions done8%") << "of 14";
}

TEST_F(ChallengeWays, ThroughTheHubAndItsWindows) {
    phone.play("TournamentWidget");
    ASSERT_TRUE(phone.shows(tournamentHubScreen)) << phone.whatIsThere();
    phone.tapText("tournaments", "hub.tab-challenges");
    // Opening the tab is enough to mark challenges as seen, and the mark must reach the server.
    EXPECT_FALSE(onServer().clientSettings->seenVIPChallenges.empty())
        << "what comes later is new, also after a restart";
    phone.tap("Quick rounds");
    EXPECT_TRUE(phone.findsText("The Short Game")) << "the newest first: " << phone.whatIsThere();
    phone.tap("grid");
    phone.tap("The Whisper Sprint");
    ASSERT_TRUE(phone.shows(tournamentInfoVipScreen)) << phone.whatIsThere();
    phone.tapText("tournaments", "vip.tab-round");
    phone.tapText("tournaments", "leaders");
    EXPECT_TRUE(phone.shows(challengeLeadersModal)) << phone.whatIsThere();
    // The answer arrives later; the rest below gives it time before its value is read.
    const auto star = UserInfoManager::instance()->getSocialUserInfoData("player-01906");
    phone.rest();
    ASSERT_TRUE(star.isResolved());
    EXPECT_EQ(star.value().name, "Polly Bell");
    EXPECT_NE(star.value().imageUrl, UserInfoManager::UNKNOWN_IMAGE) << "the challenge gives only the name";
    phone.press(Key::Back);
    phone.tapText("tournaments", "vip.history");
    EXPECT_TRUE(phone.shows(vipTournamentHistory)) << phone.whatIsThere();
    // Nothing has been played in this test, so the history has to say that it is empty.
    EXPECT_TRUE(phone.shows("tournaments", "vip.history.no-challenges"));
    phone.press(Key::Back);

    // Back to where the player was, then to the categories, then to all ways to play.
    phone.press(Key::Back);
    ASSERT_TRUE(phone.shows(tournamentHubScreen)) << phone.whatIsThere();
    EXPECT_TRUE(phone.findsText("The Whisper Sprint")) << phone.whatIsThere();
    phone.press(Key::Back);
    EXPECT_TRUE(phone.findsText("Quick rounds")) << phone.whatIsThere();
    phone.tapText("tournaments", "hub.tab-tournaments");
    phone.tapText("tournaments", "leaders");
    EXPECT_TRUE(phone.shows(tournamentLeadersModal)) << phone.whatIsThere();
    // The first Back closes the list of leaders, and the second leaves the hub.
    phone.press(Key::Back);
    phone.press(Key::Back);
    EXPECT_TRUE(phone.shows(modeSelectScreen)) << phone.whatIsThere();
}
