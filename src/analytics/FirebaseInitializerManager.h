#pragma once
#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

// Whether the device has what the analytics of its maker needs.
enum class DependencyStatus {
    Available,
    UnavailableDisabled,
    UnavailableInvalid,
    UnavailableMissing,
    UnavailablePermission,
    UnavailableUpdateRequired,
    UnavailableUpdating,
    UnavailableOther
};

// Finds this out once, for everyone who asks.
class FirebaseInitializerManager : public SceneBehaviourSingleton<FirebaseInitializerManager> {
public:
    Promise<DependencyStatus> initFirebase();  // if the check fails, the answer is "not available"

private:
    std::optional<Promise<DependencyStatus>> internalInitPromise;
};

}
