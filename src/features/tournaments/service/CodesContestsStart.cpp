/*
 * Tells the player, by a notification in the menu, that tournaments opened by a code have closed.
 * An event listener, set up by a step of the game's start, puts their names in a queue; the menu's
 * notice takes them out one at a time while no gameplay view is open.
 */
#include <deque>

#include "app/FeatureStart.h"
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "models/SidebandData.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

// Tournaments that a code had opened to the player, and that have closed since. By their names, until the player has
// been told.
struct CodesContests : Object {
    // Told from the front, so the one that closed first is told first.
    std::deque<std::string> closed;
};

// Clears the queue and the old subscription first, so that running this step again doesn't add
// each name twice.
void followCodesContests() {
    auto& contests = World::current().part<CodesContests>();
    contests.closed.clear();
    EventHub::instance()->unsubscribe(&contests);  // of an earlier start
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(&contests, [&](const SidebandDataUpdatedEvent& event) {
        if (!event.sidebandData || !event.sidebandData->removedActivePromotionalContestIds) return;
        // Ids that the schedule doesn't know are passed over, as there is no name to show for
        // them.
        for (auto& id : *event.sidebandData->removedActivePromotionalContestIds)
            if (const auto known = getService<TournamentServiceApi>().getTournamentFromUnfilteredSchedule(id))
                contests.closed.push_back(localizedText(known->config->displayName));
    });
}

Promise<> tellNext() {
    constexpr float showsFor = 3;  // seconds
    auto& closed = World::current().part<CodesContests>().closed;
    // Needs a queue that isn't empty, which isWaiting checks. The name is copied because pop_front
    // destroys the original.
    const std::string name = closed.front();
    closed.pop_front();
    return UIManager::instance()->showNotification(
        std::make_shared<NotificationLoadData>(name, translate("tournaments", "complete"), 0, showsFor));
}

const Feature codesContests("tournaments of codes", [](FeatureStart& game) {
    game.steps.behindTheMenu.push_back(followCodesContests);
    game.menu.notices.push_back(
        {.name = "tournaments of codes",
         .rank = 4,
         .isWaiting = [] { return !World::current().part<CodesContests>().closed.empty(); },
         .suits = [] { return !UIManager::instance()->getUILayer(LayerType::Gameplay)->getCurrentView(); },
         .showNext = tellNext});
});

}

}
