/*
 * Keeps the shared Maintenance state in step with the calendar and tells games when they are
 * closed or open again. A change found by look is stored first and then spread by tellAll, and
 * tell sends a player a message only if the answer differs from the last one. The same state
 * decides in checkEntry who may come in. In both places a match under way goes before the
 * maintenance.
 */
#include "net/services/MaintenanceService.h"
#include "net/services/server/Maintenance.h"
#include "net/services/server/RemoteConfiguration.h"
#include "server/Calendar.h"
#include "server/OneByOne.h"

namespace Game {

namespace {

constexpr Duration looksForEndedMatches = 5s;

struct MaintenancePlan {  // an entry of the file
    std::vector<std::string> mayStay;
    static void describe(Fields<MaintenancePlan>& f) { f("mayStay", &MaintenancePlan::mayStay); }
};

// Listeners set the flag through the reference, so they must do it during tell. If none does, the
// answer is no.
bool hasMatch(ServerCall& call) {
    bool hasOne = false;
    call.server.tell(call, MatchUnderWayAsked{hasOne});
    return hasOne;
}

// Tells the players' games when a maintenance begins and ends.
class MaintenancePage : public ServerPage {
public:
    explicit MaintenancePage(GameServer& server) : server(server), plans(server, "maintenance.json", allSeries) {
        // Needed although nothing has changed in the calendar: a maintenance may already be on, or
        // one in the stored state may be over.
        server.later({}, [this] { look(); });
        plans.follow([this] { look(); });
        plans.whenChanged([this](const auto&) { look(); });
        // Nothing here is told when a match ends, so while a maintenance is on, every player is
        // asked about again at this interval.
        server.every(looksForEndedMatches, [this] {
            if (maintenance().isOn) tellAll();
        });
        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) {
            // Forgets what the earlier session was told, so that a closed game is told again after
            // a login.
            told.erase(player.id);
            tell(player);
        });
        server.when(PlayerMoment::Returned, [this](ServerPlayer& player) { tellIfMissed(player); });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) { told.erase(player.id); });
    }

private:
    const Maintenance& maintenance() { return server.shared().get<Maintenance>(); }

    void look() {
        const auto now = plans.on(server.now());
        std::set<std::string> mayStay;
        // Entries that overlap are joined: if one names A and the other B, both may stay.
        for (auto& run : now) mayStay.insert(run.entry->mayStay.begin(), run.entry->mayStay.end());
        const bool isOn = !now.empty(), wasOn = maintenance().isOn;
        // Without this, each look would write the shared state and ask about all players again.
        if (isOn == wasOn && mayStay == maintenance().mayStay) return;
        auto& changed = server.shared().change<Maintenance>();
        // Adds 1 only on the step from off to on. If 3 becomes 4, a later change of mayStay leaves
        // it at 4.
        changed.begun += isOn && !wasOn;
        if (!isOn) {
            // Reads the old mayStay, so it must come before the new one is moved in below.
            changed.stayed = changed.mayStay;
            for (const ServerPlayer* player : server.connectedPlayers()) changed.stayed.insert(player->id);
        }
        changed.isOn = isOn, changed.mayStay = std::move(mayStay);
        tellAll();
    }

    void tellAll() {
        eachConnected(server, [this](ServerPlayer& player) { tell(player); });
    }
    // A game whose player may go on with a match hears of the maintenance when the match is over.
    void tell(ServerPlayer& player) {
        // Matches are asked about only if the maintenance shuts this player out.
        const bool isClosed = maintenance().isClosedTo(player.id) && !hasMatch(server.callOf(player));
        // Stores the new answer and compares the old one. A player without an entry counts as
        // open, so the first message is sent only if the game is closed; going back to open sends
        // an empty status.
        if (std::exchange(told[player.id], isClosed) == isClosed) return;
        MaintenanceStatusUpdatedMessage message;
        if (isClosed) message.maintenanceStatus = MaintenanceStatus{MaintenanceState::LIMITED};
        player.push<MaintenanceTopic>(message);
    }

    // The game may be another one after a maintenance through which this client has slept.
    void tellIfMissed(ServerPlayer& player) {
        // A client that signed in during number 3 gets the mismatch if the count is now 4, the
        // maintenance is over and the player is not in stayed.
        const std::string* known = server.callOf(player).client.find("maintenance-window-id");
        if (!known || *known == std::to_string(maintenance().begun) || maintenance().isOn ||
            maintenance().stayed.contains(player.id))
            return;
        MaintenanceStatusUpdatedMessage message;
        message.windowMismatch = true;
        player.push<MaintenanceTopic>(message);
    }

    GameServer& server;
    Calendar<MaintenancePlan> plans;
    std::map<std::string, bool> told;  // whether the game is closed to them, by player
};
const ServerPageClass<MaintenancePage> maintenancePage;

}

void checkEntry(ServerCall& call) {
    if (hasMatch(call)) return;  // the opponent waits, whatever has changed meanwhile
    const ClientAge age = ageOfClient(call.server, call.client);
    if (age == ClientAge::NoLongerServed) throw KeptOut("VERSION_NOT_SUPPORTED");
    if (age == ClientAge::NeedsUpdate) throw KeptOut("UPGRADE_REQUIRED");
    // Checked last, so that a client that is too old hears about its version even during a
    // maintenance.
    if (call.server.shared().get<Maintenance>().isClosedTo(call.player.id)) throw KeptOut("MAINTENANCE_MODE");
}

}
