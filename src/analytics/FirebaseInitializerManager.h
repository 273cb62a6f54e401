#pragma once
#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

// Whether the device has what its maker's analytics needs.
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

// Looks it up once for all who ask.
class FirebaseInitializerManager : public SceneBehaviourSingleton<FirebaseInitializerManager> {
public:
    Promise<DependencyStatus> initFirebase();  // a look-up that fails counts as not available

private:
    std::optional<Promise<DependencyStatus>> internalInitPromise;
};

}
