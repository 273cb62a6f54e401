/*
 * Plays matches as one golfer against a test server and checks which features the school track
 * opens, which rewards it grants and how it counts progress. A visit changes the account, and the
 * helpers then read the outcome through the school service or the user's own list of grants.
 * Requests resolve only while the visit runs, so each claim or skip is followed by a short run
 * before its result is read. One test also carries an account over from one visit to a second on
 * the same server.
 */
#include "LeagueVisit.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/leaderboards/qschool/QSchoolTexts.h"
#include "features/store/RewardServiceApi.h"

using namespace Game;

namespace {

const Instant noon = *readInstant("2027-01-05T12:00:00Z");

QSchoolServiceApi& school() { return getService<QSchoolServiceApi>(); }

// All that is open, of what the track opens one day.
std::set<QSchoolUnlock> open() {
    // Only features named in some step's unlocks can turn up here. ClubBag or Friends, which are
    // open without any step, never appear in the result.
    std::set<QSchoolUnlock> found;
    for (auto& step : school().getUserQSchoolItems())
        for (QSchoolUnlock feature : step.unlocks)
            if (school().isUnlocked(feature)) found.insert(feature);
    return found;
}

std::vector<ClaimedRewardGrant> claim(LeagueVisit& visit, const std::string& step) {
    std::vector<std::int64_t> ids;
    // A step without a waiting grant leaves ids empty. The claim is still sent and must resolve,
    // which is how a second claim of the same step comes back with nothing.
    for (auto& grant : schoolGrantsOf(visit.user()))
        if (grant->qSchoolRewardDefn.itemId == step) ids.push_back(grant->grantId);
    const auto claimed = getService<RewardServiceApi>().claimGlobalRewardGrants(ids, GrantReason::qSchoolTierComplete);
    visit.run(1);
    EXPECT_TRUE(claimed.isResolved()) << visit.report();
    return claimed.isResolved() ? claimed.value() : std::vector<ClaimedRewardGrant>();
}

}

TEST(School, OpensTheGameMatchByMatch) {
    using enum QSchoolUnlock;
    // Keyed by the total of matches finished, not by the step's own length: the step after match 4
    // ends at 6, so it takes two matches. Totals left out, such as 5 or 7, must open nothing.
    const std::map<int, std::set<QSchoolUnlock>> opens{{2, {FreeRewards, StoreDailyClubs, Leaderboard}},
                                                       {3, {LuckyShot, BallCollection}},
                                                       {4, {Tournaments}},
                                                       {6, {CountryClubs}},
                                                       {8, {PinBag, StorePinsSection}},
                                                       {10, {Seasons}},
                                                       {13, {StoreSpecialOffers, MiniGolf}},
                                                       {16, {Battles}},
                                                       {22, {CourseMastery, CrestalCup}}};
    GameServer server;
    LeagueVisit ada(server, "Ada", noon);
    Object listener;
    std::vector<QSchoolUpdatedEvent> told;
    bool hadGrant = true;  // whenever a step is told as finished, its reward is there to be announced
    EventHub::instance()->subscribe<QSchoolUpdatedEvent>(&listener, [&](const QSchoolUpdatedEvent& event) {
        told.push_back(event);
        // itemProgress counts matches within the current step, so zero in an update means that a
        // step has just been finished. The grant has to exist by then, since a listener may look
        // it up at once.
        if (event.updatedData && event.updatedData->itemProgress == 0)
            hadGrant &= school().getLatestNotShownQSchoolRewardGrant() != nullptr;
    });
    ada.play(0, 1, false);
    EXPECT_EQ(school().getProgress(), (Pair<int, int>{0, 22})) << "nobody learns by running away";
    std::set<QSchoolUnlock> expected;
    for (int match = 1; match <= 23; ++match) {
        // Odd matches call play(1, 0) and even ones play(0, 1), so that both outcomes are shown to
        // count alike.
        ada.play(match % 2, 1 - match % 2);
        if (const auto now = opens.find(match); now != opens.end())
            expected.insert(now->second.begin(), now->second.end());
        EXPECT_EQ(open(), expected) << "after " << match;
        // Match 23 lies past the end of the track: progress stays at 22 and nothing more opens.
        EXPECT_EQ(school().getProgress().first, std::min(match, 22));
        const auto grant = school().getLatestNotShownQSchoolRewardGrant();
        EXPECT_EQ(grant != nullptr, opens.contains(match)) << match;
        // Without this, the grant of match 4 would still be the latest unshown one after match 5,
        // and the check above would fail there. On matches that finish no step, the call is made
        // with null.
        school().setQSchoolRewardGrantShown(grant);
    }
    EXPECT_TRUE(hadGrant);
    for (QSchoolUnlock never : {ClubBag, StoreClubBags, UserProfiles, Friends, MOTDs, Battles})
        EXPECT_TRUE(school().isUnlocked(never));

    EXPECT_FALSE(school().isQSchoolCompleteAndClaimed()) << "seven rewards wait";
    for (auto& step : school().getUserQSchoolItems()) {
        EXPECT_EQ(claim(ada, step.id).size(), 1u) << step.id;
        EXPECT_TRUE(claim(ada, step.id).empty()) << step.id;
    }
    EXPECT_TRUE(school().isQSchoolCompleteAndClaimed());
    EXPECT_TRUE(told.back().completeAndClaimed);
}

