/*
 * Gives testers a button that copies another player's kept replays into their own account and then
 * tells how many they have.
 */
#include "app/FeatureStart.h"
#include "core/services/ServiceLocator.h"
#include "debug/DebugButtons.h"
#include "features/replay/ReplayServiceApi.h"
#include "features/replay/record/ReplayCatalog.h"
#include "features/replay/service/ReplayCommands.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

static Promise<std::string> copyReplays(const std::string& text) {
    const std::string other = TesterWords(text).word();
    if (other.empty()) throw std::invalid_argument("Write whose: the id stands in their settings");
    // The catalog is forced because copying goes past the replay service, whose cached catalog
    // would still give the old count.
    return getService<ConnectionServiceApi>()
        .runCommand<CopyUserReplayCatalogCommand>({other})
        .then([] { return getService<ReplayServiceApi>().getReplayCatalog(true); })
        .then([](const std::shared_ptr<ReplayCatalog>& catalog) {
            // The catalog is never null here: getReplayCatalog rejects when the server sends none.
            return std::to_string(catalog->replaySummaries.size()) + " replays now";
        });
}

const Feature replaysForTesters("replays for testers", [](FeatureStart& game) {
    game.testers.add("Replays", {"Copy those that another player keeps, by their id", copyReplays});
});

}
