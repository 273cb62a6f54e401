/*
 * Plays seeded runs of battles through BattleClient players and compares three accounts of them:
 * the deeds that the server tells, the server's record of each player, and the player's own copy.
 * BattleDeedsPage counts deeds into whatever battleDeeds points at, and a BattleRun points it at
 * its own maps while it lives, so two runs must not live at once. The base decides when a player
 * acts, gets into trouble or forgets. In play(), new battles stop first, then the begun ones run
 * out, and the sums are compared last, because check() expects no active entry.
 */
#include "../../Switches.h"
#include "../matches/TroubledRun.h"
#include "BattleClient.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/progression/Deeds.h"

// Two players go from battle to battle under every kind of trouble. Each run follows from its number alone:
// BATTLE_RUNS="4711 1" ./test BattleRuns plays run 4711 again, BATTLE_RUNS="0 1000" the first thousand.
using namespace Game;

namespace {

struct BattleDeeds {
    std::map<std::string, int> shots, stages, ends;  // how often each was told
};
// Null outside of a run. The page's listeners then count nothing, so other tests that bring up a
// server with this page are not disturbed.
BattleDeeds* battleDeeds = nullptr;
struct BattleDeedsPage : ServerPage {
    explicit BattleDeedsPage(GameServer& server) {
        // The key names one thing that may happen once. Player p1 in event b7 at stage 2 gives "p1
        // b7 2", and their stroke 3 there is counted under "p1 b7 2.3". A second telling raises
        // the same count to 2, which expectEachOnce is there to find.
        const auto where = [](ServerCall& call, const Occasion& on) {
            return call.player.id + " " + on.id + " " + std::to_string(on.stage);
        };
        server.hear<ShotPlayed>([where](ServerCall& call, const ShotPlayed& shot) {
            if (battleDeeds) ++battleDeeds->shots[where(call, shot.on) + "." + std::to_string(shot.stroke)];
        });
        server.hear<HolePlayed>([where](ServerCall& call, const HolePlayed& hole) {
            if (battleDeeds) ++battleDeeds->stages[where(call, hole.on)];
        });
        // The stage is left out of this key. Two ends of one event at different stages thus meet
        // in one count instead of passing as two separate ends.
        server.hear<EventEnded>([](ServerCall& call, const EventEnded& event) {
            if (battleDeeds) ++battleDeeds->ends[call.player.id + " " + event.on.id];
        });
    }
};
const ServerPageClass<BattleDeedsPage> battleDeedsPage;

class BattleRun final : TroubledRun<BattleClient> {
public:
    explicit BattleRun(int seed) : TroubledRun(seed, 0.003f) {
        battleDeeds = &deeds;
        for (auto& player : players) {
            player->player().change<User>().leagueUserData->maxDivisionIdReached = 2;
            // A fifth of the strokes are holed. The next one may follow 11 s after the last, 5 for
            // the flight and 6 after it. The draws come from the run itself, so they repeat with
            // its number.
            player->battleShots.strokes = [this](int, int) {
                return Stroke{.isHoled = chance(0.2), .feet = random.between(2.0f, 30.0f), .after = 6, .flight = 5};
            };
        }
    }
    // This body runs before the maps and the base are destroyed, so a deed told during their end
    // finds null and not a map that is gone.
    ~BattleRun() override { battleDeeds = nullptr; }

    void play() {
        playFor(random.between(300.0f, 700.0f));
        // From here goOn() enters no new battle, but still brings players back into those they
        // have begun.
        isLeaving = true;
        playInPeace(5000);  // the last battles end
        for (auto* counted : {&deeds.shots, &deeds.stages, &deeds.ends}) expectEachOnce(*counted);
        for (auto& player : players) check(*player);
        if (hasFailure()) std::cout << history;
    }
    // Counts pairs of player and event: a battle that ended for both players counts as two.
    int played() const { return int(deeds.ends.size()); }

private:
    // Each battle that the player has begun cost them its fee once, and has left one reward that waits.
    void check(BattleClient& player) {
        const User& user = player.player().get<User>();
        const std::string& id = player.player().id;
        int ended = 0;
        for (auto& [where, times] : deeds.ends) ended += where.starts_with(id);
        // After three ended battles the purse must be short of exactly 300. A fee taken twice
        // shows here, and so does one that was not taken.
        EXPECT_EQ(user.globalProgress->virtualCoins, purse - fee * ended) << id;
        EXPECT_TRUE(user.battleUserData->activeEntries.empty()) << writeJson(*user.battleUserData);
        // The list of completed entries holds at most 20, so 25 ended battles leave 20 entries.
        // The rewards below have no such limit and must match the full number.
        EXPECT_EQ(int(user.battleUserData->completedEntries.size()), std::min(ended, 20));
        EXPECT_EQ(std::ranges::count(user.rewards->rewardsToClaim, GrantReason::battleComplete,
                                     [](auto& grant) { return grant->reason; }),
                  ended);
        EXPECT_EQ(writeJson(*user.battleUserData), writeJson(*player.user().battleUserData));
    }

