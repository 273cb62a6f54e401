/*
 * Counts the due gifts from friends and hands their ids to the badge. The gift event brings data
 * that is kept; the friend and school events are only a cue to count again, as friendship and
 * unlock are asked afresh each time.
 */
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/social/FriendEvents.h"
#include "features/social/FriendServiceApi.h"
#include "ui/widgets/BadgeController.h"

namespace Game {

namespace {

// On the way to the friends: how many gifts of theirs can be had now. It looks again with each news of either.
class SocialBadgeController final : public BadgeController {
public:
    void created() override {
        BadgeController::created();
        hear<UserGiftDataUpdatedEvent>(this, [this](const UserGiftDataUpdatedEvent& event) {
            gifts = event.giftUserData;
            count();
        });
        hear<FriendDataUpdatedEvent>(this, [this](const FriendDataUpdatedEvent&) { count(); });
        hear<QSchoolUpdatedEvent>(this, [this](const QSchoolUpdatedEvent&) { count(); });
    }

private:
    void count() {
        // Until gift data has come and the friends are unlocked, the badge is left as it is, not
        // set to zero.
        if (!gifts || !isUnlockedBySchool(QSchoolUnlock::Friends)) return;
        std::vector<std::string> ids;
        // A gift counts from the moment of its claimTime on, and only if its sender is a friend
        // now.
        for (auto& gift : gifts->pendingGifts)
            if (gift.claimTime <= TimeUtil::now() && getService<FriendServiceApi>().isFriend(gift.senderUserId))
                ids.push_back(gift.senderUserId + "-gifts");
        setAmountIfNeeded("SocialBadge", ids);
    }
    std::shared_ptr<const GiftUserData> gifts;
};
const ComponentClass<SocialBadgeController> socialBadgeClass("SocialBadgeController");

}

}
