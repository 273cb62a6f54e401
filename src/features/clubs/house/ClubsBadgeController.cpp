/*
 * Marks the way to the clubs as new while they are unlocked by the school and the player's
 * settings do not yet record a visit. The state is worked out afresh at each event and not stored,
 * so the order in which settings and school data arrive does not matter.
 */
#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/clubs/house/ClubHouseScreenController.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "models/UserEvents.h"
#include "ui/widgets/BadgeController.h"

namespace Game {

namespace {

// Stands on the button that leads to the clubs: a dot until the player has been there for the first time.
class ClubsBadgeController final : public BadgeController {
public:
    void created() override {
        BadgeController::created();
        hear<GlobalSettingsUpdatedEvent>(this, [this](const GlobalSettingsUpdatedEvent&) { updateNewLabelStatus(); });
        hear<QSchoolUpdatedEvent>(this, [this](const QSchoolUpdatedEvent&) { updateNewLabelStatus(); });
    }

private:
    void updateNewLabelStatus() {
        const bool isNew =
            !player().clientSettings->hasViewedCountryClubs && isUnlockedBySchool(QSchoolUnlock::CountryClubs);
        isNew ? setNew() : setAmount(0);
    }
    void handleOnViewHide(UIView& view) override {
        // The visit may have been recorded while that screen was open, so the dot is checked again
        // when it closes.
        if (view.path == clubHouseScreen) updateNewLabelStatus();
    }
};
const ComponentClass<ClubsBadgeController> clubsBadgeClass("ClubsBadgeController");

}

}
