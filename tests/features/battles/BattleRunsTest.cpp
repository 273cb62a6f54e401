#include <cstdlib>

#include "BattleClient.h"
#include "engine/log/Log.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/progression/Deeds.h"

// Two players go from battle to battle under every kind of trouble. A run is told by its number alone:
// BATTLE_RUNS="4711 1" ./test BattleRuns plays run 4711 again, BATTLE_RUNS="0 1000" the first thousand.
using namespace Game;

namespace {

struct BattleDeeds {
    std::map<std::string, int> shots, stages, ends;  // how often each was told
};
BattleDeeds* battleDeeds = nullptr;
struct BattleDeedsPage : ServerPage {
    explicit BattleDeedsPage(GameServer& server) {
        const auto where = [](ServerCall& call, const Occasion& on) {
            return call.player.id + " " + on.id + " " + std::to_string(on.stage);
        };
        server.hear<ShotPlayed>([where](ServerCall& call, const ShotPlayed& shot) {
            if (battleDeeds) ++battleDeeds->shots[where(call, shot.on) + "." + std::to_string(shot.stroke)];
        });
        server.hear<HolePlayed>([where](ServerCall& call, const HolePlayed& hole) {
            if (battleDeeds) ++battleDeeds->stages[where(call, hole.on)];
        });
        server.hear<EventEnded>([](ServerCall& call, const EventEnded& event) {
            if (battleDeeds) ++battleDeeds->ends[call.player.id + " " + event.on.id];
        });
    }
};
const ServerPageClass<BattleDeedsPage> battleDeedsPage;

class BattleRun {
public:
    explicit BattleRun(int seed) : random(std::uint64_t(seed) * 2654435761u + 1) {
        battleDeeds = &deeds;
        players.push_back(std::make_unique<BattleClient>("Ada", LocalGame::Options{.frameTime = 0.1f}));
        players.push_back(std::make_unique<BattleClient>(
            "Bob", LocalGame::Options{.frameTime = 0.1f, .with = players.front().get()}));
        for (auto& player : players) {
            User& user = player->player().change<User>();
            user.globalProgress->virtualCoins = purse;
            user.leagueUserData->maxDivisionIdReached = 2;
            player->battleStrokes = [this](int, int) {
                return Stroke{.isHoled = chance(0.2), .feet = random.between(2.0f, 30.0f), .after = 6, .flight = 5};
            };
        }
    }
    ~BattleRun() {
        battleDeeds = nullptr;
        while (!players.empty()) players.pop_back();  // the first one has the server
    }

    void play() {
        for (const double end = now() + random.between(300.0f, 700.0f); now() < end && !HasFailure();) frame(true);
        for (auto& player : players) player->link->weather() = {};
        isLeaving = true;
        for (int i = 0; i < 5000 && !HasFailure(); ++i) frame(false);  // the last battles end
        for (auto* counted : {&deeds.shots, &deeds.stages, &deeds.ends})
            for (auto& [where, times] : *counted) EXPECT_EQ(times, 1) << where;
        for (auto& player : players) check(*player);
        if (HasFailure()) std::cout << history;
    }
    int battles() const { return int(deeds.ends.size()); }

private:
    static bool HasFailure() { return testing::Test::HasFailure(); }
    bool chance(double share) { return random.unit() < float(share); }
    double now() const { return players.front()->world.time.real; }
    void note(BattleClient& player, const std::string& what) {
        history += std::to_string(now()) + " " + *player.signedInAs + " " + what + "\n";
    }

    // Each battle that he has begun cost him its fee once, and has left one reward that waits.
    void check(BattleClient& player) {
        const User& user = player.player().get<User>();
        const std::string& id = player.player().id;
        int ended = 0;
        for (auto& [where, times] : deeds.ends) ended += where.starts_with(id);
        EXPECT_EQ(user.globalProgress->virtualCoins, purse - fee * ended) << id;
        EXPECT_TRUE(user.battleUserData->activeEntries.empty()) << writeJson(*user.battleUserData);
        EXPECT_EQ(int(user.battleUserData->completedEntries.size()), std::min(ended, 20));
        EXPECT_EQ(std::ranges::count(user.rewards->rewardsToClaim, GrantReason::battleComplete,
                                     [](auto& grant) { return grant->reason; }),
                  ended);
        EXPECT_EQ(writeJson(*user.battleUserData), writeJson(*player.user().battleUserData));
    }

