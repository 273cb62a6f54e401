#include "features/news/service/UserMessageService.h"

#include "core/services/ServiceLocator.h"
#include "features/news/service/MessagingCommands.h"
#include "models/User.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

UserMessageService::UserMessageService() : users(getService<UserServiceApi>()) {
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        const auto user = users.getUser();
        if (!user || !event.sidebandData || !event.sidebandData->userMessageData) return;
        user->userMessageData = event.sidebandData->userMessageData;
        updated.publishState();
    });
}

std::vector<UserMessageItem> UserMessageService::messages() const {
    const auto user = users.getUser();
    return user ? user->userMessageData->messages : std::vector<UserMessageItem>();
}

Promise<> UserMessageService::clearUserMessage(const std::string& messageId) {
    return getService<ConnectionServiceApi>()
        .runCommand<ClearUserMessageItemCommand>({messageId})
        .then([](const ClearUserMessageItemCommand::Result&) {});
}

}
