#include <cstdlib>

#include "PassTime.h"
#include "RoundClient.h"
#include "engine/log/Log.h"
#include "engine/random/Random.h"
#include "features/progression/Deeds.h"

// Two players go from round to round, of tournaments and of a challenge, under every kind of trouble. A run is told by its number alone:
// TOURNAMENT_RUNS="4711 1" ./test TournamentRuns plays run 4711 again, TOURNAMENT_RUNS="0 1000" the first thousand.
using namespace Game;

namespace {

struct RunDeeds {  // by match and hole
    std::map<std::string, int> shots, holes, rounds;
    int gear = 0, firstShots = 0;
};
RunDeeds* runDeeds = nullptr;
struct RunDeedsPage : ServerPage {
    explicit RunDeedsPage(GameServer& server) {
        auto where = [](const Occasion& on) { return on.id + " " + std::to_string(on.holeIndex); };
        server.hear<ShotPlayed>([where](ServerCall&, const ShotPlayed& shot) {
            if (!runDeeds) return;
            ++runDeeds->shots[where(shot.on) + "." + std::to_string(shot.stroke)];
            runDeeds->firstShots += shot.stroke == 1;
        });
        server.hear<HolePlayed>([where](ServerCall&, const HolePlayed& hole) {
            if (!runDeeds) return;
            ++runDeeds->holes[where(hole.on)];
            EXPECT_EQ(int(hole.shots.size()), hole.strokes) << where(hole.on);
        });
        server.hear<GearUsedUp>([](ServerCall&, const GearUsedUp&) {
            if (runDeeds) ++runDeeds->gear;
        });
        server.hear<RoundPlayed>([](ServerCall&, const RoundPlayed& round) {
            if (runDeeds) ++runDeeds->rounds[round.on.id];
        });
    }
};
const ServerPageClass<RunDeedsPage> runDeedsPage;

class TournamentRun {
public:
    explicit TournamentRun(int seed) : random(std::uint64_t(seed) * 2654435761u + 1) {
        runDeeds = &deeds;
        players.push_back(std::make_unique<RoundClient>("Ada", LocalGame::Options{.frameTime = 0.1f}));
        players.push_back(std::make_unique<RoundClient>(
            "Bob", LocalGame::Options{.frameTime = 0.1f, .with = players.front().get()}));
        for (auto& player : players) {
            player->player().change<User>().globalProgress->virtualCoins = purse;
            player->strokes = [this](int hole, int shot) {
                return Stroke{.isHoled = chance(0.1 + 0.2 * shot), .feet = float(hole * 10 + shot + 1)};
            };
        }
    }
    ~TournamentRun() {
        runDeeds = nullptr;
        while (!players.empty()) players.pop_back();  // the first one has the server
    }

    void play() {
        for (const double end = now() + random.between(200.0f, 600.0f); now() < end && !HasFailure();) frame(true);
        for (auto& player : players) player->link->weather() = {};
        for (int i = 0; i < 600; ++i) frame(false);
        players.front()->run(5);  // the last answers arrive
        EXPECT_EQ(deeds.gear, deeds.firstShots);
        for (auto* counted : {&deeds.shots, &deeds.holes, &deeds.rounds})
            for (auto& [where, times] : *counted) EXPECT_EQ(times, 1) << where;
        for (auto& player : players) {
            const auto& data = player->player().get<User>().tournamentUserData;
            if (data) EXPECT_EQ(writeJson(*data), writeJson(*player->user().tournamentUserData));
            const auto& tries = player->player().get<User>().challenge;
            if (tries) EXPECT_EQ(writeJson(*tries), writeJson(*player->user().challenge));
        }
        if (HasFailure()) std::cout << history;
    }
    int holes() const { return int(deeds.holes.size()); }

private:
    static bool HasFailure() { return testing::Test::HasFailure(); }
    bool chance(double share) { return random.unit() < float(share); }
    double now() const { return players.front()->world.time.real; }
    void note(RoundClient& player, const std::string& what) {
        history += std::to_string(now()) + " " + *player.signedInAs + " " + what + "\n";
    }

