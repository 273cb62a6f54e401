/*
 * Drives two badges from events, each with its own kept data. The first collects an id for each
 * friend request and each due gift from a friend; the second shows a mark while an unlocked page
 * has not been viewed. Both also listen for school news, since an unlock can change the result
 * without any change in the kept data.
 */
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/social/FriendEvents.h"
#include "models/UserEvents.h"
#include "ui/widgets/BadgeController.h"

namespace Game {

namespace {

// Stands on the button that leads to the friends, and counts requests to answer and gifts to claim. It counts again
// whenever either changes.
class SocialBadgeController final : public BadgeController {
public:
    void created() override {
        BadgeController::created();
        hear<UserGiftDataUpdatedEvent>(this, [this](const UserGiftDataUpdatedEvent& event) {
            gifts = event.giftUserData;
            count();
        });
        hear<FriendDataUpdatedEvent>(this, [this](const FriendDataUpdatedEvent& event) {
            friends = event.updatedFriendData;
            count();
        });
        hear<QSchoolUpdatedEvent>(this, [this](const QSchoolUpdatedEvent&) { count(); });
    }

private:
    void count() {
        // Friend data is required here, gift data is not: requests can be counted before the gifts
        // arrive.
        if (!friends || !isUnlockedBySchool(QSchoolUnlock::Friends)) return;
        std::vector<std::string> ids;
        // The suffix keeps a request and a gift from the same user apart. Two requests and one due
        // gift give three ids.
        for (auto& request : friends->receivedFriendRequestMessages()) ids.push_back(request->userId + "-request");
        if (gifts)
            for (auto& gift : gifts->pendingGifts)
                if (gift.claimTime <= TimeUtil::now() && friends->isFriend(gift.senderUserId))
                    ids.push_back(gift.senderUserId + "-gifts");
        setAmountIfNeeded("SocialBadge", ids);
    }
    std::shared_ptr<const GiftUserData> gifts;
    std::shared_ptr<const FriendData> friends;
};
const ComponentClass<SocialBadgeController> socialBadgeClass("SocialBadgeController");

// Stands on the button to the player's own profile: a dot until they have seen the profile and the course mastery.
class ProfileBadgeController final : public BadgeController {
public:
    void created() override {
        BadgeController::created();
        hear<GlobalSettingsUpdatedEvent>(this, [this](const GlobalSettingsUpdatedEvent& event) {
            settings = event.globalSettings;
            show();
        });
        hear<QSchoolUpdatedEvent>(this, [this](const QSchoolUpdatedEvent&) { show(); });
    }

private:
    void show() {
        // Without settings nothing is new, and the amount is set to 0. An unseen page that is
        // still locked does not count either, so its mark can first appear with the school news
        // that unlocks it.
        const bool isNew =
            settings && ((!settings->hasViewedUserProfile && isUnlockedBySchool(QSchoolUnlock::UserProfiles)) ||
                         (!settings->hasViewedCourseMastery && isUnlockedBySchool(QSchoolUnlock::CourseMastery)));
        isNew ? setNew() : setAmount(0);
    }
    std::shared_ptr<const GlobalSettings> settings;
};
const ComponentClass<ProfileBadgeController> profileBadgeControllerClass("ProfileBadgeController");

}

}
