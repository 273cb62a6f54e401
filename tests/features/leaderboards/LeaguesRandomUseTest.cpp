#include "../../Phone.h"
#include "engine/log/Log.h"
#include "engine/random/Random.h"
#include "features/leaderboards/CrestalCupPage.h"
#include "features/progression/Deeds.h"
#include "models/FeatureRecords.h"
#include "server/GameServer.h"

// Somebody touches whatever there is at school and on the leaderboards, in a hurry and with a poor link, while matches
// open one thing after the other. RANDOM_USE="4711 1" ./test RandomUse plays that one again.
using namespace Game;

TEST(RandomUse, AtSchoolAndInTheLeagues) {
    int first = 0, count = 2;
    if (const char* wanted = std::getenv("RANDOM_USE")) std::sscanf(wanted, "%d %d", &first, &count);
    for (int seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("player " + std::to_string(seed));
        LogCapture log;
        Random random{std::uint64_t(seed)};
        GameServer server;
        // Every other one has the school behind him, and plays in the cup.
        const bool isInCup = seed % 2 == 1;
        Phone phone({.server = &server, .player = isInCup ? Phone::Player::KnowsTheGame : Phone::Player::HasLearned});
        const auto onServer = [&](const std::function<void(ServerCall&)>& change) {
            server.attempt("a test's call",
                           [&] { change(server.callOf(server.player(phone.onServer().get<User>().id))); });
        };
        if (isInCup)
            onServer([](ServerCall& call) { call.player.change<User>().leagueUserData->maxDivisionIdReached = 3; });
        std::string story;
        for (int step = 0; step < 50; ++step) {
            for (const char* way : {"qSchoolCard", "LeaderboardsButton", "CrestalCupToaster"})
                if (random.between(0, 2) == 0 && phone.canTap(way)) phone.tap(way);
            if (random.between(0, 4) == 0)
                onServer([](ServerCall& call) {
                    call.server.tell(call, MatchPlayed{.end = MatchPlayed::End::Won, .coins = 200});
                    std::optional<CrestalCupStats> stats;
                    call.server.tell(call,
                                     CupTournamentEnded{call.server.now(), {.displayName = "Nine", .rank = 5}, stats});
                });
            if (random.between(0, 8) == 0) phone.link->weather().messagesUntilCut = random.between(1, 4);
            const auto names = phone.choices();
            if (names.empty()) {
                phone.rest(2);
                continue;
            }
            const std::string& name = names[std::size_t(random.between(0, int(names.size())))];
            story += name + ", ";
            phone.tap(name, random.unit() < 0.5f ? 0.05 : 1);
            if (random.between(0, 10) == 0) phone.press(Key::Back);
        }
        for (int i = 0; i < 30 && !phone.canTap("playButton"); ++i) {
            if (phone.canTap("next")) phone.tap("next");  // a bag is seen to its end
            phone.press(Key::Back), phone.rest(1);
        }
        EXPECT_TRUE(phone.canTap("playButton")) << phone.whatIsThere() << " after " << story;
        phone.rest(2);
        const User& known = phone.onServer().get<User>();
        EXPECT_EQ(phone.user()->globalProgress->virtualCoins, known.globalProgress->virtualCoins);
        EXPECT_EQ(phone.user()->rewards->rewardsToClaim.size(), known.rewards->rewardsToClaim.size());
        for (auto& [level, line] : log.lines) EXPECT_LT(level, LogLevel::Error) << line << " after " << story;
    }
}