    void frame(bool isTroubled) {
        players.front()->frame();
        for (auto& player : players) {
            const bool isDown = player->link->weather().isDown;
            if (!player->failures.empty() && !isDown) startAnew(*player, "is told that something failed");
            if (player->schedule && !isDown && !player->isPlaying() && chance(0.05)) begin(*player);
            if (player->isPlaying()) playOn(*player);
            if (isTroubled && chance(0.004)) trouble(*player);
        }
    }
    void playOn(RoundClient& player) {
        const auto before = player.shotAt;
        player.playOn();
        if (player.shotAt != before && player.shotAt) sent[&player] = {player.session()->matchInfo->id, *player.shotAt};
    }

    void begin(RoundClient& player) {
        const auto tournament = player.running();
        if (!tournament) return;  // the clock has leapt, and nobody has told him yet
        const bool isChallenge = chance(0.3);
        const std::string id = isChallenge ? challenge : tournament->id;
        const auto entry = player.entry(id);
        const auto attempt = player.tryAt(challenge);
        const bool goesOn = isChallenge ? attempt && attempt->activeMatch : entry && entry->activeMatch;
        const std::string why = isChallenge ? player.playChallenge(id) : goesOn ? player.resume(id) : player.play(id);
        note(player, (goesOn ? "goes on in " : "enters ") + id + " " + why);
        player.readyFor = player.shotAt = std::nullopt;
        if (!why.empty() || !goesOn || !player.session()->log.lastHoleStartedEvent()) return;
        // What he has reported counts, though nobody has told him so.
        const auto& [match, last] = sent[&player];
        const auto hole = player.session()->log.lastHoleStartedEvent();
        if (match != player.session()->matchInfo->id || hole->holeIndex != last.hole || hole->holeAttempt != last.attempt)
            return;
        EXPECT_EQ(player.session()->ownEvents().getShotIndex(), last.number + 1) << history;
        EXPECT_EQ(hole->playerStates.at(player.user().id).lastShotInfo->shotIndex, last.number) << history;
    }

    void trouble(RoundClient& player) {
        auto& weather = player.link->weather();
        const auto tournament = player.running();
        if (!tournament) return;
        switch (random.between(0, 9)) {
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
                if (!player.isPlaying() || weather.isDown) break;
                note(player, "begins anew " + player.play(tournament->id));
                player.readyFor = player.shotAt = std::nullopt;
                break;
            case 6:
                if (!player.isPlaying() || !chance(0.3)) break;
                note(player, "gives up");
                player.speaks([&] { player.tournaments().forfeitTournamentMatch(tournament->id); });
                break;
            case 7: note(player, "sees the server start anew"), player.server.forgetSessions(); break;
            case 8:
                if (!chance(0.2)) break;
                note(player, "has slept until the end");
                const Instant end = tournament->config->getEndTime();
                for (auto& each : players) passTimeUntil(*each->clock, end - seconds(random.between(0.0f, 30.0f)));
                break;
        }
    }
    void startAnew(RoundClient& player, const std::string& why) {
        note(player, why + ", and starts anew");
        player.startAnew();
    }

    static constexpr const char* challenge = "whisper_sprint";
    static constexpr std::int64_t purse = 1'000'000;

    Random random;
    RunDeeds deeds;
    std::vector<std::unique_ptr<RoundClient>> players;
    std::map<RoundClient*, std::pair<std::string, RoundClient::Shot>> sent;
    std::string history;
};

}

TEST(TournamentRuns, NoShotCountsTwiceAndNoneIsLost) {
    int first = 0, count = 6, holes = 0;
    if (const char* wanted = std::getenv("TOURNAMENT_RUNS")) std::sscanf(wanted, "%d %d", &first, &count);
    for (int seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("run " + std::to_string(seed));
        engine::LogCapture quiet;
        TournamentRun run(seed);
        run.play();
        holes += run.holes();
        ASSERT_FALSE(HasFailure());
    }
    if (count >= 6) EXPECT_GT(holes, 5 * count);
}
