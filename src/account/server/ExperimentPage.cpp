/*
 * Puts players into groups of the running experiments. Before a login is answered, the player's
 * cohorts are rebuilt from the series that run now: a group they already have is kept, a new one
 * is picked by hash, and what has ended drops out. The player page then lists the stored cohorts
 * without choosing anew.
 */
#include "account/server/AccountPage.h"
#include "analytics/ExperimentUserData.h"
#include "engine/math/ContentHash.h"
#include "server/Calendar.h"
#include "server/HtmlText.h"

namespace Game {

namespace {

// While its series runs, each player who comes is in one of the groups, and stays there. The host writes it in
// content/events/experiments.json.
struct Experiment {
    Map<std::string, Json> groups;  // with what clients get to know of each
    static void describe(Fields<Experiment>& f) { f("groups", &Experiment::groups); }
};

class ExperimentPage : public ServerPage {
public:
    explicit ExperimentPage(GameServer& server) : server(server), experiments(server, "experiments.json", allSeries) {
        server.hear<DocumentAsked>([this](ServerCall& call, const DocumentAsked&) { choose(call.player); });
        server.hear<PlayerPageAsked>([](ServerCall& call, const PlayerPageAsked& asked) {
            const auto& groups = call.player.get<User>().experimentUserData;
            if (!groups || groups->cohorts.empty()) return;
            asked.lines += "<p>Experiments:";
            for (auto& [name, its] : groups->cohorts)
                asked.lines += "<br>" + asHtml(name) + ": <b>" + asHtml(its.cohortId) + "</b>\n";
        });
    }

private:
    void choose(ServerPlayer& player) {
        const auto running = experiments.on(server.now());
        const auto known = player.get<User>().experimentUserData;
        // Without this, the document of a player who has no cohorts would be changed for nothing.
        // One who has some goes on even if nothing runs, so that the old ones are cleared.
        if (running.empty() && !known) return;
        auto chosen = std::make_shared<ExperimentUserData>();
        for (auto& run : running) {
            const auto& groups = run.entry->groups;
            if (groups.empty()) continue;
            const std::string id = run.id();
            const auto* before = known ? known->cohorts.get(id) : nullptr;
            // The old entry is copied whole, so later edits to the group's data don't reach this
            // player. If the host has removed their group, they are drawn again.
            if (before && groups.contains(before->cohortId)) {
                chosen->cohorts[id] = *before;
                continue;
            }
            // The same run and player give the same group: with 3 groups, a hash of 7 gives 7 % 3
            // = 1, the second one.
            const auto luck = ContentHash().add(id).add(player.id).value() % groups.size();
            const auto& [name, data] = *std::next(groups.begin(), std::ptrdiff_t(luck));
            chosen->cohorts[id] = {name, data, server.now()};
        }
        player.change<User>().experimentUserData = std::move(chosen);
    }

    GameServer& server;
    Calendar<Experiment> experiments;
};
const ServerPageClass<ExperimentPage> experimentPage;

}

}
