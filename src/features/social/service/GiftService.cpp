/*
 * Sends gifts to friends and reports each answered send to analytics. First gifts and answers to
 * gifts differ only in a flag and in the name of the action, and both go through send. The gift
 * record belongs to the user, so present fetches it anew each time.
 */
#include "features/social/service/GiftService.h"

#include "account/KeepRecord.h"
#include "core/AnalyticsServiceApi.h"
#include "core/services/ServiceLocator.h"

namespace Game {

GiftService::GiftService() : connection(getService<ConnectionServiceApi>()), users(getService<UserServiceApi>()) {
    keepRecord(this, &User::giftUserData, [this] { updated.publishState(); });
}

std::shared_ptr<GiftUserData> GiftService::present() const {
    const auto user = users.getUser();
    return user ? user->giftUserData : nullptr;
}

Promise<GiftResults> GiftService::sendInitialGifts(const std::vector<std::string>& friendUserIds) {
    return send({.initialSend = true, .friendUserIds = friendUserIds}, "send-and-request");
}
Promise<GiftResults> GiftService::acceptAndSend(const std::vector<std::string>& friendUserIds) {
    return send({.initialSend = false, .friendUserIds = friendUserIds}, "accept-and-send");
}

Promise<GiftResults> GiftService::send(const AcceptAndSendGiftsCommand::Params& gifts, const char* action) {
    // The number of friends is copied into the callback, because the caller's gifts may be gone
    // when the answer comes.
    return connection.runCommand<AcceptAndSendGiftsCommand>(gifts).then(
        this, [action, friends = gifts.friendUserIds.size()](const AcceptAndSendGiftsCommand::Result& result) {
            // Only the first result counts for the amount: if it sent 20 coins, 20 is reported
            // however many friends there are. With no results, or no gift in the first, the amount
            // is -1.
            const auto first = result.giftResults.begin();
            const bool isSent = first != result.giftResults.end() && first->second.sentGift;
            AnalyticsUtils::post("gift-interaction", {{"ACTION", action},
                                                      {"gift-amount", isSent ? first->second.sentGift->coins : -1},
                                                      {"gift-type", "virtual"},
                                                      {"friends-count", friends}});
            return result.giftResults;
        });
}

bool GiftService::isEligibleForInitialGift(const std::string& friendId) const {
    const auto gifts = present();
    // Without a gift record nobody is eligible, since it cannot be known who has had a gift.
    return gifts && !gifts->hasExchangedWith(friendId);
}

}
