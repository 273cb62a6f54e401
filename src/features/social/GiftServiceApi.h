#pragma once
#include "core/Failures.h"
#include "engine/async/Promise.h"
#include "features/social/SocialUserData.h"

namespace Game {

// What became of the gifts from and to one friend.
struct GiftResult {
    std::optional<ServiceException> exception;
    std::optional<GiftEntry> receivedGift, sentGift;
    static void describe(auto& f) {
        f("exception", &GiftResult::exception), f("receivedGift", &GiftResult::receivedGift);
        f("sentGift", &GiftResult::sentGift);
    }
};
using GiftResults = Map<std::string, GiftResult>;  // by the friend's id

// Gifts of coins between friends. UserGiftDataUpdatedEvent tells which gifts wait, before these promises resolve.
class GiftServiceApi {
public:
    virtual ~GiftServiceApi() = default;
    virtual Promise<GiftResults> sendInitialGifts(const std::vector<std::string>& friendUserIds) = 0;
    virtual Promise<GiftResults> acceptAndSend(const std::vector<std::string>& friendUserIds) = 0;  // answers each gift
    virtual bool isEligibleForInitialGift(const std::string& friendId) const = 0;  // none ever passed between them
};

}
