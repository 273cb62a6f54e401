/*
 * Gives out the player's own messages and asks the server to clear them. No copy of the list is
 * kept: the callback given to keepRecord publishes, and the event then reads the user's document
 * through messages().
 */
#include "features/news/service/UserMessageService.h"

#include "account/KeepRecord.h"
#include "core/services/ServiceLocator.h"
#include "features/news/service/MessagingCommands.h"
#include "models/User.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

UserMessageService::UserMessageService() : users(getService<UserServiceApi>()) {
    keepRecord(this, &User::userMessageData, [this] { updated.publishState(); });
}

std::vector<UserMessageItem> UserMessageService::messages() const {
    // Without a user the list is empty, so callers need no check of their own.
    const auto user = users.getUser();
    return user ? user->userMessageData->messages : std::vector<UserMessageItem>();
}

// Removes nothing from the document here, so the list that messages() returns is not changed by
// this call itself.
Promise<> UserMessageService::clearUserMessage(const std::string& messageId) {
    return getService<ConnectionServiceApi>()
        .runCommand<ClearUserMessageItemCommand>({messageId})
        .then([](const ClearUserMessageItemCommand::Result&) {});
}

}