TEST(School, ProgressUpToAFeature) {
    GameServer server;
    LeagueVisit ada(server, "Ada", noon);
    ada.play(3);
    // PinBag comes with match 8, so three matches give 3 of 8. FreeRewards needs two, and the
    // count stops there: 2 of 2, not 3 of 2.
    EXPECT_EQ(school().getProgress(QSchoolUnlock::PinBag), (Pair<int, int>{3, 8}));
    EXPECT_EQ(school().getProgress(QSchoolUnlock::FreeRewards), (Pair<int, int>{2, 2}));
    int locked = 0, unlocked = 0;
    // Of the two callbacks, the first runs for a locked feature and the second for an open one.
    // PinBag and LuckyShot take one path each, so a total of one apiece shows that no call ran
    // both.
    school().isUnlocked(
        QSchoolUnlock::PinBag, [&] { ++locked; }, [&] { ++unlocked; });
    school().isUnlocked(
        QSchoolUnlock::LuckyShot, [&] { ++locked; }, [&] { ++unlocked; });
    EXPECT_EQ(locked, 1);
    EXPECT_EQ(unlocked, 1);
}

TEST(School, WhatIsSkippedOpensAndPaysNothing) {
    GameServer server;
    LeagueVisit ada(server, "Ada", noon);
    ada.play(1);
    const auto skip = [&](std::optional<std::string> step) {
        const auto skipped = school().skipQSchoolItem(step);
        ada.run(1);
        EXPECT_TRUE(skipped.isResolved()) << ada.report();
    };
    skip("big_stage");
    EXPECT_TRUE(school().isUnlocked(QSchoolUnlock::Tournaments));
    EXPECT_FALSE(school().isUnlocked(QSchoolUnlock::FreeRewards)) << "one that comes before it";
    // The match already played still counts towards the first step, which the skip of a later one
    // leaves alone.
    EXPECT_EQ(ada.user().qSchool->itemProgress, 1);
    // A repeated skip and an unknown id both resolve, but neither is added to the skipped ones.
    skip("big_stage"), skip("no such step");
    EXPECT_EQ(ada.user().qSchool->skippedItemIds.size(), 1u);
    // An empty optional skips all the steps that remain, up to the last, which opens
    // CourseMastery.
    skip({});
    EXPECT_TRUE(school().isUnlocked(QSchoolUnlock::CourseMastery));
    EXPECT_TRUE(schoolGrantsOf(ada.user()).empty());
    EXPECT_TRUE(school().isQSchoolCompleteAndClaimed());
}

TEST(School, OlderAccountsBeginWithTheMatchesThatTheyHavePlayed) {
    GameServer server;
    {
        LeagueVisit ada(server, "Ada", noon);
        ada.asServer([](ServerCall& call) {
            User& user = call.player.change<User>();
            // An account without school data must have its progress worked out from its record at
            // the next visit. This one has 3 wins and 4 losses, thus 7 matches.
            user.qSchool = nullptr;
            user.h2hUserData->getTourEntry(1).wins = 3, user.h2hUserData->getTourEntry(1).losses = 4;
        });
    }
    LeagueVisit ada(server, "Ada", noon + 24h);
    EXPECT_EQ(school().getProgress(), (Pair<int, int>{7, 22}));
    // Seven matches reach the steps that end at 2, 3, 4 and 6, hence four grants. The next would
    // come at 8.
    EXPECT_EQ(schoolGrantsOf(ada.user()).size(), 4u);
}
