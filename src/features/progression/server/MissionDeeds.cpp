/*
 * Translates the deeds that the server reports into progress on named mission actions.
 * hearMissionDeeds listens to matches, holes, shots, rings, rounds, events, bags and purchases,
 * and passes what counts to one hearer. The same list of names answers isCountedForMissions, by
 * which a task that nothing would count can be refused.
 */
#include "features/progression/server/MissionDeeds.h"

#include <cassert>

#include "features/progression/server/ShotDeed.h"

namespace Game {

// All that `hearMissionDeeds` tells.
static const std::set<std::string_view> countedActions{
    "H2HMatchesPlayed", "H2HWins",       "H2HConsecutiveWins", "HolesFinished", "Birdies",
    "GreensHit",        "LuckyShots",    "DriveDistanceBall",  "MiniGolfRings", "LuckyShotRings",
    "TournamentRounds", "BattlesPlayed", "CasesOpened",        "DailyFinds"};

static constexpr std::string_view dailyFind = "store.virtualPack.daily";

bool isCountedForMissions(const std::string& action) { return countedActions.contains(action); }

void hearMissionDeeds(GameServer& server, std::function<void(ServerCall&, const MissionProgress&)> hearer) {
    // Each listener below captures its own copy of this function, and with it the hearer, so they
    // stay usable after this call returns.
    const auto count = [hearer = std::move(hearer)](ServerCall& call, const MissionProgress& progress) {
        // An action told below must also stand in countedActions, or tasks that name it are
        // refused although it is counted.
        assert(countedActions.contains(progress.action));
        hearer(call, progress);
    };
    server.hear<MatchPlayed>([count](ServerCall& call, const MatchPlayed& match) {
        const bool hasWon = match.end == MatchPlayed::End::Won;
        // A win counts as a match played even if it ended early; a loss or another end has to be
        // played out.
        if (hasWon || match.isPlayedToTheEnd) count(call, {"H2HMatchesPlayed"});
        if (hasWon) count(call, {"H2HWins"});
        // Told after each match. The amount stays 1 even if the streak ends, so the hearer has to
        // look at endsStreak.
        count(call, {.action = "H2HConsecutiveWins", .endsStreak = !hasWon});
    });
    server.hear<HolePlayed>([count](ServerCall& call, const HolePlayed& hole) {
        if (hole.isHoled) count(call, {"HolesFinished"});
        // Anything under par counts here, so an eagle is a birdie for missions, unlike in the
        // career.
        if (hole.isHoled && hole.score() < 0) count(call, {"Birdies"});
        if (hole.isGreenInRegulation) count(call, {"GreensHit"});
    });
    server.hear<ShotPlayed>([count](ServerCall& call, const ShotPlayed& shot) {
        // Returns at once, so a drive in this mode does not add to the distance of a ball.
        if (shot.on.mode == PlayedIn::LuckyShot) return count(call, {"LuckyShots"});
        // The distance goes out in whole yards, as the conversion to int drops the fraction.
        if (shot.kind == ShotPlayed::Kind::Drive && shot.isForTheRecord)
            count(call, {.action = "DriveDistanceBall", .amount = int(asRead(shot.yards)), .with = shot.ballId});
    });
    server.hear<RingHit>([count](ServerCall& call, const RingHit& hit) {
        // Rings of any mode but MiniGolf count as those of lucky shots.
        count(call, {hit.on.mode == PlayedIn::MiniGolf ? "MiniGolfRings" : "LuckyShotRings"});
    });
    server.hear<RoundPlayed>([count](ServerCall& call, const RoundPlayed& round) {
        if (round.on.mode == PlayedIn::Tournament) count(call, {"TournamentRounds"});
    });
    server.hear<EventEnded>([count](ServerCall& call, const EventEnded& event) {
        if (event.on.mode == PlayedIn::Battle) count(call, {"BattlesPlayed"});
    });
    server.hear<BagOpened>([count](ServerCall& call, const BagOpened& bag) {
        count(call, {.action = "CasesOpened", .with = enumText(bag.type)});
    });
    server.hear<ThingBought>([count](ServerCall& call, const ThingBought& bought) {
        if (bought.storeItemId == dailyFind) count(call, {"DailyFinds"});
    });
}

}
