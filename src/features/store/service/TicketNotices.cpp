/*
 * Queues one notice for each TicketsLeftOutMessage that the server pushes, with its text made on
 * arrival, and leaves the showing to WaitingNotices.
 */
#include "features/store/service/TicketNotices.h"

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/store/service/StoreCommands.h"
#include "models/Currencies.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

static const ComponentClass<TicketNotices> ticketNoticesClass("Game.TicketNotices");

static std::string textOf(const TicketsLeftOutMessage& told) {
    // An unknown ticket gives an empty name; the three numbers are filled in all the same.
    const Currency* ticket = findCurrency(told.ticket);
    return translate("common", "tickets-full-body",
                     {{"name", ticket ? translate("base", ticket->name) : ""},
                      {"count", std::to_string(told.added)},
                      {"quantity", std::to_string(told.won)},
                      {"value", std::to_string(told.most)}});
}

void TicketNotices::created() {
    // The base class is set up first, before a message can add to waiting. The subscription names
    // this as its owner, since the handler writes to a member.
    SceneBehaviourSingleton::created();
    getService<ConnectionServiceApi>().serverProxy()->topic<StoreTopic>().subscribe<TicketsLeftOutMessage>(
        this, [this](const TicketsLeftOutMessage& push) {
            waiting.push_back(std::make_shared<NotificationLoadData>(translate("common", "tickets-full-title"),
                                                                     textOf(push), 0.f, 0.f));
        });
}

}
