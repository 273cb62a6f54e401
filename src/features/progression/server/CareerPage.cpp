/*
 * Keeps a running total of what a player has done, in the Career of the player's document. The
 * page hears reported deeds: shots raise the records, holes add to a count, and matches, pins and
 * events bring coins and places in battles. Shots and holes go through count, which changes both
 * the totals for all balls and those of the ball played. When a summary is asked for, addCareer
 * copies the totals into it.
 */
#include "features/progression/server/CareerPage.h"

#include "account/server/Newcomers.h"
#include "features/progression/Deeds.h"
#include "features/social/server/SocialPage.h"
#include "physics/ground/GolfPhysicsUtils.h"

namespace Game {

void Career::describe(Fields<Career>& f) {
    f("withAnyBall", &Career::withAnyBall), f("withBall", &Career::withBall);
    f("coinsWon", &Career::coinsWon), f("battleWins", &Career::battleWins);
    f("battleTopTens", &Career::battleTopTens);
}

namespace {

// The count that a hole adds to, if any. A hole-in-one does not also count as an eagle.
int GameplayStats::*countOf(const HolePlayed& hole) {
    if (!hole.isHoled) return nullptr;
    // Looked at before the score, so that a par 3 holed in one, at -2, ends here and does not
    // reach the eagles.
    if (hole.strokes == 1) return &GameplayStats::holeInOnes;
    if (hole.score() <= -3) return &GameplayStats::albatrosses;
    if (hole.score() == -2) return &GameplayStats::eagles;
    if (hole.score() == -1) return &GameplayStats::birdies;
    return nullptr;
}

void addCareer(const Career& career, UserSummary& summary) {
    summary.longestDrive = career.withAnyBall.longestDrive;
    summary.longestPutt = career.withAnyBall.longestPutt;
    summary.holesInOne = career.withAnyBall.holeInOnes;
    summary.albatrosses = career.withAnyBall.albatrosses;
    summary.eagles = career.withAnyBall.eagles;
    summary.birdies = career.withAnyBall.birdies;
    summary.ballCollection.ballStats = career.withBall;
    summary.coinsWon = career.coinsWon;
    summary.battleWins = career.battleWins;
    if (career.battleTopTens >= 10) summary.achievementBadges.push_back(AchievementBadgeType::battleRoyale10Top10wins);
}

class CareerPage : public ServerPage {
public:
    explicit CareerPage(GameServer& server) {
        server.hear<ShotPlayed>([](ServerCall& call, const ShotPlayed& shot) {
            // Stands before the check below, so that an approach or a shot outside the record is
            // noted as a beginning too.
            Newcomers::noteBeginning(call.server, call.player.id);
            if (!shot.isForTheRecord || shot.kind == ShotPlayed::Kind::Approach) return;
            auto record =
                shot.kind == ShotPlayed::Kind::Drive ? &GameplayStats::longestDrive : &GameplayStats::longestPutt;
            count(call, shot.ballId, [&](GameplayStats& stats) {
                // The records are kept in feet and never fall: a shorter shot leaves the old
                // value.
                stats.*record = std::max(stats.*record, shot.yards * GolfPhysicsUtils::YARDS_TO_FEET);
            });
        });
        server.hear<HolePlayed>([](ServerCall& call, const HolePlayed& hole) {
            if (!hole.isFailed) Newcomers::remove(call.server, call.player.id);
            // The ball of the last shot gets the credit. A hole reported without shots still adds
            // to the totals for all balls.
            if (auto score = countOf(hole))
                count(call, hole.shots.empty() ? "" : hole.shots.back().ballId,
                      [&](GameplayStats& stats) { ++(stats.*score); });
        });
        server.hear<MatchPlayed>([](ServerCall& call, const MatchPlayed& match) { addCoins(call, match.coins); });
        server.hear<PinsPaid>([](ServerCall& call, const PinsPaid& paid) { addCoins(call, paid.coins); });
        server.hear<EventEnded>([](ServerCall& call, const EventEnded& event) {
            addCoins(call, event.coins);
            // The coins are already added here, so an event of another mode, or a rank outside 1
            // to 10, still pays them.
            if (event.on.mode != PlayedIn::Battle || event.rank < 1 || event.rank > 10) return;
            Career& career = call.player.change<Career>();
            // Rank 1 adds to both counts, because a win is a top ten as well.
            ++career.battleTopTens, career.battleWins += event.rank == 1;
        });
        server.hear<SummaryAsked>([](ServerCall&, const SummaryAsked& asked) {
            if (asked.player) addCareer(asked.player->get<Career>(), asked.summary);
        });
    }

private:
    template <class F>
    static void count(ServerCall& call, const std::string& ballId, F change) {
        Career& career = call.player.change<Career>();
        change(career.withAnyBall);
        // The first deed with a ball makes its entry. Without an id there is no ball to credit,
        // and no entry with an empty name appears.
        if (!ballId.empty()) change(career.withBall[ballId]);
    }
    static void addCoins(ServerCall& call, std::int64_t coins) {
        if (coins > 0) call.player.change<Career>().coinsWon += coins;
    }
};
const ServerPageClass<CareerPage> careerPage;

}

}
