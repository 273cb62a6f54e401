/*
 * Registers two commands with the server: one sets a player's standing in a tour, the other
 * changes how a resident plays in a running match. Both check for a tester first, but setTour
 * answers others with their standing as it is, while steerResident refuses with a reason.
 */
#include "features/h2h/MatchDebugOptions.h"
#include "features/h2h/server/H2HMatch.h"
#include "features/h2h/service/H2HTopic.h"
#include "models/User.h"
#include "server/GameDataPage.h"
#include "server/Testers.h"

// What testers change in matches of two.
namespace Game {

static SetTourValueCommand::Result setTour(ServerCall& call, const SetTourValueCommand::Params& values) {
    User& user = call.player.change<User>();
    if (!user.h2hUserData) user.h2hUserData = std::make_shared<H2HUserData>();
    const int tour = std::max(values.tour, 1);
    if (isTester(call) && gameDataOf(call.server).h2hConfig.contains(tour)) {
        // Clearing comes before the entry is fetched, as it would leave a reference taken earlier
        // dangling.
        if (values.resetAll) user.h2hUserData->entries.clear();
        TourEntry& entry = user.h2hUserData->getTourEntry(tour);
        // The maximum follows the new value even downwards, and -5 becomes 0 for both.
        if (values.trophies) entry.trophies = entry.maxTrophies = std::max(*values.trophies, 0);
    }
    return {user.h2hUserData};
}

static SetH2HMatchDebugOptionsCommand::Result steerResident(ServerCall& call,
                                                            const SetH2HMatchDebugOptionsCommand::Params& wanted) {
    const auto refused = [](const char* why) {
        return SetH2HMatchDebugOptionsCommand::Result{false, ServiceException{why, "INVALID_DATA", "h2h"}};
    };
    if (!isTester(call)) return refused("Only for testers");
    if (!isInMatch(call.server, wanted.matchId, call.player.id)) return refused("There is no such match");
    H2HMatch& match = call.server.shared().change<H2HMatch>(wanted.matchId);
    if (std::ranges::none_of(match.sides, &H2HSide::isResident)) return refused("The opponent is a person");
    // Holing out can be switched on but not off again here, whereas slow play flips with each
    // request that asks for it, and the answer carries its new state.
    match.residentHolesOut |= wanted.forceCpuHoleOut;
    match.residentPlaysSlowly ^= wanted.toggleSlowPlay;
    return {match.residentPlaysSlowly, {}};
}

struct H2HTesters : ServerPage {
    explicit H2HTesters(GameServer& server) {
        server.on<SetTourValueCommand>(setTour);
        server.on<SetH2HMatchDebugOptionsCommand>(steerResident);
    }
};
static const ServerPageClass<H2HTesters> h2hTesters;

}
