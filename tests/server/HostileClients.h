#pragma once
#include <gtest/gtest.h>

#include <cstdio>

#include "OddQuestions.h"
#include "account/server/AccountPage.h"
#include "engine/log/Log.h"
#include "engine/time/Time.h"
#include "features/progression/Deeds.h"

// Clients that ask whatever they like. It costs nobody else anything.
namespace Game {

// Of this thread alone: other processes of the machine do not count.
inline double cpuSeconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

// For which one call may keep all others waiting: as players have it, with asserts, and with memory checked.
#ifdef NDEBUG
constexpr double longestWait = 0.05;
#elif !defined(__SANITIZE_ADDRESS__)
constexpr double longestWait = 0.4;
#else
constexpr double longestWait = 2;
#endif

// How long each kind of call took at its longest.
class Stopwatch {
public:
    template <class F>
    void measure(const std::string& what, F call) {
        const double begin = cpuSeconds();
        call();
        double& most = took[what];
        most = std::max(most, cpuSeconds() - begin);
    }
    void print(std::size_t count) const {
        const auto all = longestFirst();
        for (std::size_t i = 0; i < std::min(count, all.size()); ++i)
            std::printf("%7.2f ms  %s\n", all[i].first * 1000, all[i].second.c_str());
    }
    void expectShort() const {
        for (auto& [what, seconds] : took) EXPECT_LT(seconds, longestWait) << what;
    }

private:
    std::vector<std::pair<double, std::string>> longestFirst() const {
        std::vector<std::pair<double, std::string>> all;
        for (auto& [what, seconds] : took) all.emplace_back(seconds, what);
        std::ranges::sort(all, std::greater());
        return all;
    }
    std::map<std::string, double> took;
};

struct HostileClients : testing::Test {
    GameServer server;
    Instant now = ManualClock().utc();
    LogCapture log;
    void SetUp() override { server.step(now); }
    std::string idOf(const std::string& token) {
        return server.shared().get<NetworkLogin>(guestLoginName(token)).playerId;
    }
    std::int64_t coinsOf(const std::string& token) {
        return server.player(idOf(token)).get<User>().globalProgress->virtualCoins;
    }
    void letPlayAHole(const std::string& token) {
        EXPECT_FALSE(server.attempt("a hole", [&] {
            server.tell(server.callOf(server.player(idOf(token))), HolePlayed{.on = {.par = 3}, .strokes = 3});
        }));
    }
    std::vector<std::string> words() {
        std::vector<std::string> all = server.playerIds();
        for (int number = 1; number < 3000; ++number) all.push_back("resident-" + std::to_string(number));
        for (const char* other : {"heron", "club-1", "chat-club-1", "heron-nine-1", "replay-1", "store.rewardSeason.1"})
            all.emplace_back(other);
        return all;
    }
};

}
