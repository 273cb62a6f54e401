/*
 * Checks once whether the collector's address answers with status 200, and shares the result with
 * everyone who calls initFirebase. A failed request becomes UnavailableOther, so callers get a
 * status instead of an error.
 */
#include "analytics/FirebaseInitializerManager.h"

#include "analytics/Collector.h"
#include "engine/net/Network.h"

namespace Game {

static const ComponentClass<FirebaseInitializerManager> firebaseInitializerClass("Game.FirebaseInitializerManager");

Promise<DependencyStatus> FirebaseInitializerManager::initFirebase() {
    using enum DependencyStatus;
    // A bad result is kept as well: later calls do not check again.
    if (internalInitPromise) return *internalInitPromise;
    internalInitPromise.emplace("analytics of the device");
    HttpRequest question{.url = collectorAddress(), .timeout = std::chrono::seconds(10)};
    world()
        .part<Network>()
        .send(std::move(question))
        .then(this, [](const HttpResponse& answer) { return answer.status == 200 ? Available : UnavailableOther; })
        .catchError(this, [](const Failure&) { return UnavailableOther; })
        .then(this, [this](DependencyStatus status) { internalInitPromise->resolve(status); });
    return *internalInitPromise;
}

}