    bool isIn(BattleClient& player) {  // as his client follows it
        return player.battle() && !player.battle()->isEliminated && !player.battle()->log.matchCompleteEvent() &&
               !hasLeft.contains(&player);
    }
    void frame(bool isTroubled) {
        players.front()->frame();
        for (auto& player : players) {
            const bool isDown = player->link->weather().isDown;
            if (!player->failures.empty() && !isDown) startAnew(*player, "is told that something failed");
            if (!isDown && !isIn(*player) && chance(0.03)) goOn(*player);
            if (isIn(*player)) player->playOnBattle();
            if (isTroubled && chance(0.003)) trouble(*player);
        }
    }
    void goOn(BattleClient& player) {
        const auto active = player.speaks([&] { return player.battles().getCurrentActiveUserBattleEntry(); });
        if (active) {
            const std::string why = player.enterMatch(active->battleId);
            note(player, "comes into " + active->battleId + " " + why);
            if (!why.empty()) return;
            hasLeft.erase(&player);
            player.playedStage = -1;
            const double asked = now();
            const auto knows = [&] {
                const auto stage = player.battle()->getLastBattleStageEvent<BattleStageStartedEvent>();
                return stage || player.battle()->isEliminated || !player.failures.empty() ||
                       player.link->weather().isDown;
            };
            EXPECT_TRUE(player.runUntil(knows, 20)) << "nothing is known after " << now() - asked << " s\n" << history;
            return;
        }
        const auto open = isLeaving ? nullptr : player.open();
        const auto& data = player.user().battleUserData;
        const bool waits = data && std::ranges::any_of(data->activeEntries,
                                                       [](auto& entry) { return entry.second.battleMatchId.empty(); });
        if (open && !waits) note(player, "enters " + open->id + " " + player.join(open->id, DivisionType::Rookie));
    }

    void trouble(BattleClient& player) {
        auto& weather = player.link->weather();
        switch (random.between(0, 7)) {
            case 0: note(player, "is cut"), player.link->cutSockets(); break;
            case 1: weather.delay = seconds(random.between(0.0f, 0.8f)); break;
            case 2: weather.messagesUntilCut = random.between(1, 12); break;
            case 3:
                note(player, weather.isDown ? "has a link again" : "has no link");
                weather.isDown = !weather.isDown;
                player.link->cutSockets();
                break;
            case 4: startAnew(player, "is killed"); break;
            case 5:
                if (!isIn(player)) break;
                note(player, "leaves");
                player.speaks([&] { player.battles().exitMatch(player.battle()->matchInfo->id); });
                hasLeft.insert(&player);
                break;
            case 6: note(player, "sees the server start anew"), player.server.forgetSessions(); break;
        }
    }
    void startAnew(BattleClient& player, const std::string& why) {
        note(player, why + ", and starts anew");
        player.startAnew();
        player.playedStage = -1;
        hasLeft.erase(&player);
    }

    static constexpr std::int64_t purse = 1'000'000, fee = 100;

    Random random;
    BattleDeeds deeds;
    std::vector<std::unique_ptr<BattleClient>> players;
    std::set<BattleClient*> hasLeft;
    bool isLeaving = false;
    std::string history;
};

}

TEST(BattleRuns, NoShotCountsTwiceAndNoFeeIsLost) {
    int first = 0, count = 4, battles = 0;
    if (const char* wanted = std::getenv("BATTLE_RUNS")) std::sscanf(wanted, "%d %d", &first, &count);
    for (int seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("run " + std::to_string(seed));
        engine::LogCapture quiet;
        BattleRun run(seed);
        run.play();
        battles += run.battles();
        ASSERT_FALSE(HasFailure());
    }
    if (count >= 4) EXPECT_GT(battles, 2 * count);
}
