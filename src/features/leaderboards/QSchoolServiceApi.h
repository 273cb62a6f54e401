#pragma once
#include <functional>

#include "core/services/ServiceLocator.h"

namespace Game {

// What the qualifying school opens to a new player, one after the other.
enum class QSchoolUnlock {
    LuckyShot,
    ClubBag,
    StoreDailyClubs,
    StoreClubBags,
    Tournaments,
    BallCollection,
    Seasons,
    Battles,
    CountryClubs,
    PinBag,
    CourseMastery,
    FreeRewards,
    UserProfiles,
    Friends,
    Leaderboard,
    StoreSpecialOffers,
    StorePinsSection,
    CrestalCup,
    MOTDs,
    MiniGolf,
};

// What the window at BlueprintPaths::QSchoolLockedPopup opens with: it says how the feature is reached.
struct QSchoolLockedLoadData {
    QSchoolUnlock featureRequired{};
};

class QSchoolServiceApi {
public:
    virtual ~QSchoolServiceApi() = default;
    // Calls one of the two as well, where it is given.
    virtual bool isUnlocked(QSchoolUnlock checkingFeature, const std::function<void()>& lockedEvent = {},
                            const std::function<void()>& unlockedEvent = {}) = 0;
};

// Everything is open where there is no school.
inline bool isUnlockedBySchool(QSchoolUnlock feature) {
    auto* services = ServiceLocator::instance();
    return !services || !services->hasService<QSchoolServiceApi>() ||
           services->getService<QSchoolServiceApi>().isUnlocked(feature);
}

}
