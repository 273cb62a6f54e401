/*
 * Plays random runs, each from its seed, and checks that what the server counted agrees with what
 * was played. RunDeedsPage listens on the server and adds to the RunDeeds of the current run
 * through the runDeeds pointer, which TournamentRun sets when built and clears when destroyed. The
 * pointer holds one run, so runs must follow one another. In a run the clients enter, resume,
 * replay and give up rounds; play() then lets things settle and compares the counts and both
 * sides' data.
 */
#include "../../Switches.h"
#include "../matches/TroubledRun.h"
#include "PassTime.h"
#include "RoundClient.h"
#include "features/progression/Deeds.h"

// Two players go from round to round, of tournaments and of a challenge, under every kind of trouble. Each run follows
// from its number alone: TOURNAMENT_RUNS="4711 1" ./test TournamentRuns plays run 4711 again, TOURNAMENT_RUNS="0 1000"
// the first thousand.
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
            // The key is match, hole and stroke, as in "m7 2.3" for stroke 3 at hole index 2. A
            // shot that is counted twice leaves a 2 under its key.
            ++runDeeds->shots[where(shot.on) + "." + std::to_string(shot.stroke)];
            // Adds one for the first stroke of a hole alone; play() expects as many GearUsedUp as
            // this.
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

class TournamentRun final : TroubledRun<RoundClient> {
public:
    explicit TournamentRun(int seed) : TroubledRun(seed, 0.004f) {
        runDeeds = &deeds;
        for (auto& player : players)
            player->strokes = [this](int hole, int shot) {
                // The chance to hole out is 0.1 for shot 0, 0.5 for shot 2 and above 1 from shot
                // 5, so holes stay short. The feet tell shots apart: hole 2, shot 1 gives 22.
                return Stroke{.isHoled = chance(0.1 + 0.2 * shot), .feet = float(hole * 10 + shot + 1)};
            };
    }
    // The deeds go before the players of the base class do, so events that come while those are
    // taken down must find null here.
    ~TournamentRun() override { runDeeds = nullptr; }

    void play() {
        playFor(random.between(200.0f, 600.0f));
        playInPeace(600);
        players.front()->run(5);  // the last answers arrive
        EXPECT_EQ(deeds.gear, deeds.firstShots);
        for (auto* counted : {&deeds.shots, &deeds.holes, &deeds.rounds}) expectEachOnce(*counted);
        for (auto& player : players) {
            const auto& data = player->player().get<User>().tournamentUserData;
            if (data) EXPECT_EQ(writeJson(*data), writeJson(*player->user().tournamentUserData));
            const auto& tries = player->player().get<User>().challenge;
            if (tries) EXPECT_EQ(writeJson(*tries), writeJson(*player->user().challenge));
        }
        if (hasFailure()) std::cout << history;
    }
    int played() const { return int(deeds.holes.size()); }

private:
    void playOn(RoundClient& player, bool isDown) override {
        if (player.schedule && !isDown && !player.isPlaying() && chance(0.05)) begin(player);
        if (!player.isPlaying()) return;
        const auto before = player.shotAt;
        player.playOn();
        // A changed shotAt means that playOn() has just made a shot. It is kept with its match,
        // for begin() to check after a resume.
        if (player.shotAt != before && player.shotAt) sent[&player] = {player.session()->matchInfo->id, *player.shotAt};
    }

    void begin(RoundClient& player) {
        const auto tournament = player.running();
        if (!tournament) return;  // the clock has leapt, and the player was not told yet
        const bool isChallenge = chance(0.3);
        const std::string id = isChallenge ? challenge : tournament->id;
        const auto entry = player.entry(id);
        const auto attempt = player.tryAt(challenge);
        const bool goesOn = isChallenge ? attempt && attempt->activeMatch : entry && entry->activeMatch;
        // An empty why means success. The challenge has one call for a new try and an old one,
        // while a tournament needs either resume or play.
        const std::string why = isChallenge ? player.playChallenge(id) : goesOn ? player.resume(id) : player.play(id);
        note(player, (goesOn ? "goes on in " : "enters ") + id + " " + why);
        // Without this, shot 0 of hole 0 in the new match could equal the shotAt left from the
        // last one, and playOn() above would not record it.
        player.readyFor = player.shotAt = std::nullopt;
        if (!why.empty() || !goesOn || !player.session()->log.lastHoleStartedEvent()) return;
        // What the player has reported counts, though nobody has told them so.
        const auto& [match, last] = sent[&player];
        const auto hole = player.session()->log.lastHoleStartedEvent();
        // Only the very hole attempt last shot at can be compared. A player who has not shot yet
        // has an empty match id in sent, which ends here too.
        if (match != player.session()->matchInfo->id || hole->holeIndex != last.hole ||
            hole->holeAttempt != last.attempt)
            return;
        // The shot index is that of the next shot: after shot 2 was sent, 3 is due.
        EXPECT_EQ(player.session()->ownEvents().getShotIndex(), last.number + 1) << history;
        EXPECT_EQ(hole->playerStates.at(player.user().id).lastShotInfo->shotIndex, last.number) << history;
    }

    void troubleOfItsOwn(RoundClient& player) override {
        const auto tournament = player.running();
        if (!tournament) return;
        switch (random.between(0, 3)) {
            case 0:
                if (!player.isPlaying() || player.link->weather().isDown) break;
                note(player, "begins anew " + player.play(tournament->id));
                player.readyFor = player.shotAt = std::nullopt;
                break;
            case 1:
                if (!player.isPlaying() || !chance(0.3)) break;
                note(player, "gives up");
                player.speaks([&] { player.tournaments().forfeitTournamentMatch(tournament->id); });
                break;
            case 2:
                if (!chance(0.2)) break;
                note(player, "has slept until the end");
                const Instant end = tournament->config->getEndTime();
                for (auto& each : players) passTimeUntil(*each->clock, end - seconds(random.between(0.0f, 30.0f)));
                break;
        }
    }

    static constexpr const char* challenge = "whisper_sprint";

    RunDeeds deeds;
    std::map<RoundClient*, std::pair<std::string, RoundClient::Shot>> sent;
};
}

TEST(TournamentRuns, NoShotCountsTwiceAndNoneIsLost) {
    constexpr int usual = 6;
    const int holes = playRuns<TournamentRun>(switches::tournamentRuns, usual);
    // Six usual runs must play more than 30 holes, or the checks would have had little to look at.
    // Runs picked by number may be fewer, so they are not held to this.
    if (!switches::tournamentRuns) EXPECT_GT(holes, 5 * usual);
}
