/*
 * Gives testers a button that sends club points to the server, reading a category and then a
 * number from the typed text.
 */
#include "app/FeatureStart.h"
#include "core/services/ServiceLocator.h"
#include "debug/DebugButtons.h"
#include "features/clubs/service/GuildCommands.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

static Promise<std::string> addClubPoints(const std::string& text) {
    TesterWords words(text);
    const auto category = words.oneOf(GuildPointsCategory::MISSION);
    AddGuildPointsDebugCommand::Params added{.eventType = std::string(enumText(category))};
    added.points = words.number(100);
    // The command runs on the connection directly and not through GuildService, so a refusal has
    // to be turned into a thrown error here; otherwise it would be reported as success.
    return getService<ConnectionServiceApi>().runCommand<AddGuildPointsDebugCommand>(added).then([](auto& result) {
        if (result.exception) throw std::runtime_error(result.exception->errorCode);
        return std::string("The club has them, if there is one and its season runs");
    });
}

const Feature clubsForTesters("clubs for testers", [](FeatureStart& game) {
    game.testers.add("Clubs", {"Points: for what and how many, such as MISSION 100", addClubPoints});
});

}
