#include "features/store/service/TicketNotices.h"

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "models/Currencies.h"
#include "net/services/ConnectionServiceApi.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<TicketNotices> ticketNoticesClass("Game.TicketNotices");

void TicketNotices::created() {
    SceneBehaviourSingleton::created();
    getService<ConnectionServiceApi>().serverProxy()->topic<StoreTopic>().subscribe<TicketsLeftOutMessage>(
        this, [this](const TicketsLeftOutMessage& push) { waiting.push_back(push); });
}

Promise<> TicketNotices::showNext() {
    const TicketsLeftOutMessage told = waiting.front();
    waiting.pop_front();
    const Currency* ticket = findCurrency(told.ticket);
    return UIManager::instance()->showNotification(
        std::make_shared<NotificationLoadData>(translate("common", "tickets-full-title"),
                                               translate("common", "tickets-full-body",
                                                         {{"name", ticket ? translate("base", ticket->name) : ""},
                                                          {"count", std::to_string(told.added)},
                                                          {"quantity", std::to_string(told.won)},
                                                          {"value", std::to_string(told.most)}}),
                                               0.f, 0.f));
}

}
