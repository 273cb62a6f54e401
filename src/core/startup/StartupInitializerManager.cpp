#include "core/startup/StartupInitializerManager.h"

#include "core/Failures.h"

namespace Game {

static const ComponentClass<StartupInitializerManager> startupInitializerManagerClass(
    "Qorvane.Core.CoreGame.StartupInitializerManager");

void StartupInitializerManager::started() {
    graph()
        .process()
        .catchError(this,
                    [this](const Failure& failure) {
                        reportFailure(failure);
                        initializationFailed(failure);
                        return Promise<>();  // stays pending, so that nothing below happens
                    })
        .then(this, [this] { initializationComplete(); });
}

void StartupInitializerManager::refuseLate() const {
    if (startupDAG && startupDAG->startedProcessing())
        throw StartupError(
            "StartupInitializerManager has already begun PerformStartupSequence.  Consider using an InitializerGraph "
            "instance if you need it.");
}

void StartupInitializerManager::report(Event<std::string, int>& event, std::string_view typeName, float progressPct) {
    percent = int(std::nearbyint(progressPct));  // a half is rounded to the even number
    event(std::string(typeName), percent);
}

}
