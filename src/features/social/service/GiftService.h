/*
 * Declares the gift service and the command behind it. Both kinds of sending use the same command,
 * told apart by initialSend, and return the results from its answer. The service stores no gifts
 * itself but reads them from the user.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "features/social/FriendEvents.h"
#include "features/social/GiftServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

struct AcceptAndSendGiftsCommand : ClientCommand {
    struct Params {
        bool initialSend = false;  // true: first gifts; false: accepts and answers those of these friends
        std::vector<std::string> friendUserIds;
        static void describe(auto& f) {
            f("initialSend", &Params::initialSend), f("friendUserIds", &Params::friendUserIds);
        }
    };
    struct Result {
        GiftResults giftResults;
        static void describe(auto& f) { f("giftResults", &Result::giftResults); }
    };
};

class GiftService final : public Object, public GiftServiceApi {
public:
    GiftService();
    Promise<GiftResults> sendInitialGifts(const std::vector<std::string>& friendUserIds) override;
    Promise<GiftResults> acceptAndSend(const std::vector<std::string>& friendUserIds) override;
    bool isEligibleForInitialGift(const std::string& friendId) const override;

private:
    Promise<GiftResults> send(const AcceptAndSendGiftsCommand::Params& gifts, const char* action);
    // Null when there is no user or the user has no gift record, so callers must check it.
    std::shared_ptr<GiftUserData> present() const;

    ConnectionServiceApi& connection;
    UserServiceApi& users;
    // Publishing without a record tells nothing, so listeners do not get an event with a null
    // record.
    Published<UserGiftDataUpdatedEvent> updated{[this](auto& tell) {
        if (const auto gifts = present()) tell({{}, gifts});
    }};
};

}