    // A player who has sent exitMatch counts as out whatever the session still says, until
    // comeBack() or forget() takes them from hasLeft.
    bool isIn(BattleClient& player) {  // as the player's client follows it
        return player.battle() && !player.battle()->isEliminated && !player.battle()->log.matchCompleteEvent() &&
               !hasLeft.contains(&player);
    }
    void playOn(BattleClient& player, bool isDown) override {
        if (!isDown && !isIn(player) && chance(0.03)) goOn(player);
        if (!isIn(player)) return;
        const int before = player.battleShots.shots;
        player.playOnBattle();
        // A count that is one higher means that a shot has just gone out. When a new stage sets
        // the count back, say from 3 to 0, nothing is noted and the older entry stays.
        if (player.battleShots.shots == before + 1)
            sent[&player] = {player.battle()->matchInfo->id, player.battleShots.playedStage, before + 1};
    }
    void goOn(BattleClient& player) {
        const auto active = player.speaks([&] { return player.battles().getCurrentActiveUserBattleEntry(); });
        if (active) return comeBack(player, active->battleId);
        const auto open = isLeaving ? nullptr : player.open();
        const auto& data = player.user().battleUserData;
        // An entry without a match id is still waiting for its match. No second battle is joined
        // beside it, or one more fee would go.
        const bool waits = data && std::ranges::any_of(data->activeEntries,
                                                       [](auto& entry) { return entry.second.battleMatchId.empty(); });
        if (open && !waits) note(player, "enters " + open->id + " " + player.join(open->id, DivisionType::Rookie));
    }

    // Within 20 s the player is in the running stage, with their points and their next place, or knows that they are
    // out, or that the battle is over.
    void comeBack(BattleClient& player, const std::string& battleId) {
        const std::string why = player.enterMatch(battleId);
        note(player, "comes into " + battleId + " " + why);
        if (!why.empty()) return;
        hasLeft.erase(&player);
        // Makes due() take the count of shots from the leaderboard row again, even when the
        // running stage is the one played before the break.
        player.battleShots.playedStage = -1;
        const double asked = now();
        // Trouble may strike again while the player comes back. The wait then ends early, and
        // nothing more is expected of this attempt.
        const auto isCutOff = [&] { return !player.failures.empty() || player.link->weather().isDown; };
        const auto stage = [&] { return player.battle()->getLastBattleStageEvent<BattleStageStartedEvent>(); };
        const auto isOver = [&] { return player.battle()->isEliminated || player.battle()->log.matchCompleteEvent(); };
        EXPECT_TRUE(player.runUntil([&] { return stage() || isOver() || isCutOff(); }, 20))
            << "nothing is known after " << now() - asked << " s\n"
            << history;
        const BattleMatch& match = player.atServer();
        // The strokes can be compared only while client and server are in the same stage. The
        // server may already have gone on to the next.
        if (isCutOff() || player.battle()->isEliminated || !stage() || stage()->stageIndex != match.stage) return;
        const BattlePlayer* atServer = player.atServer().find(player.user().id);
        ASSERT_TRUE(atServer && stage()->userLeaderboardRow) << history;
        EXPECT_EQ(stage()->userLeaderboardRow->shotCount, atServer->strokes()) << history;
        const auto& [sentTo, sentIn, count] = sent[&player];
        if (sentTo != player.battle()->matchInfo->id || sentIn != match.stage) return;
        // If the third shot of the stage went out just before the link broke, the server must hold
        // three strokes now: two would mean a lost shot, four one that counted twice.
        EXPECT_EQ(atServer->strokes(), count) << "shots that were let go are lost\n" << history;
    }

    void troubleOfItsOwn(BattleClient& player) override {
        if (!isIn(player)) return;
        note(player, "leaves");
        player.speaks([&] { player.battles().exitMatch(player.battle()->matchInfo->id); });
        hasLeft.insert(&player);
    }
    // What was sent is kept, so comeBack() can still compare the strokes from before the player
    // forgot.
    void forget(BattleClient& player) override {
        player.battleShots.playedStage = -1;
        hasLeft.erase(&player);
    }

    static constexpr std::int64_t fee = 100;

    struct Sent {
        std::string match;
        int stage = 0, count = 0;
    };
    BattleDeeds deeds;
    std::map<BattleClient*, Sent> sent;
    std::set<BattleClient*> hasLeft;
    bool isLeaving = false;
};
}

TEST(BattleRuns, NoShotCountsTwiceAndNoFeeIsLost) {
    constexpr int usual = 4;
    const int battles = playRuns<BattleRun>(switches::battleRuns, usual);
    // Four usual runs must bring more than 8 ends, so that the test does not pass with players who
    // hardly get into a battle. Runs chosen by the switch may be as few as one, so nothing is
    // asked of them.
    if (!switches::battleRuns) EXPECT_GT(battles, 2 * usual);
}
