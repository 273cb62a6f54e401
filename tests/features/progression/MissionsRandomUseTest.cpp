/*
 * Touches missions and the season at random, then checks that phone and server agree. The first
 * test goes through the screens as a RandomUser would; the second calls the services directly, so
 * that requests overlap, get cut off or outlast the season. In both, doSomeTasks and giveGems work
 * on the server's side, and expectSame compares the two users only after the disturbances are
 * over.
 */
#include "../../RandomUser.h"
#include "../../Switches.h"
#include "MissionVisit.h"

// Somebody touches whatever there is in missions and season, with a poor link, while tasks are done and days end.
using namespace Game;

namespace {

constexpr const char* actions[] = {"CasesOpened",      "DailyFinds", "LuckyShots",    "LuckyShotRings", "MiniGolfRings",
                                   "TournamentRounds", "H2HWins",    "HolesFinished", "GreensHit",      "Birdies"};

// Does one to four tasks, and the same one may come twice. The index fits because between leaves
// out its upper bound: ten names give 0 to 9.
void doSomeTasks(ServerCall& call, Random& random) {
    for (int i = random.between(1, 5); i > 0; --i) does(call, actions[random.between(0, int(std::size(actions)))]);
}
void giveGems(ServerCall& call) {
    Reward reward;
    reward.things.premium = 500;
    giveReward(call, reward);
}

// Achievements and season are compared as JSON, so a difference in what is written of them shows
// in the failure as text.
void expectSame(const User& shown, const User& known) {
    EXPECT_EQ(writeJson(shown.achievements), writeJson(known.achievements));
    EXPECT_EQ(writeJson(shown.rewardSeason), writeJson(known.rewardSeason));
    EXPECT_EQ(shown.globalProgress->virtualCoins, known.globalProgress->virtualCoins);
    EXPECT_EQ(shown.globalProgress->premium, known.globalProgress->premium);
}

}

TEST(RandomUse, InMissionsAndSeason) {
    eachRandomUser([](RandomUser& somebody) {
        Random& random = somebody.random;
        Phone phone;
        phone.asServer(giveGems);
        for (int step = 0; step < 60; ++step) {
            if (random.between(0, 2) == 0 && phone.canTap("missionsCard")) phone.tap("missionsCard");
            if (random.between(0, 4) == 0) phone.asServer([&](ServerCall& call) { doSomeTasks(call, random); });
            if (random.between(0, 8) == 0) phone.link->weather().messagesUntilCut = random.between(1, 4);
            // The comma keeps both calls under the if: after up to 479 hours away, the phone also
            // gets its rest.
            if (random.between(0, 30) == 0)
                phone.killAndStart(std::chrono::hours(random.between(1, 24 * 20))), phone.rest(3);
            somebody.touchSomething(phone);
        }
        somebody.goHome(phone);
        expectSame(*phone.user(), phone.onServer().get<User>());
        somebody.expectNoErrors();
    });
}

TEST(SessionRuns, InMissionsAndSeason) {
    int first = 0, count = 8;
    switches::sessionRuns.read(first, count);
    for (int seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("run " + std::to_string(seed));
        Random random{std::uint64_t(seed)};
        // SeasonCalledOffTest finds another season at 28 days and 1 hour, so at most five hours
        // are left here. Case 3 takes up to 59 minutes at a time, so some runs cross the end.
        MissionVisit ada(seasonStart + std::chrono::days(27) + 20h);  // the season ends soon
        ada.asServer(giveGems);
        std::vector<Promise<>> asked;
        // An empty then turns answers of different types into Promise<>, so that one list can hold
        // them.
        const auto ask = [&](const auto& question) { asked.push_back(question.then([](const auto&) {})); };
        auto& seasons = getService<RewardSeasonServiceApi>();
        auto& weather = ada.link->weather();
        for (int step = 0; step < 40; ++step) {
            const std::string season = ada.season().seasonId;
            // With unlocked() at 3 the ranks are 0 to 3; max keeps the range from being empty when
            // it is below 0.
            const int rank = random.between(0, std::max(ada.unlocked() + 1, 1));
            switch (random.between(0, 6)) {
                case 0: ada.asServer([&](ServerCall& call) { doSomeTasks(call, random); }); break;
                case 1: asked.push_back(seasons.purchaseStageUnlock(season, rank, rankUpPrice(ada.seasons()))); break;
                case 2: ask(seasons.claimRewardSeasonItemReward(season, rank, random.between(0, 2) == 0)); break;
                case 3: ada.staysUntil(ada.server.now() + std::chrono::minutes(random.between(1, 60))); break;
                default:
                    for (auto& [id, group] : ada.user().achievements->activeAchievements)
                        ask(getService<AchievementServiceApi>().claimAchievementItemReward(id, random.between(0, 6)));
            }
            weather.delay = seconds(random.between(0.0f, 0.5f));
            if (random.between(0, 3) == 0) weather.messagesUntilCut = random.between(1, 12);
            if (random.between(0, 4) == 0) {
                weather.isHanging = true;
                ada.run(random.between(0.5f, 4.0f));
                weather.isHanging = false;
            }
            ada.run(random.between(0.0f, 1.5f));
        }
        // This resets the link itself, as weather is a reference; a cut still to come could
        // otherwise disturb the last answers.
        weather = {};
        EXPECT_TRUE(ada.runUntil([&] { return std::ranges::none_of(asked, &Promise<>::isPending); })) << ada.report();
        // Refused claims count too: whatever was asked has to resolve, not reject.
        for (auto& each : asked) EXPECT_TRUE(each.isResolved());
        ada.run(2);
        expectSame(ada.user(), ada.player().get<User>());
        EXPECT_EQ(ada.failure(), "");
    }
}
