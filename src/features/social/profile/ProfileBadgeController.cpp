/*
 * Marks the profile button as new from two inputs: the latest global settings, kept from their
 * event, and the school unlocks, asked afresh each time.
 */
#include "core/events/Hear.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "models/UserEvents.h"
#include "ui/widgets/BadgeController.h"

namespace Game {

namespace {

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
        // One page that is unlocked and unseen is enough. If the profile has been viewed and the
        // course mastery is still locked, the amount becomes 0, as it does before any settings
        // arrive.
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
